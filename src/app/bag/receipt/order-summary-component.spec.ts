/*
 * Renders the summary of an order twice for each handoff mode, as in the bag and as at the
 * checkout, and compares the lines of its list.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Basket } from '../../core/models/basket/basket';
import { Restaurant } from '../../core/models/stores/restaurant';
import { OrderSummaryComponent } from './order-summary-component';

// The columns are the mode, the lines in the bag, those at the checkout and the id of a reopened
// order. An estimate of 30 minutes reads 28-33 for a delivery at the checkout.
it.each<[string, string[], string[], string?]>([
  ['pickup', ['pickup', 'From', 'order_time_is ASAP'], ['pickup', 'From', 'order_time_is ASAP']],
  ['drivethru', ['drivethru', 'From', 'order_time_is ASAP'], ['From', 'order_time_is ASAP']],
  ['dinein', ['dinein', 'From'], ['dinein', 'From', 'dinein_time_message']],
  ['dispatch', ['delivery', 'To', 'order_time_is ASAP'], ['delivery', 'To', 'order_time_is 28-33 minutes']],
  ['dinein', ['reopened_order', 'dinein', 'From'], ['reopened_order', 'dinein', 'From', 'dinein_time_message'], 'o1'],
])('tells of a %s order, in the bag and at the checkout', (deliverymode, inBag, atCheckout, reopenedOrder) => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const basket = new Basket({ deliverymode, timemode: 'asap', leadtimeestimateminutes: 30, reopenedOrder });
  const shown = (isCheckout: boolean) => {
    const fixture = TestBed.createComponent(OrderSummaryComponent);
    const inputs = { basket, store: new Restaurant({ id: 1 }), atCheckout: isCheckout };
    Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
    fixture.detectChanges();
    const lines: HTMLElement[] = Array.from(fixture.nativeElement.querySelectorAll('li'));
    // No translations are loaded, so the keys themselves show. Only what follows the last dot is
    // kept: `Order.handoff_options.pickup` becomes `pickup`.
    return lines.map(({ textContent }) => textContent!.replace(/\s+/g, ' ').trim().split('.').pop());
  };
  expect([shown(false), shown(true)]).toEqual([inBag, atCheckout]);
});
