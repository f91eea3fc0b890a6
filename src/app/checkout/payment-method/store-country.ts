import type { Basket } from '../../core/models/basket/basket';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';

/** "CA" or "US". Both have postal codes and a currency of their own. */
export function storeCountry(store: Restaurant | null | undefined, basket: Basket | null): string {
  const country = store?.country ?? basket?.restaurant?.country;
  return country && country === settingsStore.canadianCode ? country : 'US';
}
