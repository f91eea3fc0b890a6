import type * as Cipher from './cipher';
import { fetched } from './fetched';

let cipher: typeof Cipher | undefined;

/** Most guests only look at the menu: the cipher comes when a session is opened or renewed (`SessionCipherInterceptor`). */
export async function loadCipher(): Promise<void> {
  cipher ??= await fetched(() => import('./cipher'));
}

/** Fails before `loadCipher` has ended: no open refresh token may get into the state. */
export function sessionCipher(): typeof Cipher {
  if (!cipher) throw new Error('A refresh token came before the cipher');
  return cipher;
}
