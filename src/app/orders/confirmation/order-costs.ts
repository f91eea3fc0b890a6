/*
 * Turns a basket and the tip paid into the lines of a bill, in the order in which they are listed.
 * Amounts are copied from the basket and nothing is summed, so the total does not follow a
 * differing `tip`.
 */
import type { CostLine } from '../../bag/bag-page/cost-lines';
import type { Basket } from '../../core/models/basket/basket';

/** The bill of a placed order. The tip is what the guest paid, whatever of it the basket knew. */
export function orderCosts(basket: Basket, tip: number): CostLine[] {
  const { coupon, fees, customerhandoffcharge, subtotal, salestax, total } = basket;
  // Only the first applied reward gets a line.
  const reward = basket.appliedrewards?.[0];
  const isDiscount = true;
  // A subtotal or tax of 0 keeps its line, since only null and undefined drop it; a delivery
  // charge or tip of 0 is left out. The total is there even when unknown, as 0.
  const lines: (CostLine | false)[] = [
    subtotal != null && { key: 'Common.Labels.Subtotal', amount: subtotal },
    !!coupon && { name: `Promo "${coupon.couponcode}"`, amount: basket.coupondiscount ?? 0, isDiscount },
    ...(fees ?? []).map(({ description, amount }) => ({ name: description, amount: amount ?? 0 })),
    salestax != null && { key: 'Common.Labels.Tax', amount: salestax },
    basket.isDelivery() &&
      !!customerhandoffcharge && { key: 'Common.Labels.delivery_fee', amount: customerhandoffcharge },
    !!tip && { key: 'Common.Labels.Tip', amount: tip },
    !!reward && { name: reward.getName(), amount: basket.discount ?? 0, isDiscount },
    { key: 'Common.Labels.order_total', amount: total ?? 0, isTotal: true },
  ];
  return lines.filter((line) => line !== false);
}
