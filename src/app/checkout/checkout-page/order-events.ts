import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { PaymentBillingAccount } from '../../core/models/payment/payment-billing-account';
import { tabStorage } from '../../core/util/browser-storage';
import type { PaymentMethodBase } from '../payment-method/payment-method-base';

/** What analytics hears of an order that a new card has paid for, beside the order itself. */
export function newCardEvents(
  entries: PaymentBillingAccount[],
  card: PaymentMethodBase | undefined,
  paymentType: string,
): GenericTrackingEvent[] {
  if (!entries.some(({ billingmethod }) => /^creditcard(token)?$/.test(billingmethod))) return [];
  const success = { event: 'event', category: 'Checkout', action: 'Success', label: card && cardProductOf(card) };
  const saved = { event_name: 'save_payment_info', params: { payment_type: paymentType } };
  const events = [
    ...(card ? [success] : []),
    ...(entries.some(({ saveonfile }) => saveonfile === true) ? [saved] : []),
  ];
  return events.map((event) => new GenericTrackingEvent(event));
}

/** The order came from a campaign's link, whose data the browser tab has kept. */
export function campaignEvents(): GenericTrackingEvent[] {
  const params = tabStorage.getJson<Record<string, unknown>>('campaignAnalyticsData');
  return params ? [new GenericTrackingEvent({ event_name: 'deeplink_purchase', params })] : [];
}

/** What the card was typed into, by its name in analytics. */
function cardProductOf({ oloPay, currentPCI }: PaymentMethodBase): string {
  if (oloPay) return 'OloPay';
  return currentPCI?.includes('OLO') ? 'Payment-OLO' : 'Payment-PCI';
}
