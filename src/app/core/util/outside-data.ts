/** What lies at `path` in data of whose shape nothing is known; undefined where the way ends before that. */
export function valueAt(data: unknown, ...path: (string | number)[]): unknown {
  return path.reduce<unknown>((level, name) => (level as Record<string, unknown> | null | undefined)?.[name], data);
}

/** The same where only a text is of use. */
export function textAt(data: unknown, ...path: (string | number)[]): string | undefined {
  const value = valueAt(data, ...path);
  return typeof value === 'string' ? value : undefined;
}
