import type { Product } from '../../core/models/menu/product';

/** "540", or "540-980" for a product whose calories depend on the guest's choices. */
export function calorieRange({ basecalories, maxcalories }: Product, separator = '-'): string {
  return maxcalories ? `${basecalories}${separator}${maxcalories}` : `${basecalories}`;
}

/** What a screen reader says for the tile; `currency` is absent where no prices are shown. */
export function getProductAriaLabel(product: Product, disabled: boolean, currency?: string, verb = 'Order'): string {
  const name = product.name ?? '';
  if (disabled) return `${name} is Currently Unavailable.`;
  const price = currency && product.cost ? ` for ${currency}${product.cost}` : '';
  return `${verb} ${name} CAL ${calorieRange(product, ' - ')} now${price}`;
}
