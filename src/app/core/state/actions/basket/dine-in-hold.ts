import type { OloOrderingService } from '../../../../api/clients/olo-ordering-service';
import type { Basket } from '../../../models/basket/basket';

/** Only a dine-in order waits for the guest's word. Any other that is left on hold is paid for and never cooked. */
export function isHeldInVain(basket: Basket): boolean {
  return basket.inManualFireMode() && basket.deliverymode !== 'dinein';
}

export async function withoutHold(basket: Basket, ordering: OloOrderingService): Promise<Basket> {
  return isHeldInVain(basket) ? ordering.asap(basket) : basket;
}
