const PERSONAL = /^(email|emailaddress|code|state)$|token$/i;

/** An address as analytics may see it: links in messages and the way back from a sign-in carry codes that open an account. */
export function withoutSecrets(address: string): string {
  const url = new URL(address, location.origin);
  for (const name of [...url.searchParams.keys()]) {
    if (PERSONAL.test(name)) url.searchParams.delete(name);
  }
  if (url.hash.includes('=')) url.hash = ''; // some sign-in pages answer behind the "#"
  return address.startsWith('/') ? url.href.slice(url.origin.length) : url.href;
}
