/*
 * Checks that texts survive the round trip, and that what can't be opened gives null instead of an
 * exception.
 */
import { decipher, encipher } from './cipher';

describe('cipher', () => {
  it('reads what openssl wrote, and its own texts', () => {
    expect(decipher('U2FsdGVkX1+hcatn4qdAA6w2UBY2TOn5FDX2ER9b9r8=', 'AbCd')).toBe('refresh-Ünit');
    expect(decipher(encipher('refresh-Ünit', ''), '')).toBe('refresh-Ünit');
    // Each call draws a new random salt, so equal texts differ.
    expect(encipher('same', 'AbCd')).not.toBe(encipher('same', 'AbCd'));
  });

  it.each(['', 'no Base64 !', 'U2FsdGVkX1+hcatn', 'U2FsdGVkX1+hcatn4qdAA6w2UBY2TOn5FDX2ER9b9r8='])(
    'gives null for "%s", damaged or under another phrase',
    (text) => {
      expect(decipher(text, 'other')).toBeNull();
    },
  );
});
