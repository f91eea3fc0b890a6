import type { Source, SourceFields } from './base-model';

type ModelClass = new (source: object) => object;

/** A copy of a model's source, for its constructor to convert. Here the API is taken at its word about the types. */
export function copyOf<T>(source: Source<T>): Partial<T> {
  return { ...source } as Partial<T>;
}

/**
 * A copy of a model's source in which the named fields are models themselves; null without a source. What is absent or null
 * stays so. Lists are built anew, entry by entry, so that a copy's lines can be changed; a single record that already is
 * such a model is kept.
 */
export function withModels<T>(
  source: Source<T>,
  models: NoInfer<{ [Name in keyof T]?: ModelClass }>,
): Partial<T> | null {
  if (!source) return null;
  const copy: SourceFields<T> = { ...source };
  for (const name in models) {
    const Model = models[name]!;
    const value = copy[name];
    if (Array.isArray(value)) copy[name] = value.map((entry) => new Model(entry));
    else if (value && !(value instanceof Model)) copy[name] = new Model(value);
  }
  return copy as Partial<T>;
}
