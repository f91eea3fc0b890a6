import { Injectable } from '@angular/core';
import { settingsStore } from '../settings/settings-store';

type Channel = 'log' | 'info' | 'trace' | 'warn' | 'error';

/**
 * The console logger. Each class keeps one under its own name: `inject(LoggerService).for('OrderService')`, or
 * `new LoggerService('Basket')` where nothing is injected. The setting `loggerLevels` decides what is written.
 * Tokens, codes and card data belong in no log line.
 */
@Injectable({ providedIn: 'root', useFactory: () => new LoggerService() })
export class LoggerService {
  // eslint-disable-next-line @angular-eslint/prefer-inject -- a plain name, nothing to inject
  constructor(private readonly name = 'LoggerService') {}

  for(name: string): LoggerService {
    return new LoggerService(name);
  }

  log(message: unknown, ...values: unknown[]): void {
    this.write('log', 'log', 'green', message, values);
  }

  info(message: unknown, ...values: unknown[]): void {
    this.write('info', 'info', 'green', message, values);
  }

  trace(message: unknown, ...values: unknown[]): void {
    this.write('trace', 'trace', 'green', message, values);
  }

  debug(message: unknown, ...values: unknown[]): void {
    this.write('debug', 'log', 'magenta', message, values);
  }

  warn(message: unknown, ...values: unknown[]): void {
    this.write('warn', 'warn', 'darkyellow', message, values);
  }

  error(message: unknown, ...values: unknown[]): void {
    this.write('error', 'error', 'lightred', message, values);
  }

  fatal(message: unknown, ...values: unknown[]): void {
    this.write('fatal', 'error', 'lightred', message, values);
  }

  /** Marks what the platform's log should get; the request core does the sending. */
  logToApi(message: unknown, ...values: unknown[]): void {
    if (settingsStore.logToApiEnabled) console.log('Logging to API:', message, ...values);
  }

  private write(level: string, channel: Channel, color: string, message: unknown, values: unknown[]): void {
    const levels = settingsStore.loggerLevels;
    if (!levels || !(levels.includes('all') || levels.includes(level))) return;
    const now = new Date();
    const header = `[${this.name}] - ${now.toDateString()} ${now.toTimeString()} \n`;
    const format = `%c ${level.toUpperCase()} %c ${header} %c${String(message)}`;
    console[channel](format, `color:${color};`, 'color:darkcyan;', `color:${color};`, ...values);
  }
}

/** Writes traces for developers, whatever the levels; a production build stays silent. */
export function logDebugOnly(message: unknown, ...values: unknown[]): void {
  if (!settingsStore.production) console.log(message, values);
}
