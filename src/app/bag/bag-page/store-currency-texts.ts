import { settingsStore } from '../../core/settings/settings-store';

/** What belongs to the menu's tree or to the app's own bookkeeping holds no text that this page shows. */
const UNTOUCHED = new Set([
  ...['category', 'menu', 'modifiers', 'metadata', 'images', 'metaavailability', 'availability', 'times', 'quorva'],
  ...['productaddrules', 'exclusiveinfo'],
]);
/** Addresses, keys and codes, which may hold the sign by chance. */
const PROTECTED =
  /^(slug|imageurl|reward_image_url|extref|reference|barcode|tracking|couponcode)|(slug|_id|url|filename|path)$|^id$/i;

/** A copy of a record whose texts name Canadian dollars where they said "$". Amounts that do already stay as they are. */
export function rewriteDollarSigns<T>(value: T, copies = new Map<object, unknown>()): T {
  if (!value || typeof value !== 'object') return value;
  if (copies.has(value)) return copies.get(value) as T;
  if (Array.isArray(value)) {
    const list: unknown[] = [];
    copies.set(value, list);
    for (const entry of value)
      list.push(typeof entry === 'string' ? inDollars(entry) : rewriteDollarSigns(entry, copies));
    return list as T;
  }
  if (!Object.keys(value).length) return value; // a date, for one
  const copy = Object.assign(Object.create(Object.getPrototypeOf(value)), value);
  copies.set(value, copy);
  for (const [key, member] of Object.entries(value)) {
    if (typeof member === 'string') copy[key] = PROTECTED.test(key) ? member : inDollars(member);
    else if (!UNTOUCHED.has(key.toLowerCase())) copy[key] = rewriteDollarSigns(member, copies);
  }
  return copy;
}

function inDollars(text: string): string {
  const symbol = settingsStore.canadianCurrencySymbol ?? 'CA$';
  const before = symbol.slice(0, symbol.indexOf('$'));
  return text.replace(/\$/g, (sign, place: number) => (text.slice(0, place).endsWith(before) ? sign : symbol));
}
