/** What a model is built from: an API record, a stored plain copy, or another instance. `ignore` names fields not to copy. */
export type Source<T> = (Partial<{ [K in keyof T]: unknown }> & Record<string, any>) | null | undefined;

/**
 * Base of every data record. Models declare only the fields that the app works with; everything else that the API sends
 * (a basket's `subtotal`, the platform's `quorva` block) stays on the instance too and survives copies and storage.
 *
 * Each model copies its source in its own constructor: called from here, the defaults of the subclass would wipe the copy.
 */
export class BaseModel {
  [extra: string]: any;

  /** Copies every field of the source, null included: what the API sends always replaces a default. */
  initialize(source?: Record<string, any> | null): void {
    if (!source) return;
    const ignored: string[] | undefined = source['ignore'];
    // A menu has thousands of records, and `for in` is the quickest way through one.
    for (const name in source) {
      if (name === 'ignore' || name === '__proto__' || ignored?.includes(name)) continue;
      (this as BaseModel)[name] = source[name];
    }
  }
}
