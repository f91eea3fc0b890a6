/** A delivery address has a `zipcode`, a store a `zip`. */
type Place = Partial<Record<'streetaddress' | 'building' | 'city' | 'state' | 'zipcode' | 'zip', string | null>>;

const joined = (parts: (string | null | undefined)[], mark: string): string => parts.filter(Boolean).join(mark);

/** "Linden Grove, OH 43091", without what is missing. State and zip stay on one line. */
export function townText({ city, state, zipcode, zip }: Place): string {
  return joined([city, joined([state, zip || zipcode], '\u00a0')], ', ');
}

/** "12 Juniper Lane, Apt 4, Linden Grove, OH 43091", without what is missing. */
export function addressText(place: Place): string {
  return joined([place.streetaddress, place.building, townText(place)], ', ');
}
