/*
 * Builds each event from three sources: the event itself, the basket in the app state at that
 * moment, and the settings. Most methods start with the shared basket facts, add an ecommerce
 * block with items and value, and pass both to one formatter, which picks the Firebase or the tag
 * manager shape. Events about a placed order hand that order or its basket along, because the open
 * basket may already be another one. Null is returned where there is nothing to report. The basket
 * is read anew each time, so an event has to be built while the state still matches it.
 */
import type { AccountCreatedEvent } from '../../../core/models/events/account-created-event';
import type { AccountLoginEvent } from '../../../core/models/events/account-login-event';
import type { AccountUpdatedEvent } from '../../../core/models/events/account-updated-event';
import type { AddedToBasketEvent } from '../../../core/models/events/added-to-basket-event';
import type { Basket } from '../../../core/models/basket/basket';
import type { BasketProduct } from '../../../core/models/basket/basket-product';
import type { CartViewedEvent } from '../../../core/models/events/cart-viewed-event';
import type { CheckoutClickedEvent } from '../../../core/models/events/checkout-clicked-event';
import type { CheckoutEvent } from '../../../core/models/events/checkout-event';
import type { DiscountAddedEvent } from '../../../core/models/events/discount-added-event';
import { OrderOrigin, ProductList } from '../../../core/models/enumerations';
import type { GenericTrackingEvent } from '../../../core/models/events/generic-tracking-event';
import type { LocationSearchedEvent } from '../../../core/models/events/location-searched-event';
import type { Order } from '../../../core/models/orders/order';
import type { OrderCancelledEvent } from '../../../core/models/events/order-cancelled-event';
import type { PageViewedEvent } from '../../../core/models/events/page-viewed-event';
import type { ProductClickedEvent } from '../../../core/models/events/product-clicked-event';
import type { ProductImpressionEvent } from '../../../core/models/events/product-impression-event';
import type { ProductViewedEvent } from '../../../core/models/events/product-viewed-event';
import type { RemovedFromBasketEvent } from '../../../core/models/events/removed-from-basket-event';
import type { Restaurant } from '../../../core/models/stores/restaurant';
import type { StartOrderEvent } from '../../../core/models/events/start-order-event';
import type { StoreViewedEvent } from '../../../core/models/events/store-viewed-event';
import { settingsStore } from '../../../core/settings/settings-store';
import type { AppStateSelectors } from '../../../core/state/app-state-selectors';
import type { AnalyticsEventBuilder, OutgoingEvent } from './analytics-event-builder';
import { asTracked, placeOf, type TrackedProduct, valueOf, addressForAnalytics } from './event-facts';

/**
 * Sent with the amounts as they are; no conversion takes place here.
 */
const currency = 'USD';

/** What the guest has in hand: the open basket, or an order that was placed. */
export type Ordered = Basket | Order;

/** Builds GA4's e-commerce events, each with facts of the open basket. */
export class GA4v2EventBuilder implements AnalyticsEventBuilder {
  /** `eventStruct`: "gtm" for the tag manager's data layer, "firebase" for Firebase Analytics. */
  constructor(
    private readonly appStateSelectors: Pick<AppStateSelectors, 'snapshot'>,
    private readonly eventStruct = 'gtm',
  ) {}

  pageViewed({ title }: PageViewedEvent): OutgoingEvent {
    // The phone app reports screens instead of addresses. An empty title is turned into undefined,
    // so it isn't sent as an empty name.
    if (settingsStore.isMobileApp) return this.format('screen_view', { screen_name: title || undefined });
    // The address is read from the browser at this moment, not from the event, so the navigation
    // has to be complete when this runs. It goes through addressForAnalytics, which takes out
    // sign-in codes and order ids.
    return this.format('page_view', {
      page_title: title || `Online Ordering | ${settingsStore.vendorName}`,
      page_location: addressForAnalytics(location.href),
    });
  }

  addedToBasket(events: AddedToBasketEvent[]): OutgoingEvent | null {
    const entries = events.filter(isVisible);
    // If only hidden products were added there is nothing to tell. The check also guards the read
    // of the first entry below.
    if (!entries.length) return null;
    // The add method of the first visible entry speaks for the whole group.
    return this.format('add_to_cart', {
      ...this.buildBasicBasketEvent(),
      add_method: entries[0].addMethod,
      ecommerce: this.buildTrade(entries),
    });
  }

  removedFromBasket(events: RemovedFromBasketEvent[]): OutgoingEvent | null {
    // The same filter as for adding, so a product whose addition went unreported isn't reported as
    // removed either.
    const entries = events.filter(isVisible);
    if (!entries.length) return null;
    return this.format('remove_from_cart', { ...this.buildBasicBasketEvent(), ecommerce: this.buildTrade(entries) });
  }

  productClicked({ categoryProduct, list, position }: ProductClickedEvent): OutgoingEvent {
    // The value after the spread replaces the one from buildTrade, which would be 0 here, since
    // the entry has no bag line to sum. The order of the two must stay.
    return this.format('select_item', {
      ...this.buildBasicBasketEvent(),
      item_list_name: list,
      ecommerce: { ...this.buildTrade([{ categoryProduct, list, position }]), value: categoryProduct?.cost },
    });
  }

  /**
   * Expects impressions of one list, as the first event names it for all. No value is sent, and
   * the source of a cross-sell is added for the recommended list only.
   */
  productImpressions(events: ProductImpressionEvent[]): OutgoingEvent {
    const list = listOf(events);
    return this.format('view_item_list', {
      ...this.buildBasicBasketEvent(),
      item_list_name: list,
      cross_sell_displayed: list === ProductList.Recommended ? this.basket?.quorva?.cross_sell_source_used : undefined,
      ecommerce: { currency, items: this.buildItemsArray(events) },
    });
  }

  productViewed({ categoryProduct }: ProductViewedEvent): OutgoingEvent {
    // As with a click, the menu's cost has to come after the spread to replace the sum of 0.
    return this.format('view_item', {
      ...this.buildBasicBasketEvent(),
      ecommerce: { ...this.buildTrade([{ categoryProduct }]), value: categoryProduct?.cost },
    });
  }

  checkoutClicked({ products }: CheckoutClickedEvent): OutgoingEvent {
    // Without products the event still goes out, with no items and the value 0. The coupon field
    // holds the coupon's code or, failing that, the id of the first applied reward.
    return this.format('begin_checkout', {
      ...this.buildBasicBasketEvent(),
      ...discountOf(this.basket),
      ecommerce: { coupon: discountId(this.basket), ...this.buildTrade(products ?? []) },
    });
  }

  checkoutConversion({ lastSessionOrder, paymentType, products }: CheckoutEvent): OutgoingEvent {
    const basket = lastSessionOrder?.basket ?? this.basket; // the open bag may be the next one already
    // The order is kept in the browser, and its lines without their part of the menu.
    const productOf = ({ productId }: BasketProduct) =>
      products?.find(({ basketProduct }) => basketProduct?.productId === productId)?.categoryProduct;
    // May be missing when the answer to the order was lost. The value is then 0, as it is summed
    // from the order's lines, while the items still come from the basket.
    const order = lastSessionOrder?.orderResponse;
    // The ordered basket is passed to each helper by hand; left out, they would describe the
    // basket that is open now. With oloid 123 the transaction id is "T123"; without an order, a
    // basket with id "ab" gives "Tab".
    return this.format('purchase', {
      ...this.buildBasicBasketEvent(basket),
      tip: basket?.tip,
      tip_option: tipOption(basket),
      ...discountOf(basket),
      fees: basket?.totalfees,
      donation: basket?.donations?.[0]?.amount,
      discount_id: discountId(basket),
      ecommerce: {
        payment_type: paymentType,
        coupon: discountId(basket),
        currency,
        value: valueOf(asTracked(order?.products)),
        tax: order?.salestax,
        shipping: order?.customerhandoffcharge,
        transaction_id: `T${order?.oloid ?? basket?.id}`, // an order whose answer was lost has no number
        items: this.buildItemsArray(
          (basket?.products ?? []).map((line) => ({
            categoryProduct: line.categoryProduct ?? productOf(line),
            basketProduct: line,
          })),
          basket,
        ),
      },
    });
  }

  confirmation(): null {
    return null;
  }

  orderCancelled({ orderResponse: order }: OrderCancelledEvent): OutgoingEvent {
    // The transaction id has the same "T" prefix as in the purchase, so that the two can be
    // matched. The order is passed both for the basket facts and for the items, which keeps the
    // store that of the order. If it is undefined, the parameter defaults bring in the open
    // basket.
    return this.format('refund', {
      ...this.buildBasicBasketEvent(order),
      refund_type: 'cancel',
      ecommerce: { transaction_id: `T${order?.oloid}`, ...this.buildTrade(asTracked(order?.products), order) },
    });
  }

  accountCreated({ success, type }: AccountCreatedEvent): OutgoingEvent | null {
    // Failed attempts give null, since GA4's sign_up, like login below, stands for an account
    // action that succeeded.
    return success ? this.format('sign_up', { method: type }) : null;
  }

  accountLogin({ success, type }: AccountLoginEvent): OutgoingEvent | null {
    return success ? this.format('login', { method: type }) : null;
  }

  accountUpdated({ type }: AccountUpdatedEvent): OutgoingEvent {
    return this.format('account_updated', { method: type });
  }

  locationSearched({ orderType }: LocationSearchedEvent): OutgoingEvent {
    return this.format('location_search', { order_mode: orderType });
  }

  storeViewed({ location: store }: StoreViewedEvent): OutgoingEvent {
    return this.format('location_view', { store_name: store?.name, store_id: store?.id });
  }

  genericTrackingEvent({ event_name, event, params, category, action, label }: GenericTrackingEvent): OutgoingEvent {
    // event_name goes before event, and params, even empty ones, replace category, action and
    // label as a whole.
    return this.format(event_name ?? event, params ?? { category, action, label });
  }

  cartViewed({ products }: CartViewedEvent): OutgoingEvent {
    // The coupon here is the coupon's code alone. The fallback to a reward's id applies to
    // begin_checkout and purchase, not to this event.
    return this.format('view_cart', {
      ...this.buildBasicBasketEvent(),
      ...discountOf(this.basket),
      ecommerce: { coupon: this.basket?.coupon?.couponcode, ...this.buildTrade(products ?? []) },
    });
  }

  menuViewed(): OutgoingEvent {
    return this.format('view_menu', this.buildBasicBasketEvent());
  }

  discountAdded({ discount_event, discount_amount }: DiscountAddedEvent): OutgoingEvent {
    // The id is looked up in the open basket, so the discount must already be applied there when
    // this runs. "reward_applied" reads the first applied reward; any other name, or none, reads
    // the coupon.
    const isReward = discount_event?.includes('reward');
    return this.format('discount_add', {
      discount_type: isReward ? 'rewards' : 'coupon',
      discount_amount,
      discount_id: isReward ? this.basket?.appliedrewards?.[0]?.getId() : this.basket?.coupon?.couponcode,
    });
  }

  startOrder({ order, origin }: StartOrderEvent): OutgoingEvent {
    // Describes the order that was started, and the open basket only if the event has none, that
    // is, if it is undefined.
    const context = this.buildBasicBasketEvent(order);
    // A transfer has an event of its own and needs no origin; any other origin is sent along as
    // basket_origin.
    if (origin === OrderOrigin.TRANSFER) return this.format('order_transfer', context);
    return this.format('order_start', { ...context, basket_origin: origin });
  }

  /** The facts that most events carry; of the basket's store unless another is given. */
  buildBasicBasketEvent(basket: Ordered | null | undefined = this.basket, store?: Restaurant | null): OutgoingEvent {
    // A given store replaces the name and id only; mode, time and basket id stay those of the
    // basket. Without a basket, order_time reads "scheduled", while the other basket facts are
    // undefined.
    return {
      order_mode: basket?.getDeliveryMode(),
      order_time: basket?.inASAPMode() ? 'asap' : 'scheduled',
      store_name: store?.name ?? basket?.restaurant?.name,
      store_id: asText(store?.id ?? basket?.vendorid),
      basket_id: basket?.id,
    };
  }

  /**
   * Entries may hold a menu product, a bag line or both. Name and price are taken from whichever
   * side has them: the menu's name goes first, but the bag's price does, as it is what this line
   * costs.
   */
  buildItemsArray(entries: TrackedProduct[], basket: Ordered | null | undefined = this.basket) {
    return entries.map((entry) => {
      const { categoryProduct: product, basketProduct: line, list, position } = entry;
      const item = {
        item_brand: settingsStore.vendorName,
        item_category: this.categoryName(entry, basket),
        item_id: this.itemId(entry, basket),
        item_name: product?.name ?? line?.name,
        price: line?.costperproduct ?? product?.cost,
        quantity: line?.quantity,
        affiliation: asText(basket?.vendorid),
        item_variant: line?.choices?.length ? 'Modified' : 'Base',
        item_list_name: list,
        index: placeOf(position),
      };
      // Drops whatever is falsy, so 0 and empty text go as well as undefined: a free product has
      // no price key at all. The first place in a list survives because placeOf has already made
      // it 1.
      return Object.fromEntries(Object.entries(item).filter(([, value]) => value));
    });
  }

  /**
   * The basket isn't read here. It is passed so that a subclass can override this, or itemId
   * below, with a rule that depends on it.
   */
  protected categoryName({ categoryProduct }: TrackedProduct, _basket?: Ordered | null): string | undefined {
    return categoryProduct?.category?.name;
  }

  /**
   * The menu's chain-wide id is preferred, and the bag line's productId is used only where that is
   * missing. A number becomes text, so 4021 is sent as "4021".
   */
  protected itemId({ categoryProduct, basketProduct }: TrackedProduct, _basket?: Ordered | null): string | undefined {
    return asText(categoryProduct?.chainproductid ?? basketProduct?.productId);
  }

  protected get basket(): Basket | null | undefined {
    // Read through the snapshot on each access and never stored, so this long-lived builder
    // follows the basket as it changes.
    return this.appStateSelectors.snapshot.basket;
  }

  /**
   * Without a basket argument the items take their affiliation from the open basket. The value
   * depends on the entries alone.
   */
  private buildTrade(entries: TrackedProduct[], basket?: Order) {
    return { currency, value: valueOf(entries), items: this.buildItemsArray(entries, basket) };
  }

  format(name: string | undefined, params: OutgoingEvent): OutgoingEvent {
    // Any struct text that contains "firebase" selects the flat shape; everything else, the
    // default included, gets the data layer shape.
    return this.eventStruct.includes('firebase') ? this.formatAsFirebase(name, params) : this.formatAsGTM(name, params);
  }

  /** One flat list of params. */
  formatAsFirebase(name: string | undefined, { ecommerce, ...params }: OutgoingEvent): OutgoingEvent {
    // Merges the ecommerce block into the other params: tip 2 beside a block with tax 1 becomes
    // one list with both. On equal keys the block wins, and an event without a block is left as it
    // is.
    return { name, params: { ...params, ...ecommerce } };
  }

  /** The e-commerce block stays apart. */
  formatAsGTM(name: string | undefined, params: OutgoingEvent): OutgoingEvent {
    // The params are spread after the name, so they must not have an event key of their own, which
    // would replace it.
    return { event: name, ...params };
  }
}

/**
 * Null and undefined stay undefined instead of becoming words. The number 0 becomes "0", which is
 * truthy and so passes the filter in buildItemsArray.
 */
export function asText(value: unknown): string | undefined {
  return value == null ? undefined : String(value);
}

/** Cutlery and the like aren't reported: guests don't shop for them. */
function isVisible({ categoryProduct }: TrackedProduct): boolean {
  // A product without a category, or an entry without a menu product, counts as visible.
  return !categoryProduct?.category?.hiddenCategory();
}

/**
 * An empty list of events gives undefined. The older or other field name, item_list_name, is used
 * only when list is null or undefined.
 */
function listOf([first]: ProductImpressionEvent[]): string | undefined {
  return first?.list ?? first?.item_list_name;
}

/**
 * A discount of 0 gives way to coupondiscount. The type is "coupon" whenever the basket has a
 * coupon, even if rewards are applied too, and undefined if it has neither.
 */
function discountOf(basket: Basket | null | undefined) {
  const rewards = basket?.appliedrewards?.length ? 'rewards' : undefined;
  return {
    discount_amount: basket?.discount || basket?.coupondiscount,
    discount_type: basket?.coupon ? 'coupon' : rewards,
  };
}

/**
 * Follows the same precedence as discountOf, coupon before reward, so that the id and the type
 * describe the same discount.
 */
function discountId(basket: Basket | null | undefined): unknown {
  return basket?.coupon?.couponcode ?? basket?.appliedrewards?.[0]?.getId();
}

/** The percentage button that gives this tip, if one does. */
function tipOption(basket: Basket | null | undefined): string {
  const { tip, subtotal = 0 } = basket ?? {};
  // Covers a tip of 0 as well as a missing one, and so protects the toFixed call on the next line.
  if (!tip) return 'None';
  // Both sides are compared as text with two decimals, because the computed product may differ
  // from the tip by a tiny fraction. With a subtotal of 24.50, 20 percent gives "4.90", so a tip
  // of 4.9 is reported as "20%" and a tip of 5 as "Other", unless another listed percentage gives
  // "5.00". The first match wins.
  const percent = settingsStore.tipAmountPercents?.find((p) => ((subtotal * p) / 100).toFixed(2) === tip.toFixed(2));
  return percent ? `${percent}%` : 'Other';
}
