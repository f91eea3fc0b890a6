type ModelClass = new (source: any) => object;

/**
 * A copy of a model's source in which the named fields are models themselves; null without a source. What is absent or null
 * stays so. Lists are built anew, entry by entry, so that a copy's lines can be changed; a single record that already is
 * such a model is kept.
 */
export function withModels(
  source: Record<string, any> | null | undefined,
  models: Record<string, ModelClass>,
): Record<string, any> | null {
  if (!source) return null;
  const copy: Record<string, any> = { ...source };
  for (const name in models) {
    const Model = models[name];
    const value = copy[name];
    if (Array.isArray(value)) copy[name] = value.map((entry) => new Model(entry));
    else if (value && !(value instanceof Model)) copy[name] = new Model(value);
  }
  return copy;
}
