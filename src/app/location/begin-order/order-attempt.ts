import type { Type } from '@angular/core';
import type { Address } from '../../core/models/places/address';
import type { BasketProduct } from '../../core/models/basket/basket-product';
import type { ModalOptions } from '../../core/models/screens/modal-options';
import type { Restaurant } from '../../core/models/stores/restaurant';

/** The dialog that settles when and how guests get their order: a `ModeSelectionBase`. */
export type OrderSetupDialog = Type<unknown> | null;

/** What a guest wants to begin an order with. Each step of the attempt hands it on whole. */
export interface OrderAttempt {
  /** Still to be tried, in this order. */
  stores: Restaurant[];
  /** Only for a delivery. */
  address?: Address | null;
  handoffMode?: string | null;
  /** Of the product or category that the guest came from. */
  productSlug?: string | null;
  modeSelectionComponent?: OrderSetupDialog;
  /** Tells which lines of the basket a store can't sell; true means to go on without them. */
  unavailableItemsComponent?: Type<unknown> | null;
  /** Lines that the guest has agreed to go without at the first of the stores. */
  givenUp?: BasketProduct[];
  modalOptions?: ModalOptions | null;
}
