/*
 * Models a saved order, with its products rebuilt as BasketProduct models while `restaurant` is
 * passed on as it was given. `matchingFavorite` compares `vendorid` and the names and choices of
 * the products to find the favourite that an order repeats.
 */
import { BaseModel, type Source } from '../base-model';
import { BasketProduct } from '../basket/basket-product';
import { withModels } from '../model-conversion';
import type { Restaurant } from '../stores/restaurant';

/** An order that the guest has saved to order again. */
export class FavoriteOrder extends BaseModel {
  id: number | null = null;
  name: string | null = null;
  vendorid: number | null = null;
  vendorname: string | null = null;
  disabled = true;
  online = true;
  products: BasketProduct[] = [];
  error: unknown = null;
  success: unknown = null;
  restaurant: Restaurant | null = null;

  constructor(source?: Source<FavoriteOrder>) {
    super();
    this.initialize(withModels(source, { products: BasketProduct }));
  }
}
