/** Milliseconds after which a request that hangs is given up. */
export const PATIENCE = 30_000;

/** What `work` answers, or `failure` when that takes longer than so many milliseconds. */
export function inTime<T>(work: Promise<T>, milliseconds: number, failure: unknown): Promise<T> {
  let timer!: ReturnType<typeof setTimeout>;
  const limit = new Promise<never>((_, reject) => (timer = setTimeout(reject, milliseconds, failure)));
  return Promise.race([work, limit]).finally(() => clearTimeout(timer));
}
