// What the formats share. One file, since each costs every guest a request.
import type { BasketProduct } from '../../../core/models/basket/basket-product';
import type { Product } from '../../../core/models/menu/product';

const PERSONAL = /^(email|emailaddress|code|state|selectedorder)$|token$/i;

/** A product in an event: as the menu has it, as the bag has it, or both. */
export interface TrackedProduct {
  categoryProduct?: Product | null;
  basketProduct?: BasketProduct | null;
  list?: string;
  position?: number;
}

/** What the lines cost together. Reports expect the plain sum, so it isn't rounded. */
export function valueOf(entries: TrackedProduct[] | null | undefined): number {
  return (entries ?? []).reduce(
    (sum, { basketProduct: line }) => sum + (line?.costperproduct ?? 0) * (line?.quantity ?? 0),
    0,
  );
}

export function asTracked(lines: BasketProduct[] | null | undefined): TrackedProduct[] {
  return (lines ?? []).map((basketProduct) => ({ basketProduct }));
}

/** Reports count places from 1. */
export function placeOf(position: number | undefined): number | undefined {
  return Number.isInteger(position) ? position! + 1 : position;
}

/**
 * An address as analytics may see it: links in messages and the way back from a sign-in carry codes that open an account, and
 * an order opens by its id alone.
 */
export function addressForAnalytics(address: string): string {
  const url = new URL(address, location.origin);
  for (const name of [...url.searchParams.keys()]) {
    if (PERSONAL.test(name)) url.searchParams.delete(name);
  }
  url.pathname = url.pathname.replace(/(\/order-details)\/.*/, '$1');
  if (url.hash.includes('=')) url.hash = ''; // some sign-in pages answer behind the "#"
  return address.startsWith('/') ? url.href.slice(url.origin.length) : url.href;
}
