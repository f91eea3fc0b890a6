import { Injectable, type OnDestroy, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject, merge, switchMap, timer } from 'rxjs';
import { OloOrderingService } from '../../api/clients/olo-ordering-service';
import { ActiveOrder } from '../../core/models/orders/active-order';
import { readActiveOrders } from '../../core/models/orders/active-orders';
import type { Order } from '../../core/models/orders/order';
import { STATUS_CANCELED } from '../../core/models/orders/order-status';
import type { User } from '../../core/models/guests/user';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { deviceStorage } from '../../core/util/browser-storage';
import { failureKind, failureStatus } from '../../core/util/failures';
import { serverNow } from '../../core/util/time/server-time';
import { orderProgress, orderStage } from '../confirmation/order-stages';
import {
  StatusBannerTimes,
  bannerEndTime,
  endWithoutAccount,
  isWithoutAccount,
  priorityOrder,
  priorityPickup,
  secondsUntilReady,
} from './banner-rules';

const TICK = 10_000;
const WRITE_DELAY = 300;

/**
 * Follows orders after checkout: which one the banner under the header shows, and for how long. They live in the state, so a
 * reload and the browser's other tabs know them too.
 */
@Injectable({ providedIn: 'root' })
export class StatusBannerService implements OnDestroy {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly localAppStateActions = inject(LocalAppStateActions);
  private readonly oloOrderingService = inject(OloOrderingService);

  /** Both only choose among the given orders. */
  readonly checkPriorityOrderForBanner = priorityOrder;
  readonly checkPickupOrderForBanner = priorityPickup;

  /** The timers that this page has started, by order. Their handles mean nothing to another page, so none is stored. */
  private readonly timers = new Map<string, number>();
  /**
   * What has changed since the last write; null for orders that aren't followed any more. Laid over the state's present
   * orders, so that what the confirmation page writes in the meantime isn't lost.
   */
  private readonly changes = new Map<string, Partial<ActiveOrder> | null>();
  private readonly changed = new Subject<void>();

  constructor() {
    // Not `debounceTime`: it also looks at the device's clock, and waits on when that is set back.
    const settled = this.changed.pipe(switchMap(() => timer(WRITE_DELAY)));
    settled.pipe(takeUntilDestroyed()).subscribe(() => this.write());
    const { authentication, recent } = this.appStateSelectors;
    merge(this.localAppStateSelectors.activeOrders, authentication, recent)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.removeOrdersOfOthers();
        this.processRecentOrders();
      });
  }

  ngOnDestroy(): void {
    for (const id of this.timers.keys()) this.stopTimer(id);
  }

  /** Starts to follow an order; one that is followed already keeps its record and its end. */
  addActiveOrder(order: ActiveOrder): void {
    const id = order.orderId;
    if (!id || !this.isOwn(order)) return;
    if (!this.activeOrders.has(id)) {
      this.change(id, order);
      if (order.deliveryMode === 'dinein' || isWithoutAccount(order)) this.displayBanner(order);
      this.write();
    }
    const isWaiting = orderStage(order.status ?? null) === 'received';
    // Without an account it has a timer while it waits for its guest, too, and another end once the kitchen has begun.
    const isTimed = this.timers.has(id) && (isWaiting || !!this.activeOrders.get(id)?.bannerEndTimeMs);
    if (!isTimed && (!isWaiting || isWithoutAccount(order))) void this.initializeOrderTimer(order);
  }

  /** Takes effect at once. Does nothing for orders that aren't followed. */
  updateActiveOrder(id: string, change: Partial<ActiveOrder>): void {
    if (!this.activeOrders.has(id)) return;
    this.change(id, change);
    this.write();
  }

  /** Once, when the app starts: the page before has taken its timers with it. */
  resumeTimers(): void {
    for (const order of this.activeOrders.values()) void this.initializeOrderTimer(order, true);
  }

  /** Looks at the order and starts, resumes or ends its time in the banner. */
  async initializeOrderTimer(record: ActiveOrder, isResumed = false): Promise<void> {
    const id = record.orderId;
    if (!id || !this.isOwn(record)) return;
    const order = await this.fetchUpdatedOrder(id).catch((failure: unknown) => {
      // The platform may not know an order yet that was just placed; and a 401 is about the session of a member.
      const isGone = isResumed && failureKind(failure) === 'refusal' && failureStatus(failure) !== 401;
      if (isGone && isWithoutAccount(record)) this.removeOrder(id);
      return null;
    });
    const followed = this.activeOrders.get(id); // not when the guest has signed out in the meantime
    if (!order || !followed) return; // without an answer, the next start of the app tries again
    const status = orderProgress(order, followed, serverNow());
    if (status && status !== followed.status) this.change(id, { status });
    if (order.deliverymode === 'dinein' && orderStage(status) === 'received') {
      if (!isWithoutAccount(followed)) return this.displayBanner(followed);
      const end = endWithoutAccount(order, serverNow());
      return end > serverNow() ? this.startBannerTimer(followed, end) : this.removeOrder(id);
    }
    const end = status === STATUS_CANCELED ? null : this.calculateOrderDelay(order, followed);
    if (end) this.startBannerTimer(followed, end);
    else this.removeOrder(id);
  }

  displayBanner({ orderId: id }: ActiveOrder): void {
    if (id) this.change(id, { isBannerVisible: true });
  }

  startBannerTimer(order: ActiveOrder, endTime: number): void {
    const id = order.orderId!;
    if (order.timeMode !== 'advance') this.displayBanner(order);
    this.stopTimer(id);
    this.timers.set(
      id,
      window.setInterval(() => this.checkTime(id, endTime), TICK),
    );
  }

  removeOrder(id: string): void {
    this.stopTimer(id);
    if (!this.activeOrders.has(id)) return;
    this.change(id, null);
    this.removeOrderStartTime(id);
  }

  /** Forgets the end of the countdown that the confirmation page shows. */
  removeOrderStartTime(id: string): void {
    deviceStorage.remove(`order-start-time-${id}`);
  }

  /** When the order leaves the banner: decided once, so that a reload doesn't give it more time. */
  calculateOrderDelay(order: Order, record: ActiveOrder): number | null {
    const { orderId, bannerEndTimeMs } = record;
    if (bannerEndTimeMs) return bannerEndTimeMs;
    const end =
      isWithoutAccount(record) && order.deliverymode !== 'dinein'
        ? endWithoutAccount(order, serverNow())
        : this.calculateEndTime(secondsUntilReady(order, serverNow()), order);
    if (end) this.change(orderId!, { bannerEndTimeMs: end });
    return end;
  }

  calculateEndTime(untilReady: number, order: Order): number | null {
    return bannerEndTime(untilReady, order, serverNow());
  }

  fetchUpdatedOrder(id: string): Promise<Order> {
    return this.oloOrderingService.order(id, this.user);
  }

  /** Canceled orders leave the banner wherever they were canceled. */
  processRecentOrders(): void {
    const canceled = this.appStateSelectors.snapshot.recent?.filter(({ status }) => status === STATUS_CANCELED);
    for (const { id } of canceled ?? []) this.removeOrder(id!);
  }

  private removeOrdersOfOthers(): void {
    for (const [id, order] of this.activeOrders) if (!this.isOwn(order)) this.removeOrder(id);
  }

  private isOwn(order: ActiveOrder): boolean {
    return isWithoutAccount(order) || (!!this.user && order.authId === this.user.loyaltyId);
  }

  private checkTime(id: string, endTime: number): void {
    const order = this.activeOrders.get(id);
    const remaining = (order?.bannerEndTimeMs || endTime) - serverNow(); // another tab may have begun anew
    if (!order || remaining <= 0) this.removeOrder(id);
    else if (!order.isBannerVisible && remaining <= StatusBannerTimes.SCHEDULED_TIME * 1000) this.displayBanner(order);
  }

  private get user(): User | null | undefined {
    return this.appStateSelectors.snapshot.authentication;
  }

  private get activeOrders(): Map<string, ActiveOrder> {
    const orders = readActiveOrders(this.localAppStateSelectors.snapshot.activeOrders);
    for (const [id, change] of this.changes) {
      const order = orders.get(id) ?? (change?.orderId ? change : null);
      if (change && order) orders.set(id, new ActiveOrder({ ...order, ...change }));
      else orders.delete(id);
    }
    return orders;
  }

  private change(id: string, change: Partial<ActiveOrder> | null): void {
    this.changes.set(id, change && { ...this.changes.get(id), ...change });
    this.changed.next();
  }

  private write(): void {
    if (!this.changes.size) return;
    const orders = this.activeOrders;
    this.changes.clear();
    this.localAppStateActions.setActiveOrders(orders);
  }

  private stopTimer(id: string): void {
    window.clearInterval(this.timers.get(id));
    this.timers.delete(id);
  }
}
