/*
 * Drives the saver on fake time. A slow save of `true` must still land before the `false` that
 * follows it, and of two failed saves in a row just the newer one reports.
 */
import { ScanSwitchSaver } from './scan-switch-saver';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('leaves the profile with the state that the guest saw last', async () => {
  const saved: boolean[] = [];
  const onFailure = vi.fn();
  const send = vi.fn(async (state: boolean) => {
    await new Promise((resolve) => setTimeout(resolve, state ? 1000 : 10)); // the older save is the slower one
    saved.push(state);
  });
  const saver = new ScanSwitchSaver(send, onFailure);
  saver.saveSoon(false);
  saver.saveSoon(true);
  await vi.advanceTimersByTimeAsync(500);
  saver.saveSoon(true);
  // Cancels the `true` that still waits, then queues behind the first `true`, which needs 1000 ms.
  saver.save(false); // a code could not be had: off, at once
  await vi.advanceTimersByTimeAsync(5000);
  expect(saved).toEqual([true, false]);

  send.mockRejectedValue(new Error('no answer'));
  saver.save(true);
  saver.save(false);
  await vi.advanceTimersByTimeAsync(100);
  expect(onFailure).toHaveBeenCalledTimes(1);
});
