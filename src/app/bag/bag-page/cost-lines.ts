/*
 * Builds the bill's lines from the basket in a fixed order, subtotal first and total last; amounts
 * are copied, not added up.
 */
import type { Basket } from '../../core/models/basket/basket';

/** A line of the bill: an amount with the key of its text, or with the name that the server gave it. */
export interface CostLine {
  key?: string;
  name?: string;
  amount: number;
  /**
   * The amount keeps its sign from the basket; this flag alone marks it as a reduction.
   */
  isDiscount?: boolean;
  isTotal?: boolean;
}

export function costLines(basket: Basket): CostLine[] {
  const { subtotal, salestax, fees, customerhandoffcharge, tip, discount, total } = basket;
  // Gives one line or an empty list, so spreading drops what isn't shown. A tax of 0 passes `!=
  // null` and stays, while a tip of 0 is falsy and goes.
  const line = (isShown: unknown, key: string, amount: number | null | undefined, more?: Partial<CostLine>) =>
    isShown ? [{ key: `Common.Labels.${key}`, amount: amount ?? 0, ...more }] : [];
  const isDiscount = true;
  return [
    ...line(subtotal != null, 'Subtotal', subtotal),
    ...line(salestax != null, 'Tax', salestax),
    ...line(basket.coupon, 'Promo', basket.coupondiscount, { isDiscount }),
    ...(fees ?? []).map((fee) => ({ name: fee.description, amount: fee.amount ?? 0 })),
    ...line(basket.isDelivery() && customerhandoffcharge, 'delivery_fee', customerhandoffcharge),
    ...line(tip, 'Tip', tip),
    ...line(basket.appliedrewards?.length, 'Reward_Applied', discount, { isDiscount }),
    ...line(total != null, 'order_total', total, { isTotal: true }),
  ];
}
