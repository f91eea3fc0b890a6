import type { Basket } from '../../../core/models/basket';

/** The receipt of a placed order as a document for the kiosk's printer; null for a basket without lines. */
export function receiptHtml({ products, subtotal, salestax, tip, total }: Basket): string | null {
  if (!products?.length) return null;
  const lines = products.map(({ name, totalcost }) => `${text(name)}: ${text(totalcost)}<br>`);
  const sums = [`SubTotal: ${text(subtotal)}`, `Tax: ${text(salestax)}`];
  if (tip) sums.push(`Tip: ${text(tip)}`);
  sums.push(`Total: ${text(total)}`);
  return `<h2>This is the receipt</h2><br>${lines.join('')}${sums.map((sum) => `<h4>${sum}</h4>`).join('<br>')}`;
}

/** A product's name must print as it reads, whatever characters it holds. */
function text(value: unknown): string {
  return String(value ?? '').replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}
