import type { Basket } from '../../core/models/basket/basket';
import { BasketProduct } from '../../core/models/basket/basket-product';
import type { AppStateActions } from '../../core/state/actions/app-state-actions';

/** What the page before a product's hands over with the address; it stays in the browser's history. */
export interface Arrival {
  bag?: 'my-bag' | 'edit-bag';
  isFromDisruptiveUpsellModal?: boolean;
  /** The single item from whose page the combo takes over the choices. */
  fromSinglePDP?: number;
  /** The same for one in the bag. */
  singleProduct?: number;
  /** The line of the bag that the guest came from, and that the combo replaces. */
  singleLine?: BasketProduct['id'];
}

/** The line that the guest is turning into a combo. None when they came from a new item: the bag's may be somebody else's. */
export function singleLineOf(
  { singleLine, singleProduct }: Arrival,
  basket: Basket | null | undefined,
): BasketProduct | undefined {
  return basket?.products.find(({ id, productId }) =>
    singleLine == null ? singleProduct != null && productId === singleProduct : id === singleLine,
  );
}

/** Takes one of the single item out of the bag, which the combo there now replaces. */
export async function replaceSingle(line: BasketProduct, facade: AppStateActions): Promise<void> {
  const quantity = (line.quantity ?? 1) - 1;
  if (quantity > 0) await facade.updateInBasket([new BasketProduct({ ...line, quantity })]);
  else await facade.deleteFromBasket(line);
}
