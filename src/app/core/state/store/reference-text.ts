import { OffsetDate } from '../../util/time/offset-date';

/**
 * JSON that keeps shared and circular references. The text is one list; in it, each member that is a record, a list or a
 * text is the index (as text) of the element that holds it, and every distinct one stands there once. Phones hold state in
 * this form already.
 */
export function toReferenceText(root: object): string {
  const elements: unknown[] = [root];
  const places = new Map<unknown, number>([[root, 0]]);

  const member = (value: unknown): string | undefined => {
    if (typeof value === 'string' || typeof value === 'object') {
      if (value === null) return 'null';
      let place = places.get(value);
      if (place === undefined) {
        place = elements.push(value) - 1;
        places.set(value, place);
      }
      return `"${place}"`;
    }
    return JSON.stringify(value); // undefined for what JSON doesn't know
  };

  const texts: string[] = [];
  for (const element of elements) {
    // grows while it is walked
    if (typeof element === 'string') texts.push(JSON.stringify(element));
    else if (Array.isArray(element)) texts.push(`[${element.map((value) => member(plain(value)) ?? 'null').join()}]`);
    else {
      const members: string[] = [];
      for (const name of Object.keys(element as object)) {
        const text = member(plain((element as Record<string, unknown>)[name]));
        if (text !== undefined) members.push(`${JSON.stringify(name)}:${text}`);
      }
      texts.push(`{${members.join()}}`);
    }
  }
  return `[${texts.join()}]`;
}

/** Throws when the text is damaged. */
export function fromReferenceText<T>(text: string): T {
  const elements: unknown[] = JSON.parse(text);
  for (const element of elements) {
    if (typeof element !== 'object' || element === null) continue;
    for (const [name, value] of Object.entries(element)) {
      if (typeof value !== 'string') continue;
      const place = Number(value);
      if (!(place in elements)) throw new Error(`Element ${place} is missing`);
      (element as Record<string, unknown>)[name] = elements[place];
    }
  }
  return elements[0] as T;
}

/** Dates write themselves as texts. A store's opening hours are hundreds of them and never change: each is written once. */
function plain(value: unknown): unknown {
  if (!(value instanceof OffsetDate)) return value instanceof Date ? value.toJSON() : value;
  let text = dateTexts.get(value);
  if (text === undefined) dateTexts.set(value, (text = value.toJSON()));
  return text;
}

const dateTexts = new WeakMap<OffsetDate, string>();
