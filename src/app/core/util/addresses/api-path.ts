/**
 * Builds the address of a request: apiPath`${base}/orders/${id}/cancel`. A value behind a slash is an id or a name from
 * outside and becomes exactly one segment, whatever it holds. Other values are parts of the address, and stay as they are.
 */
export function apiPath(texts: TemplateStringsArray, ...values: (string | number | null | undefined)[]): string {
  return texts.reduce((address, text, place) => {
    const value = String(values[place - 1]);
    return address + (texts[place - 1].endsWith('/') ? segment(value) : value) + text;
  });
}

/** Dots alone would climb up the path even when they are encoded, so they are encoded twice: a name that no record has. */
function segment(text: string): string {
  return encodeURIComponent(text).replace(/^\.{1,2}$/, (dots) => '%252E'.repeat(dots.length));
}
