/*
 * Builds random strings of ASCII letters or decimal digits, drawing each character from the crypto
 * generator; digits can start with 0.
 */
import { randomInt } from 'node:crypto';

const LETTERS = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ';

export const letters = (count: number): string =>
  Array.from({ length: count }, () => LETTERS[randomInt(LETTERS.length)]).join('');
export const digits = (count: number): string => Array.from({ length: count }, () => randomInt(10)).join('');
