/** Postal codes that we know, by country. A code counts when it stands anywhere in the text. */
const PATTERNS: Record<string, RegExp> = {
  us: /\d{5}/,
  ca: /[a-z]\d[a-z][ -]?\d[a-z]\d/i,
};

export function isPostalCode(text: string, countries: string[]): boolean {
  return countries.some((country) => PATTERNS[country]?.test(text));
}

/** What the field shows for the typed text: five digits, or the Canadian form with its separator after the third place. */
export function formatPostalCode(typed: string, previous: string, separator = '-'): string {
  const code = typed.replace(/[^a-z\d]/gi, '').toUpperCase();
  const removesSeparator = typed.length === 3 && typed.length < previous.length;
  if (code.length < 3 || !/[A-Z]/.test(code) || removesSeparator) return code.slice(0, 5);
  return code.slice(0, 3) + separator + code.slice(3, 6);
}
