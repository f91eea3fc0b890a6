/** One build serves the ordering site and its catering twin; the word anywhere in the page's address tells them apart. */
export function onCateringSite(): boolean {
  return location.href.includes('catering');
}
