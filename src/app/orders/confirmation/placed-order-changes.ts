import { type Type, inject } from '@angular/core';
import { Router } from '@angular/router';
import { CONFIRMATION_HANDOFF } from '../../bag/order-setup/handoff-choice';
import type { ModeSelectionBase, OrderSetupStep } from '../../bag/order-setup/mode-selection-base';
import { SharedComponentService } from '../../bag/order-setup/shared-component-service';
import { CustomUtilService } from '../../core/flows/custom-util-service';
import { NoticeService } from '../../core/flows/notice-service';
import { OrderService } from '../../core/flows/orders/order-service';
import type { Order } from '../../core/models/orders/order';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { deviceStorage } from '../../core/util/browser-storage';
import { failureMessage } from '../../core/util/failures';
import { LoggerService } from '../../core/util/logger-service';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { RadarTripService } from '../arrival/radar-trip-service';
import { MODE_DINE_IN } from './order-stages';

const BAG = '/order/my-bag';

/** What guests do with a placed order: call it off, change it, have the same again. */
export class PlacedOrderChanges {
  private readonly appStateActions = inject(AppStateActions);
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly customUtilService = inject(CustomUtilService);
  private readonly noticeService = inject(NoticeService);
  private readonly orderService = inject(OrderService);
  private readonly radarTripService = inject(RadarTripService);
  private readonly router = inject(Router);
  private readonly sharedComponentService = inject(SharedComponentService);
  private readonly loggerService = inject(LoggerService).for('CustomConfirmationPageComponent');

  /** A busy overlay stops no keyboard, and each of these makes a bag. */
  private isChanging = false;

  /** `showBusy` hears of each change while it is under way. */
  constructor(private readonly showBusy: (change: Promise<unknown>) => void) {}

  /** Asks first; true when the restaurant won't make it. */
  async cancelOrder(order: Order): Promise<boolean> {
    const isCanceled = await this.orderService.cancelOrder(order);
    if (isCanceled) this.endTrip(order);
    return isCanceled;
  }

  /** Makes the order the bag again; true when it is. */
  modifyOrder(order: Order): Promise<boolean> {
    return this.reopen(order);
  }

  /** Lets the guest get the order in another way, or at another time; true when it has become the bag again. */
  async showTimeModeSelectionModal(
    order: Order,
    mode: OrderSetupStep = 'time',
    errMessage?: string,
    component?: Type<ModeSelectionBase>,
  ): Promise<boolean> {
    deviceStorage.set(CONFIRMATION_HANDOFF, order.deliverymode ?? '');
    const ask = () => this.askForChange(mode, errMessage, component);
    if (mode === 'time') return this.changeTime(order, ask);
    const change = await ask();
    return !!change && this.reopen(order, change.mode);
  }

  /** Orders the same again; a bag with food in it is given up only when the guest agrees. */
  async checkIfBasket(order: Order, store: Restaurant | null): Promise<void> {
    if (await this.orderService.alertUserHasBasket()) await this.createBasketFromOrder(order, store);
  }

  async createBasketFromOrder(order: Order, store: Restaurant | null): Promise<void> {
    await this.once(async () => {
      try {
        await this.reorder(order, store);
      } catch (failure) {
        this.orderService.tellReorderFailed(failure);
      }
    });
  }

  async setHandoffMode(order: Order): Promise<void> {
    await this.appStateActions.setDeliveryMode(order.deliverymode!);
  }

  private async reorder(order: Order, store: Restaurant | null): Promise<void> {
    if (this.appStateSelectors.snapshot.authentication) await this.appStateActions.createBasketFromOrder(order);
    else await this.appStateActions.replaceBasket(store ?? order.vendorid!, { lines: order.products ?? [] });
    if (await this.orderService.deliverLike(order)) return;
    if (!order.isDelivery()) await this.setHandoffMode(order);
    await this.router.navigateByUrl(BAG);
  }

  /** What the guest has confirmed in the order-setup dialog; null when they close it. */
  private async askForChange(
    currentMode: OrderSetupStep,
    errMessage?: string,
    component?: Type<ModeSelectionBase>,
  ): Promise<{ mode?: string } | null> {
    try {
      const dialog =
        component ??
        (await dialogScript(import('../../bag/order-setup/custom-mode-selection-component')))
          ?.CustomModeSelectionComponent;
      if (!dialog) return null;
      const result = await this.sharedComponentService.showOrderSetup(
        { errMessage, currentMode, beginOrderFlow: false },
        dialog,
      );
      const change = (result === true ? { confirmed: true } : result) as { confirmed?: boolean; mode?: string };
      return change.confirmed ? change : null;
    } catch (failure) {
      if (failure) this.tell(failure);
      return null;
    }
  }

  /**
   * The times depend on the bag, so the order is the bag while the dialog is open. Left so, it would look like any bag, and
   * the next checkout would cancel the order: without a confirmed time the former bag comes back, also when the app ends.
   */
  private async changeTime(order: Order, ask: () => Promise<unknown>): Promise<boolean> {
    const endTrial = await this.once(async () => {
      try {
        const agreed = await this.appStateActions.mayReplaceBasket('modify');
        return agreed ? await this.appStateActions.modifyRecentOrder(order, true) : undefined;
      } catch (failure) {
        this.tell(failure);
        return undefined;
      }
    });
    if (!endTrial) return false;
    this.isChanging = true; // pressed again before the dialog is there
    const change = await ask();
    this.isChanging = false;
    endTrial(!!change);
    if (!change) return false;
    this.endTrip(order);
    await this.once(() => this.orderService.restoreExtras(order));
    return this.router.navigateByUrl(BAG);
  }

  private async reopen(order: Order, mode?: string): Promise<boolean> {
    const isOpen = await this.once(async () => {
      try {
        if (!(await this.customUtilService.modifyOrder(order))) return false;
      } catch (failure) {
        this.tell(failure);
        return false;
      }
      this.endTrip(order);
      // When the store refuses the new way, the bag shows the former one.
      if (mode) await this.appStateActions.setDeliveryMode(mode).catch((failure) => this.tell(failure));
      await this.orderService.restoreExtras(order);
      return this.router.navigateByUrl(BAG);
    });
    return isOpen === true;
  }

  private endTrip(order: Order): void {
    if (order.deliverymode !== MODE_DINE_IN) return;
    this.radarTripService
      .cancelTrip()
      .catch((failure) => this.loggerService.error('Failed in the background:', failure));
  }

  private tell(failure: unknown): void {
    this.noticeService.error(failureMessage(failure));
  }

  private async once<T>(work: () => Promise<T>): Promise<T | undefined> {
    if (this.isChanging) return undefined;
    this.isChanging = true;
    const change = work();
    this.showBusy(change);
    try {
      return await change;
    } finally {
      this.isChanging = false;
    }
  }
}
