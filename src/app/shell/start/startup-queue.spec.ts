/*
 * Runs the queue on fake timers and reads its effects from the list `started` and from the
 * silenced console. The tasks are queued before any signal, and a full second of waiting shows
 * that time alone starts none of them.
 */
import { TestBed } from '@angular/core/testing';
import { StartupQueue } from './startup-queue';

describe('StartupQueue', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('starts the tasks one by one after the first signal; a failing one stops no other', async () => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => undefined);
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    const started: string[] = [];
    const queue = TestBed.inject(StartupQueue);
    queue.deferStartupTask('a', () => started.push('a'));
    queue.deferStartupTask('b', () => Promise.reject(new Error('no')));
    queue.deferStartupTask('c', () => started.push('c'));
    await vi.advanceTimersByTimeAsync(1000);
    expect(started).toEqual([]);

    queue.markInitialInteractive('tabs-event');
    queue.markInitialInteractive('first-navigation-end-web');
    // With a first gap of 500 ms and 25 ms between tasks, `a` runs at 500, `b` fails at 525 and
    // `c` is due at 550, one millisecond from here.
    await vi.advanceTimersByTimeAsync(549);
    expect(started).toEqual(['a']);
    await vi.advanceTimersByTimeAsync(1);
    // After the signal a task starts within the call itself, so no timer has to advance.
    queue.deferStartupTask('late', () => started.push('late'));
    expect(started).toEqual(['a', 'c', 'late']);

    const interactive = log.mock.calls.filter(([line]) => String(line).startsWith('[startup] initial-ui-interactive'));
    expect(interactive).toEqual([[expect.any(String), { reason: 'tabs-event' }]]);
    expect(warn).toHaveBeenCalledWith('[startup] deferred task failed: b', expect.any(Error));
  });
});
