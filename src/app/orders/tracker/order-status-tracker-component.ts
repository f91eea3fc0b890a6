import { Component, DestroyRef, Input, type OnChanges, type OnInit, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { merge } from 'rxjs';
import { readActiveOrders } from '../../core/models/active-orders';
import type { Order } from '../../core/models/order';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { type GuestOrderState, RECEIVED, guestOrderStatus, trackerProgress } from './tracker-steps';

/** The line from received to ready for orders that guests collect. */
@Component({
  selector: 'app-order-status-tracker',
  imports: [TranslatePipe],
  template: `
    <h2>{{ 'Order.order_status' | translate }}</h2>
    <div class="c-tracker">
      <div class="c-tracker__line" aria-hidden="true">
        <div
          class="c-tracker__fill"
          [class.half]="progress.onTheWay"
          [style.width.%]="(progress.step + progress.onTheWay) * 50"
        ></div>
      </div>
      <ol>
        @for (label of ['received', 'prepping', 'ready']; track label; let step = $index) {
          <li [class.current]="step === progress.step" [attr.aria-current]="step === progress.step ? 'step' : null">
            <img
              src="/assets/icons/circle-status-{{ step <= progress.step ? 'completed' : 'progress' }}.svg"
              alt=""
              width="36"
              height="36"
            />
            {{ 'Order.ready_time_labels.' + label | translate }}
          </li>
        }
      </ol>
    </div>
  `,
  styleUrl: './order-status-tracker-component.scss',
})
export class OrderStatusTrackerComponent implements GuestOrderState, OnInit, OnChanges {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly route = inject(ActivatedRoute);
  private readonly destroyRef = inject(DestroyRef);

  @Input() orderResponse?: Order | null;
  @Input() userOnTheWay = false;
  @Input() userEnteredGeofence = false;
  @Input() hardPreppingOrder = false;
  @Input() hardCompleteOrder = false;

  protected progress = RECEIVED;
  private followed?: string | null;

  ngOnInit(): void {
    this.subscribeToActiveOrders();
  }

  ngOnChanges(): void {
    this.showStatus();
  }

  subscribeToActiveOrders(): void {
    const { authentication } = this.appStateSelectors;
    merge(this.route.queryParamMap, authentication, this.localAppStateSelectors.activeOrders)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.showStatus());
  }

  updateTrackerBasedOnActiveOrderStatus(status: string | null | undefined): void {
    this.progress = trackerProgress(status);
  }

  /** The confirmation page keeps the record of a signed-in guest's order up to date; without one, the last state stays. */
  private showStatus(): void {
    if (!this.appStateSelectors.snapshot.authentication) {
      return this.updateTrackerBasedOnActiveOrderStatus(guestOrderStatus(this));
    }
    const id = this.route.snapshot.queryParamMap.get('selectedorder') || this.orderResponse?.id;
    const order = readActiveOrders(this.localAppStateSelectors.snapshot.activeOrders).get(id ?? '');
    if (order || id !== this.followed) this.updateTrackerBasedOnActiveOrderStatus(order?.status);
    this.followed = id;
  }
}
