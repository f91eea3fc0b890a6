/** A record of the API or its bare id: most operations take either. */
export type Identified<Id extends string | number = string | number> = Id | { id?: Id | null };

export function idOf<Id extends string | number>(record: Identified<Id>): Id {
  return typeof record === 'object' ? (record.id as Id) : record;
}
