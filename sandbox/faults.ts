import type { Fields } from './records.ts';
import { errorBody, refusal } from './refusal.ts';

/** Trouble on demand: what happens to requests that match. */
export interface Fault {
  id: number;
  method?: string;
  path?: string;
  /** How many requests it hits, null for all, after letting `skip` of them pass. */
  times: number | null;
  skip: number;
  hits: number;
  delay?: number;
  status?: number;
  num?: number;
  message?: string;
  body?: unknown;
  headers?: Record<string, string>;
  drop?: boolean;
  /** The change is made first and its answer lost. */
  after?: boolean;
  merge?: Fields;
}

/** "*" stands for one part of a path, "**" for the rest. */
export function pathMatches(pattern: string, path: string): boolean {
  const wanted = pattern.split('/').filter(Boolean);
  const parts = path.split('/').filter(Boolean);
  const rest = wanted.indexOf('**');
  if (rest < 0 ? wanted.length !== parts.length : parts.length < rest) return false;
  return wanted.slice(0, rest < 0 ? undefined : rest).every((part, index) => part === '*' || part === parts[index]);
}

export class Faults {
  list: Fault[] = [];
  private lastId = 0;

  add(fields: Partial<Fault>): Fault {
    const fault: Fault = { times: 1, skip: 0, ...fields, hits: 0, id: ++this.lastId };
    this.list.push(fault);
    return fault;
  }

  /** The fault that a request runs into; counts it. */
  take(method: string, path: string): Fault | undefined {
    const matching = this.list.filter(
      (fault) =>
        (!fault.method || fault.method.toUpperCase() === method) &&
        (!fault.path || pathMatches(fault.path, path)) &&
        (fault.times === null || fault.hits < fault.times),
    );
    for (const fault of matching) {
      if (fault.skip > 0) fault.skip--;
      else {
        fault.hits++;
        return fault;
      }
    }
    return undefined;
  }
}

/** The answer that a fault puts in place of the normal one, if it does. */
export function faultAnswer(fault: Fault, path: string): { status: number; body: unknown } | undefined {
  const { num, message, status, body } = fault;
  if (body !== undefined) return { status: status ?? 400, body };
  if (status === undefined && num === undefined && message === undefined) return undefined;
  const number = num ?? (status === 401 ? 101 : status === 404 ? 900 : 999);
  const text = message ?? refusal(number, { names: 'Classic Burger', name: 'Classic Burger' }).message;
  return { status: status ?? (num === 101 ? 401 : 400), body: errorBody(path, { num: number, message: text }) };
}
