/*
 * Adjusts the GA4v2 events to what one brand wants to see. Most overrides let the base class build
 * the event and then replace its currency or add fields to it. Others hook into steps of the base
 * class: the basket facts, and the category and id of an item, which fall back on the store's
 * menu. Events come in two forms, with an ecommerce record or with flat params, and the helpers
 * handle both.
 */
import type { AddedToBasketEvent } from '../../../core/models/events/added-to-basket-event';
import type { CartViewedEvent } from '../../../core/models/events/cart-viewed-event';
import type { CheckoutClickedEvent } from '../../../core/models/events/checkout-clicked-event';
import type { CheckoutEvent } from '../../../core/models/events/checkout-event';
import type { DiscountAddedEvent } from '../../../core/models/events/discount-added-event';
import type { OrderCancelledEvent } from '../../../core/models/events/order-cancelled-event';
import type { ProductClickedEvent } from '../../../core/models/events/product-clicked-event';
import type { ProductImpressionEvent } from '../../../core/models/events/product-impression-event';
import type { ProductViewedEvent } from '../../../core/models/events/product-viewed-event';
import type { RemovedFromBasketEvent } from '../../../core/models/events/removed-from-basket-event';
import type { Restaurant } from '../../../core/models/stores/restaurant';
import { ProductService } from '../../../core/services/product-service';
import type { StoreCurrencyService } from '../../../core/services/store-currency-service';
import type { AppStateSelectors } from '../../../core/state/app-state-selectors';
import type { OutgoingEvent } from './analytics-event-builder';
import { asText, GA4v2EventBuilder, type Ordered } from './ga4v2-event-builder';
import type { TrackedProduct } from './event-facts';

/** The brand's events: in the store's currency, with the discount's name, and with what the menu knows of a line. */
export class CustomAnalyticsEventBuilder extends GA4v2EventBuilder {
  constructor(
    appStateSelectors: Pick<AppStateSelectors, 'snapshot'>,
    eventStruct: string,
    private readonly productService: Pick<ProductService, 'findProductCategoryById'>,
    private readonly storeCurrencyService: Pick<StoreCurrencyService, 'currencyCode'>,
  ) {
    // The two services are assigned after this call returns, so nothing that the base constructor
    // runs may rely on them.
    super(appStateSelectors, eventStruct);
  }

  override addedToBasket(events: AddedToBasketEvent[]): OutgoingEvent | null {
    // The base answers null when there is nothing to report, for instance when hidden products are
    // all there is; patchCurrency hands that on.
    return this.patchCurrency(super.addedToBasket(events));
  }

  override removedFromBasket(events: RemovedFromBasketEvent[]): OutgoingEvent | null {
    return this.patchCurrency(super.removedFromBasket(events));
  }

  override productClicked(event: ProductClickedEvent): OutgoingEvent {
    return this.patchCurrency(super.productClicked(event));
  }

  override productImpressions(events: ProductImpressionEvent[]): OutgoingEvent {
    // The undefined value overwrites whatever the base class put there, and the field then
    // vanishes when the event is turned into JSON.
    return withParams(this.patchCurrency(super.productImpressions(events)), { cross_sell_displayed: undefined });
  }

  override productViewed(event: ProductViewedEvent): OutgoingEvent {
    return this.patchCurrency(super.productViewed(event));
  }

  override checkoutClicked(event: CheckoutClickedEvent): OutgoingEvent {
    return this.patchCurrency(super.checkoutClicked(event));
  }

  override checkoutConversion(event: CheckoutEvent): OutgoingEvent {
    // These come from the open basket, not from the event's payload; without a basket both are
    // undefined.
    const { coupon, appliedrewards } = this.basket ?? {};
    // The coupon's description comes first, then the name of the first reward; further rewards are
    // not named.
    const discount_name = coupon?.description ?? appliedrewards?.[0]?.getName();
    return withParams(this.patchCurrency(super.checkoutConversion(event)), { discount_name });
  }

  override orderCancelled(event: OrderCancelledEvent): OutgoingEvent {
    return this.patchCurrency(super.orderCancelled(event));
  }

  override cartViewed(event: CartViewedEvent): OutgoingEvent {
    return this.patchCurrency(super.cartViewed(event));
  }

  override discountAdded(event: DiscountAddedEvent): OutgoingEvent {
    // These fields replace the base's values even when undefined. An amount of 0 becomes
    // undefined, so it is left out instead of being reported as a discount worth nothing.
    return withParams(super.discountAdded(event), {
      discount_amount: event.discount_amount || undefined,
      discount_name: event.discount_name,
    });
  }

  /** Puts the store's currency where an event of either form names one. */
  patchCurrency<Event extends OutgoingEvent | null>(event: Event): Event {
    // The ecommerce record is looked at first, then params. For a null event the place is
    // undefined and nothing happens.
    const place = event?.ecommerce ?? event?.params;
    // Replaces a currency but never adds one, so events without money stay as they are. The event
    // is changed in place, not copied.
    if (place?.currency) place.currency = this.storeCurrencyService.currencyCode;
    return event;
  }

  /** The brand's reports want these facts on every event, empty where there is no basket. */
  override buildBasicBasketEvent(ordered?: Ordered | null, store?: Restaurant | null): OutgoingEvent {
    const facts = super.buildBasicBasketEvent(ordered, store);
    // Fills in what is null or undefined and leaves other values alone. The order time and the
    // store's id are not filled here.
    for (const name of ['order_mode', 'store_name', 'basket_id']) facts[name] ??= '';
    return facts;
  }

  protected override categoryName(entry: TrackedProduct, ordered?: Ordered): string | undefined {
    // A function, so that the menu is searched only if the base class finds no category. Without
    // an ordered basket the lookup gets no menu.
    const found = () =>
      this.productService.findProductCategoryById('id', productIdOf(entry), ordered?.restaurant?.menu)?.name;
    return super.categoryName(entry) ?? found();
  }

  protected override itemId(entry: TrackedProduct, ordered?: Ordered): string | undefined {
    // A static lookup on the class itself, unlike the category's, which goes through the injected
    // service. It runs only if the base class has no id, and the chain's product id is then made
    // into text.
    const found = () => ProductService.findProductByProperty('id', productIdOf(entry), ordered?.restaurant?.menu);
    return super.itemId(entry) ?? asText(found()?.chainproductid);
  }
}

function productIdOf({ basketProduct }: TrackedProduct): unknown {
  // Basket lines spell the field in two ways, so both are tried.
  return basketProduct?.productId ?? basketProduct?.productid;
}

/** Adds to an event of either form. */
function withParams(event: OutgoingEvent, params: OutgoingEvent): OutgoingEvent {
  // The presence of params tells the two forms apart. Otherwise the fields go to the top level,
  // beside the ecommerce record and not into it. The result is a copy, and the added values win
  // over those already there.
  return 'params' in event ? { ...event, params: { ...event.params, ...params } } : { ...event, ...params };
}
