import { cbc } from '@noble/ciphers/aes.js';
import { hmac } from '@noble/hashes/hmac.js';
import { md5 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';

const MARK = utf8ToBytes('Salted__');

/** AES with a pass phrase, as `openssl enc -aes-256-cbc -md md5 -base64 -A` writes it. */
export function encipher(text: string, phrase: string): string {
  const salt = randomBytes(8);
  const bytes = concatBytes(MARK, salt, cipherFor(phrase, salt).encrypt(utf8ToBytes(text)));
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
}

/** The plain text; null for a wrong pass phrase (nearly always noticed) or a damaged text. */
export function decipher(text: string, phrase: string): string | null {
  try {
    const bytes = Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
    const plain = cipherFor(phrase, bytes.slice(8, 16)).decrypt(bytes.slice(16));
    return new TextDecoder('utf-8', { fatal: true }).decode(plain);
  } catch {
    return null; // bad padding, bad Base64 or bad UTF-8: all say that this phrase doesn't open this text
  }
}

/** HMAC-SHA256 in hexadecimal. */
export function sign(text: string, key: string): string {
  return bytesToHex(hmac(sha256, utf8ToBytes(key), utf8ToBytes(text)));
}

function cipherFor(phrase: string, salt: Uint8Array) {
  const seed = concatBytes(utf8ToBytes(phrase), salt);
  const first = md5(seed);
  const second = md5(concatBytes(first, seed));
  return cbc(concatBytes(first, second), md5(concatBytes(second, seed)));
}
