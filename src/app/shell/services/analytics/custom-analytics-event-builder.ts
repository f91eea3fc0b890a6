import type { CheckoutEvent } from '../../../core/models/checkout-event';
import type { DiscountAddedEvent } from '../../../core/models/discount-added-event';
import type { ProductImpressionEvent } from '../../../core/models/product-impression-event';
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
    super(appStateSelectors, eventStruct);
  }

  override productImpressions(events: ProductImpressionEvent[]): OutgoingEvent {
    return withParams(super.productImpressions(events), { cross_sell_displayed: undefined });
  }

  override checkoutConversion(event: CheckoutEvent): OutgoingEvent {
    const { coupon, appliedrewards } = this.basket ?? {};
    const discount_name = coupon?.description ?? appliedrewards?.[0]?.getName();
    return withParams(super.checkoutConversion(event), { discount_name });
  }

  override discountAdded(event: DiscountAddedEvent): OutgoingEvent {
    return withParams(super.discountAdded(event), {
      discount_amount: event.discount_amount || undefined,
      discount_name: event.discount_name,
    });
  }

  protected override get currency(): string {
    return this.storeCurrencyService.currencyCode;
  }

  /** The brand's reports want these facts on every event, empty where there is no basket. */
  protected override buildBasicBasketEvent(ordered?: Ordered): OutgoingEvent {
    const facts = super.buildBasicBasketEvent(ordered);
    for (const name of ['order_mode', 'store_name', 'basket_id']) facts[name] ??= '';
    return facts;
  }

  protected override categoryName(entry: TrackedProduct, ordered?: Ordered): string | undefined {
    const found = () =>
      this.productService.findProductCategoryById('id', productIdOf(entry), ordered?.restaurant?.menu)?.name;
    return super.categoryName(entry) ?? found();
  }

  protected override itemId(entry: TrackedProduct, ordered?: Ordered): string | undefined {
    const found = () => ProductService.findProductByProperty('id', productIdOf(entry), ordered?.restaurant?.menu);
    return super.itemId(entry) ?? asText(found()?.chainproductid);
  }
}

function productIdOf({ basketProduct }: TrackedProduct): unknown {
  return basketProduct?.productId ?? basketProduct?.productid;
}

/** Adds to an event of either form. */
function withParams(event: OutgoingEvent, params: OutgoingEvent): OutgoingEvent {
  return 'params' in event ? { ...event, params: { ...event['params'], ...params } } : { ...event, ...params };
}
