/*
 * Turns a basket into the ordered lines of the checkout bill, from subtotal to total. Lines that
 * don't apply contribute nothing, and amounts are taken from the basket without being added up
 * here.
 */
import type { CostLine } from '../../bag/bag-page/cost-lines';
import type { Basket } from '../../core/models/basket/basket';

/** The bill beside the payment, which names the coupon and the reward. */
export function checkoutCosts(basket: Basket): CostLine[] {
  const { subtotal, coupon, fees, customerhandoffcharge, tip, salestax, appliedrewards, total } = basket;
  // Gives an array of one line or none, so that spreading it leaves no gap in the bill.
  const line = (isShown: unknown, text: Partial<CostLine>, amount: number | null | undefined) =>
    isShown ? [{ ...text, amount: amount ?? 0 }] : [];
  const isDiscount = true;
  const reward = appliedrewards?.[0];
  // Subtotal, tax and total are tested against null and so appear even at 0, while a tip or
  // delivery fee of 0 is left out.
  return [
    ...line(subtotal != null, { key: 'Common.Labels.Subtotal' }, subtotal),
    ...line(coupon, { name: `Promo "${coupon?.couponcode}"`, isDiscount }, basket.coupondiscount),
    ...(fees ?? []).map(({ description, amount }) => ({ name: description, amount: amount ?? 0 })),
    ...line(basket.isDelivery() && customerhandoffcharge, { key: 'Common.Labels.delivery_fee' }, customerhandoffcharge),
    ...line(tip, { key: 'Common.Labels.Tip' }, tip),
    ...line(salestax != null, { key: 'Common.Labels.Tax' }, salestax),
    ...line(reward, { name: reward?.getName(), isDiscount }, basket.discount),
    ...line(total != null, { key: 'Common.Labels.order_total', isTotal: true }, total),
  ];
}
