import type { Product } from '../menu/product';

/** The platform's own block of a basket. */
export interface BasketFacts {
  products?: LineFacts[];
  /** Suggested products; the API names each by its `chainproductid` only, and the store's menu gives the rest. */
  cross_sell?: Product[];
  cross_sell_source_used?: string;
}

/** What the platform knows of a line's product, also when no menu is at hand. */
export interface LineFacts {
  chainproductid?: number;
  name?: string;
  category?: { name?: string };
  totalcost?: number;
  quantity?: number;
  isExclusive?: boolean;
  unavailablehandoffmodes?: string[];
}

export interface Coupon {
  id?: number;
  couponcode?: string;
  description?: string;
}

/** A line that the server would not add or change. */
export interface RefusedLine {
  num?: number;
  message?: string;
  productid?: number;
}
