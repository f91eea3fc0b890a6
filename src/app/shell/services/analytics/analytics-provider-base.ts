/*
 * Gives an analytics provider one method for each thing a guest can do. A call goes to the
 * builder's function of the same name, and its result goes straight to logEvent, which the
 * subclass supplies. Opt-ins and the lines of repeated orders are derived here, so they are
 * reported alike whatever the service. The subclass must set the builder and the initialized flag;
 * until there is a builder, logEvent is called with undefined.
 */
import type { AccountCreatedEvent } from '../../../core/models/events/account-created-event';
import type { AccountLoginEvent } from '../../../core/models/events/account-login-event';
import type { AccountUpdatedEvent } from '../../../core/models/events/account-updated-event';
import { AddedToBasketEvent } from '../../../core/models/events/added-to-basket-event';
import type { CartViewedEvent } from '../../../core/models/events/cart-viewed-event';
import type { CheckoutClickedEvent } from '../../../core/models/events/checkout-clicked-event';
import type { CheckoutEvent } from '../../../core/models/events/checkout-event';
import type { DiscountAddedEvent } from '../../../core/models/events/discount-added-event';
import { OrderOrigin } from '../../../core/models/enumerations';
import { GenericTrackingEvent } from '../../../core/models/events/generic-tracking-event';
import type { LocationSearchedEvent } from '../../../core/models/events/location-searched-event';
import type { MenuViewedEvent } from '../../../core/models/events/menu-viewed-event';
import type { OrderCancelledEvent } from '../../../core/models/events/order-cancelled-event';
import type { PageViewedEvent } from '../../../core/models/events/page-viewed-event';
import type { ProductClickedEvent } from '../../../core/models/events/product-clicked-event';
import type { ProductImpressionEvent } from '../../../core/models/events/product-impression-event';
import type { ProductViewedEvent } from '../../../core/models/events/product-viewed-event';
import type { RemovedFromBasketEvent } from '../../../core/models/events/removed-from-basket-event';
import type { StartOrderEvent } from '../../../core/models/events/start-order-event';
import type { StoreViewedEvent } from '../../../core/models/events/store-viewed-event';
import type { AnalyticsEventBuilder, AnalyticsPayloads, OutgoingEvent } from './analytics-event-builder';

/**
 * Derived from the payload map, so an operation added there doesn't compile until the class below
 * has a method for it.
 */
type AnalyticsOperations = {
  [Operation in keyof AnalyticsPayloads]: (payload: AnalyticsPayloads[Operation]) => void;
};

/** Reports what guests do to one analytics service: its builder shapes each event, `logEvent` sends it. */
export abstract class AnalyticsProviderBase implements AnalyticsOperations {
  /** Where the events go. Two providers of one channel would count each purchase twice. */
  abstract readonly channel: 'gtm' | 'firebase';
  /**
   * Nothing in this class sets it; that is the job of the subclass's initProvider.
   */
  protected initialized = false;
  /**
   * May be unset, which is why the calls below use optional chaining and logEvent has to accept
   * undefined. It must accept null too, the builder's answer when there is nothing to report.
   */
  protected eventBuilder?: AnalyticsEventBuilder;

  /**
   * Answers whether the provider can send. `force` starts it although the settings have it off; without a builder it takes
   * the one that the settings name.
   */
  abstract initProvider(force?: boolean, builder?: AnalyticsEventBuilder): Promise<boolean>;

  /** Never fails: what goes wrong is logged. */
  abstract logEvent(event: OutgoingEvent | null | undefined): void;

  hasInitialized(): boolean {
    return this.initialized;
  }

  addedToBasket(events: AddedToBasketEvent[]): void {
    this.logEvent(this.eventBuilder?.addedToBasket(events));
  }

  removedFromBasket(events: RemovedFromBasketEvent[]): void {
    this.logEvent(this.eventBuilder?.removedFromBasket(events));
  }

  productClicked(event: ProductClickedEvent): void {
    this.logEvent(this.eventBuilder?.productClicked(event));
  }

  /**
   * The whole list goes to the builder in one call and makes at most one event.
   */
  productImpressions(events: ProductImpressionEvent[]): void {
    this.logEvent(this.eventBuilder?.productImpressions(events));
  }

  productViewed(event: ProductViewedEvent): void {
    this.logEvent(this.eventBuilder?.productViewed(event));
  }

  checkoutClicked(event: CheckoutClickedEvent): void {
    this.logEvent(this.eventBuilder?.checkoutClicked(event));
  }

  checkoutConversion(event: CheckoutEvent): void {
    this.logEvent(this.eventBuilder?.checkoutConversion(event));
  }

  confirmation(event: CheckoutEvent): void {
    this.logEvent(this.eventBuilder?.confirmation(event));
  }

  orderCancelled(event: OrderCancelledEvent): void {
    this.logEvent(this.eventBuilder?.orderCancelled(event));
  }

  pageViewed(event: PageViewedEvent): void {
    this.logEvent(this.eventBuilder?.pageViewed(event));
  }

  accountCreated(event: AccountCreatedEvent): void {
    // Loyalty membership is reported as an opt-in only here, on sign-up, and not on later updates.
    // The opt-ins go out before the account event itself.
    if (event.success && event.profile?.loyaltyId) this.optInEvent('optin_loyalty', event.origin ?? 'signup');
    this.reportOptIns(event, 'signup');
    this.logEvent(this.eventBuilder?.accountCreated(event));
  }

  accountLogin(event: AccountLoginEvent): void {
    // The outcome isn't checked here. The builder decides what a failed login is worth: GA4v2
    // answers null, while GA3 sends it with the label "fail".
    this.logEvent(this.eventBuilder?.accountLogin(event));
  }

  accountUpdated(event: AccountUpdatedEvent): void {
    // Looks at the flags as they stand in the profile, not at what changed, so each successful
    // update of a guest who has opted in reports the opt-in again.
    this.reportOptIns(event, 'profile');
    this.logEvent(this.eventBuilder?.accountUpdated(event));
  }

  locationSearched(event: LocationSearchedEvent): void {
    this.logEvent(this.eventBuilder?.locationSearched(event));
  }

  storeViewed(event: StoreViewedEvent): void {
    this.logEvent(this.eventBuilder?.storeViewed(event));
  }

  genericTrackingEvent(event: GenericTrackingEvent): void {
    this.logEvent(this.eventBuilder?.genericTrackingEvent(event));
  }

  cartViewed(event: CartViewedEvent): void {
    this.logEvent(this.eventBuilder?.cartViewed(event));
  }

  menuViewed(event: MenuViewedEvent): void {
    this.logEvent(this.eventBuilder?.menuViewed(event));
  }

  discountAdded(event: DiscountAddedEvent): void {
    this.logEvent(this.eventBuilder?.discountAdded(event));
  }

  /** The lines of an old order come into the bag without a visit to their product pages, so they are reported here. */
  startOrder(event: StartOrderEvent): void {
    // The order's own event goes first, then one for its lines. An origin other than favorite or
    // reorder, such as a transfer, ends after the first.
    this.logEvent(this.eventBuilder?.startOrder(event));
    const { order, origin } = event;
    if (origin !== OrderOrigin.FAVORITE && origin !== OrderOrigin.REORDER) return;
    // Goes through the public method, so a subclass that overrides it sees these lines too. The
    // origin serves as the add method. An order without products, or no order, still makes the
    // call, with an empty list.
    this.addedToBasket(
      (order?.products ?? []).map(
        (line) =>
          new AddedToBasketEvent({ categoryProduct: line.categoryProduct, basketProduct: line, addMethod: origin }),
      ),
    );
  }

  /** The guest agreed to something; `location` says where. */
  optInEvent(event_name: string, location?: string): void {
    // The date is the day in UTC: at 20:30 in a zone five hours behind, it is already tomorrow's.
    // An empty location counts as missing and gives way to the path of the page.
    const params = {
      optin_date: new Date().toISOString().slice(0, 10),
      optin_location: location || window.location.pathname || 'unknown',
    };
    // Sent as a generic event, so a builder needs no operation of its own for opt-ins.
    this.genericTrackingEvent(new GenericTrackingEvent({ event_name, params }));
  }

  /** What the server didn't take is no consent. */
  private reportOptIns({ success, profile, origin }: AccountUpdatedEvent, place: string): void {
    // A success that is missing counts as a failure.
    if (!success) return;
    // The event's own origin wins over the given place. Email and push are independent, so one
    // account event can bring two opt-ins.
    if (profile?.emailOptIn) this.optInEvent('optin_email', origin ?? place);
    if (profile?.pushOptIn) this.optInEvent('optin_push', origin ?? place);
  }
}
