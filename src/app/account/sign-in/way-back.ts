/** The account's own pages, and the links of campaigns that only open one of them. */
const LEADS_HERE = /^\/(account\/|DL\/.*10000[34])/;

/** The stored page that a guest left to sign in or up; null when there is none, or when it would lead them here again. */
export function wayBack(redirect?: string | null): string | null {
  return redirect && !LEADS_HERE.test(redirect) ? redirect : null;
}
