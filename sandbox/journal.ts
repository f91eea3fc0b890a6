import type { Fields } from './records.ts';

export interface Entry {
  n: number;
  at: string;
  method: string;
  path: string;
  query: Fields;
  headers: Fields;
  body: unknown;
  /** Null while the answer is under way, and for good when the connection was dropped. */
  status: number | null;
}

const KEPT = 2000;

/** Passwords and session tokens stay recognisable, not usable. */
function cut(value: unknown, secret = false): unknown {
  if (secret && typeof value === 'string') return value.slice(-4);
  if (Array.isArray(value)) return value.map((item) => cut(item, secret));
  if (!value || typeof value !== 'object') return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, item]) => [key, cut(item, /password|^authorization$/i.test(key))]),
  );
}

/** What the sandbox was asked, for tests that look at the app from behind. */
export class Journal {
  entries: Entry[] = [];
  private count = 0;

  add(entry: Omit<Entry, 'n' | 'status'>): Entry {
    const { query, headers, body } = entry;
    const kept = {
      ...entry,
      query: cut(query),
      headers: cut(headers),
      body: cut(body),
      n: ++this.count,
      status: null,
    } as Entry;
    this.entries.push(kept);
    if (this.entries.length > KEPT) this.entries.shift();
    return kept;
  }
}
