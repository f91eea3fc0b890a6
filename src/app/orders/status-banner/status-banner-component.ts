import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { combineLatest, filter, startWith } from 'rxjs';
import type { ActiveOrder } from '../../core/models/orders/active-order';
import { readActiveOrders } from '../../core/models/orders/active-orders';
import { ctaClick } from '../../core/models/events/cta-click';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { serverNow } from '../../core/util/time/server-time';
import { isWithoutAccount } from './banner-rules';
import { StatusBannerService } from './status-banner-service';

const MESSAGES: Record<string, string> = {
  dinein: 'Dine-In Order Status',
  pickup: 'Carryout Order Status',
  dispatch: 'Delivery Order Status',
  delivery: 'Delivery Order Status',
};

/** The bar below the header that leads back to an order under way. It takes its own room in the frame. */
@Component({
  selector: 'app-status-banner',
  template: `
    @for (order of hideBanner ? [] : activeOrders; track order.orderId) {
      <section class="c-status-banner" [attr.aria-label]="getBannerMessage(order.deliveryMode)">
        <strong>{{ getBannerMessage(order.deliveryMode) }}</strong>
        <button type="button" class="btn--text-link" (click)="routeToConfirmationPage(order)">View Details</button>
      </section>
    }
  `,
  styleUrl: './status-banner-component.scss',
})
export class StatusBannerComponent {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly statusBannerService = inject(StatusBannerService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly router = inject(Router);

  /** True on the confirmation page, which shows the order itself. */
  hideBanner = false;
  /** The member's that matters most, and all without an account; the newest first. */
  activeOrders: ActiveOrder[] = [];

  constructor() {
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        startWith(null),
        takeUntilDestroyed(),
      )
      .subscribe(() => (this.hideBanner = this.router.url.includes('confirmation')));
    const { activeOrders, userEnteredGeofence } = inject(LocalAppStateSelectors);
    combineLatest([activeOrders, userEnteredGeofence])
      .pipe(takeUntilDestroyed())
      .subscribe(([text, inGeofence]) => {
        // Whoever comes back the next day isn't told of yesterday's order until its timer has looked.
        const current = [...readActiveOrders(text).values()].filter(
          ({ bannerEndTimeMs }) => !bannerEndTimeMs || bannerEndTimeMs > serverNow(),
        );
        const members = current.filter((order) => !isWithoutAccount(order));
        const first = this.statusBannerService.checkPriorityOrderForBanner(members, inGeofence);
        this.activeOrders = current
          .filter((order) => order.isBannerVisible && (order === first || isWithoutAccount(order)))
          .reverse();
      });
  }

  getBannerMessage(deliveryMode?: string): string {
    return MESSAGES[deliveryMode ?? ''] ?? 'Order Status';
  }

  routeToConfirmationPage(order: ActiveOrder): void {
    this.eventStateActions.genericEvent(ctaClick('View Details'));
    // The page after the payment, which a guest without an account has seen, shows only the order placed last.
    const placedLast = this.appStateSelectors.snapshot.lastSessionOrder?.orderResponse?.id;
    const selectedorder = isWithoutAccount(order) && order.orderId === placedLast ? null : order.orderId;
    void this.router.navigate(['/order/confirmation'], { queryParams: { selectedorder } });
  }
}
