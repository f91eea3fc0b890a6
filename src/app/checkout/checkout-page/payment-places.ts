import type { Basket } from '../../core/models/basket/basket';
import type { BillingScheme } from '../../core/models/payment/billing-scheme';
import { PaymentContainer } from '../payment-method/payment-container';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { PaymentType } from '../payment-method/payment-type';

// Which payment methods the page offers.

/** The guest's accounts under a scheme, the smallest balance first, then the place for a new payment. */
export function paymentPlaces(scheme: BillingScheme, takesNew: boolean): PaymentContainer[] {
  const balanceOf = (account: BillingScheme['accounts'][number]) => account.balance?.balance ?? 0;
  const saved = [...(scheme.accounts ?? [])]
    .sort((one, other) => balanceOf(one) - balanceOf(other))
    .filter((account) => account.accountid && (account.cardtype || balanceOf(account) > 0))
    .map((account) => {
      return new PaymentContainer({
        type: account.accounttype,
        billingScheme: scheme,
        billingSchemeAccount: account,
      });
    });
  // A new gift card gets its place when the guest asks for one.
  if (scheme.type === PaymentType.GiftCard || !takesNew) return saved;
  return [...saved, new PaymentContainer({ type: scheme.type, billingScheme: scheme })];
}

/** Stores take only small orders that are to be paid at the counter; a kiosk stands there and takes none. */
export function mayPayInStore(scheme: BillingScheme, basket: Basket | null, store: Restaurant | null): boolean {
  if (scheme.type !== PaymentType.PayInStore) return true;
  const limit = store?.maximumpayinstoreorder ?? 0;
  const isTooMuch = !!basket?.isPickup() && limit > 0 && (basket.subtotal ?? 0) > limit;
  return !isTooMuch && !settingsStore.isKiosk;
}

export function withoutExcluded(schemes: BillingScheme[]): BillingScheme[] {
  const { excludeBillingSchemesByName: names = [], excludeBillingSchemesById: ids = [] } = settingsStore;
  return schemes.filter(({ id, name }) => !names.includes(name!) && !ids.includes(id!));
}

/** Keeps the order within both groups. */
export function withFirst(schemes: BillingScheme[], ...names: string[]): BillingScheme[] {
  const isFirst = ({ name }: BillingScheme) => names.includes(name ?? '');
  return [...schemes.filter(isFirst), ...schemes.filter((scheme) => !isFirst(scheme))];
}
