import type { Basket } from '../../../core/models/basket/basket';

type Line = [name: string | null | undefined, amount: number | null | undefined];

/** The receipt of a placed order as a document for the kiosk's printer; null for a basket without lines. */
export function receiptHtml(basket: Basket): string | null {
  if (!basket.products?.length) return null;
  const lines = basket.products.map(({ name, totalcost }) => `${print([name, totalcost])}<br>`);
  const sums = sumsOf(basket).map((sum) => `<h4>${print(sum)}</h4>`);
  return `<h2>This is the receipt</h2><br>${lines.join('')}${sums.join('<br>')}`;
}

/** All that stands between the products and the total, so that the receipt adds up. */
function sumsOf(basket: Basket): Line[] {
  const { subtotal, discount, coupondiscount, fees, customerhandoffcharge, salestax, tip, total } = basket;
  const ifAny = (...lines: Line[]) => lines.filter(([, amount]) => amount);
  return [
    ['SubTotal', subtotal],
    ...ifAny(
      ['Discount', -(discount || coupondiscount || 0)],
      ...(fees ?? []).map(({ description, amount }): Line => [description || 'Fee', amount]),
      ['Delivery Fee', customerhandoffcharge],
    ),
    ['Tax', salestax],
    ...ifAny(['Tip', tip]),
    ['Total', total],
  ];
}

/** A name must print as it reads, whatever characters it holds. */
function print([name, amount]: Line): string {
  const text = (name ?? '').replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
  return `${text}: ${(amount ?? 0).toFixed(2)}`;
}
