/*
 * Offers a link to the confirmation page for an order in manual fire mode, and otherwise a button
 * to announce the arrival or the text that it has been announced. The told getter chooses between
 * the last two, from the order's own status or from a flag kept here. A press runs tellArrival,
 * which holds telling while the call is under way and sets that flag when it succeeds.
 */
import { Component, Input, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { OrderService } from '../../core/flows/orders/order-service';
import type { Order } from '../../core/models/orders/order';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { AppStateActions } from '../../core/state/actions/app-state-actions';

/**
 * Lets the guest tell the restaurant that they are there. An order that is cooked on arrival only is started from its own
 * page, which knows the steps to it.
 */
@Component({
  selector: 'app-custom-curbside-notifications',
  imports: [RouterLink, TranslatePipe],
  template: `
    @if (orderResponse.inManualFireMode()) {
      <a
        class="btn--primary--sm btn--block"
        routerLink="/order/confirmation"
        [queryParams]="{ selectedorder: orderResponse.id }"
        >{{ 'Order.dinein_status.arrived_message' | translate }}</a
      >
    } @else {
      <p class="p3" role="status">
        {{ (told ? 'Order.arrival_status_message' : 'Order.curbside_message') | translate }}
      </p>
      @if (!told) {
        <button
          type="button"
          class="btn--primary--sm btn--block"
          [attr.aria-disabled]="telling || null"
          (click)="tellArrival()"
        >
          {{ 'Order.dinein_status.i_am_here_cta' | translate }}
        </button>
        @if (location.telephone) {
          <a class="btn--text-link--sm" [href]="'tel:' + location.telephone">{{ 'Order.call_store' | translate }}</a>
        }
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
      justify-items: center;
      text-align: center;
    }

    [class*='btn--primary'] {
      white-space: normal;
    }
  `,
})
export class CustomCurbsideNotificationsComponent {
  private readonly appStateActions = inject(AppStateActions);
  private readonly orderService = inject(OrderService);

  @Input({ required: true }) orderResponse!: Order;
  @Input({ required: true }) location!: Restaurant;

  telling = false;
  /** Until the list of orders has been read again. */
  private hasJustTold = false;

  /**
   * Either source is enough, as orderResponse can still carry the old status right after the call.
   * Case doesn't matter: 'Arrived' counts like 'arrived', and a missing status counts as not told.
   */
  get told(): boolean {
    return this.hasJustTold || this.orderResponse.arrivalstatus?.toLowerCase() === 'arrived';
  }

  async tellArrival(): Promise<void> {
    // The button only gets aria-disabled, which doesn't stop clicks, so a second press during the
    // call is turned away here.
    if (this.telling) return;
    this.telling = true;
    try {
      await this.appStateActions.sendCurbsideArrivalEventToAPI(this.orderResponse);
      // Reached only when the call succeeds; after a failure the button stays and the guest can
      // try again.
      this.hasJustTold = true;
    } catch (failure) {
      this.orderService.tellReorderFailed(failure);
    } finally {
      // Reset after success and failure alike, since a flag left true would block every later
      // press.
      this.telling = false;
    }
  }
}
