/*
 * Backs the page of a single order; the order, its store and the helpers for dates come from
 * OrderDetailsBase. The class adds what the template binds to: flags that follow from the order's
 * status through the rules in order-stages, and times as text. None of it is stored, so each
 * getter works from the order that is there when it is read.
 */
import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { TranslatePipe } from '@ngx-translate/core';
import { CustomBasketCardComponent } from '../../bag/basket-card/custom-basket-card-component';
import { readyTimeOf } from '../../core/flows/orders/order-rules';
import type { Order } from '../../core/models/orders/order';
import { STATUS_CANCELED } from '../../core/models/orders/order-status';
import { addressText, townText } from '../../core/util/addresses/address-text';
import { PhonePipe } from '../../core/util/forms/phone-pipe';
import { CustomPickupLocationCardComponent } from '../../location/cards/custom-pickup-location-card-component';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { isChangeable, isOver } from '../confirmation/order-stages';
import { OrderCostsComponent } from './order-costs-component';
import { OrderDetailsBase } from './order-details-base';

@Component({
  selector: 'app-custom-order-details',
  imports: [
    BusyDirective,
    CustomBasketCardComponent,
    CustomFooterComponent,
    CustomPickupLocationCardComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    OrderCostsComponent,
    PhonePipe,
    RouterLink,
    ShowFooterDirective,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-order-details-component.html',
  styleUrl: './custom-order-details-component.scss',
})
export class CustomOrderDetailsComponent extends OrderDetailsBase {
  /**
   * Templates reach only members of the component, so these imported functions are put on the
   * class.
   */
  protected readonly addressText = addressText;
  protected readonly townText = townText;

  /** Nothing more will happen to the order. */
  protected get isOver(): boolean {
    // The bare name is the function imported from order-stages. The getter is reached only through
    // this, so it doesn't call itself; the same goes for isChangeable below.
    return isOver(this.order?.status);
  }

  protected get isCanceled(): boolean {
    // Gives false while there is no order, so a page that is still loading doesn't count as
    // canceled.
    return this.order?.status === STATUS_CANCELED;
  }

  protected get isChangeable(): boolean {
    // This rule gets the whole order, where isOver is given the status alone.
    return isChangeable(this.order);
  }

  /** On the store's clock. */
  protected get readyTime(): string {
    // The pattern has no year and gives text such as 'Friday, March 7, 5:05 PM'. When no ready
    // time is known, the text is empty. The assertion on order checks nothing at run time, so the
    // template should read this only once there is an order.
    return readyTimeOf(this.order!, this.selectedLocation)?.format('dddd, MMMM D, h:mm A') ?? '';
  }

  protected dayOf(order: Order): string {
    return this.getDateForOrder(order, false, this.selectedLocation);
  }

  protected timeOf(order: Order): string {
    return this.timeTilReady(order, true);
  }
}
