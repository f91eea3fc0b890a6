/**
 * What a model is built from: an API record, a stored plain copy, or another instance. Its values may still have the form
 * in which they came, such as a time as text. `ignore` names fields not to copy.
 */
export type Source<T> = SourceFields<T> | null | undefined;
export type SourceFields<T> = { [Name in keyof T | 'ignore']?: unknown };

/**
 * Base of every data record. Models declare the fields that the app reads; everything else that the API sends stays on the
 * instance too and survives copies and storage. To read such a field, declare it: without a default, that costs nothing.
 *
 * Each model copies its source in its own constructor: called from here, the defaults of the subclass would wipe the copy.
 */
export class BaseModel {
  /** Copies every field of the source, null included: what the API sends always replaces a default. */
  initialize(source?: object | null): void {
    if (!source) return;
    const fields = source as Record<string, unknown> & { ignore?: string[] };
    const ignored = fields.ignore;
    // A menu has thousands of records, and `for in` is the quickest way through one.
    for (const name in fields) {
      if (name === 'ignore' || name === '__proto__' || ignored?.includes(name)) continue;
      (this as Record<string, unknown>)[name] = fields[name];
    }
  }
}
