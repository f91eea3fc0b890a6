/** A record of the API or its bare id: most operations take either. */
export type Identified<Id extends string | number = string | number> = Id | { id?: Id | null };

export function idOf<Id extends string | number>(record: Identified<Id>): Id {
  return typeof record === 'object' ? (record.id as Id) : record;
}

/**
 * A text from a page's address as exactly one segment of a path. Dots alone would climb up the path even when they are
 * encoded, so they are encoded twice: a name that no record has.
 */
export function pathSegment(text: string | number): string {
  return encodeURIComponent(text).replace(/^\.{1,2}$/, (dots) => '%252E'.repeat(dots.length));
}
