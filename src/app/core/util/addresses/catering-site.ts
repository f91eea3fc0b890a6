/**
 * One build serves the ordering site and its catering twin; the word in the page's host or path tells them apart. The query
 * doesn't count: a campaign may be called anything.
 */
export function onCateringSite(): boolean {
  return location.href.split(/[?#]/)[0].includes('catering');
}
