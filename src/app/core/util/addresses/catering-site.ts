/** One build serves the ordering site and its catering twin; the word in the page's host tells them apart. */
export function onCateringSite(): boolean {
  return location.hostname.includes('catering');
}

/** Whether the page is about catering: there, and at a catering store that a repeated order has led to on the ordering site. */
export function showsCatering(): boolean {
  return onCateringSite() || location.pathname.includes('catering');
}

const SLUG_END = '-catering';

/** A restaurant's kitchen for large orders is a store of its own, with this slug. */
export const cateringSlug = (slug: string | null): string => `${slug}${SLUG_END}`;

/**
 * Whether orders at this store need the notice of catering. Past orders are repeated on either site, so the site only tells
 * while no store is known.
 */
export function isCateringStore(store: { slug: string | null } | null | undefined): boolean {
  return store?.slug ? store.slug.endsWith(SLUG_END) : onCateringSite();
}
