import type { BasketProduct } from '../../../core/models/basket-product';
import type { Product } from '../../../core/models/product';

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
