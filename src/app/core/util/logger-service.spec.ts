/*
 * Replaces the console's channels by a recorder, calls each level once and reads from the recorded
 * format strings which levels got through. The levels are a shared setting, looked up at each
 * write, so they are removed again after each test.
 */
import { TestBed } from '@angular/core/testing';
import { settingsStore } from '../settings/settings-store';
import { LoggerService } from './logger-service';

describe('LoggerService', () => {
  afterEach(() => {
    delete settingsStore.loggerLevels;
    vi.restoreAllMocks();
  });

  it.each([
    [
      ['error', 'fatal'],
      ['ERROR', 'FATAL'],
    ],
    [['warn'], ['WARN']],
    ['all', ['LOG', 'INFO', 'TRACE', 'DEBUG', 'WARN', 'ERROR', 'FATAL']],
    [undefined, []],
  ])('with the levels %s writes %s', (levels, written) => {
    const lines: unknown[][] = [];
    // `debug` writes through `log` and `fatal` through `error`, so these five channels catch all
    // seven levels.
    for (const channel of ['log', 'info', 'trace', 'warn', 'error'] as const) {
      vi.spyOn(console, channel).mockImplementation((...line: unknown[]) => void lines.push(line));
    }
    settingsStore.loggerLevels = levels;
    const logger = TestBed.inject(LoggerService).for('Bag');
    const value = { id: 1 };
    for (const level of ['log', 'info', 'trace', 'debug', 'warn', 'error', 'fatal'] as const)
      logger[level]('retrying', value);

    expect(lines.map(([format]) => /^%c (\w+) %c \[Bag\] - .*\n %cretrying$/.exec(String(format))?.[1])).toEqual(
      written,
    );
    // The value is handed over as the same object, behind the three colour styles, and not turned
    // into text.
    expect(lines.every((line) => line.at(-1) === value)).toBe(true);
  });
});
