import { type Type, inject } from '@angular/core';
import { Router } from '@angular/router';
import { CONFIRMATION_HANDOFF } from '../../bag/order-setup/handoff-choice';
import type { ModeSelectionBase, OrderSetupStep } from '../../bag/order-setup/mode-selection-base';
import { SharedComponentService } from '../../bag/order-setup/shared-component-service';
import { CustomUtilService } from '../../core/flows/custom-util-service';
import type { Order } from '../../core/models/order';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { copiedLine } from '../../core/state/actions/basket-lines';
import { deviceStorage } from '../../core/util/browser-storage';
import { RadarTripService } from '../arrival/radar-trip-service';
import { OrderService } from '../order-service/order-service';
import type { CustomConfirmationPageComponent } from './custom-confirmation-page-component';
import { MODE_DINE_IN, STATUS_CANCELED } from './order-stages';

const BAG = '/order/my-bag';

/** What guests do with a placed order: call it off, change it, have the same again. */
export class PlacedOrderChanges {
  private readonly appStateActions = inject(AppStateActions);
  private readonly customUtilService = inject(CustomUtilService);
  private readonly orderService = inject(OrderService);
  private readonly radarTripService = inject(RadarTripService);
  private readonly router = inject(Router);
  private readonly sharedComponentService = inject(SharedComponentService);

  /** A busy overlay stops no keyboard, and each of these makes a bag. */
  private isChanging = false;

  constructor(private readonly page: CustomConfirmationPageComponent) {}

  async cancelOrder(order: Order): Promise<void> {
    this.page.triggerCtaClickEvent('Cancel Order');
    if (!(await this.orderService.cancelOrder(order))) return;
    this.page.keepTopBanner(false);
    this.endTrip(order);
    Object.assign(order, { status: STATUS_CANCELED, iseditable: false }); // also when it can't be read again
    this.page.showHeading();
    await this.page.getPriorOrderResponse(order.id!);
  }

  /** Makes the order the bag again; true when it is. */
  modifyOrder(order: Order): Promise<boolean> {
    this.page.triggerCtaClickEvent('Modify Order');
    return this.reopen(order);
  }

  /**
   * Lets the guest get the order in another way, or at another time; true when it has become the bag again. The times depend
   * on the bag, so for those the order is brought back first.
   */
  async showTimeModeSelectionModal(
    mode: OrderSetupStep = 'time',
    errMessage?: string,
    component?: Type<ModeSelectionBase>,
  ): Promise<boolean> {
    const order = this.page.orderResponse;
    if (!order) return false;
    deviceStorage.set(CONFIRMATION_HANDOFF, order.deliverymode ?? '');
    if (mode === 'time' && !(await this.reopen(order))) return false;
    const dialog =
      component ?? (await import('../../bag/order-setup/custom-mode-selection-component')).CustomModeSelectionComponent;
    const inputs = { errMessage, currentMode: mode, beginOrderFlow: false };
    const result: any = await this.sharedComponentService.showOrderSetup(inputs, dialog).catch((failure: unknown) => {
      if (failure) this.page.tell(failure); // null: the guest has closed the dialog
    });
    if (mode === 'time') return true;
    return (result === true || result?.confirmed === true) && this.reopen(order, result.mode);
  }

  /** Orders the same again; a bag with food in it is given up only when the guest agrees. */
  async checkIfBasket(order: Order): Promise<void> {
    if (await this.orderService.mayReplaceBag()) await this.createBasketFromOrder(order);
  }

  async createBasketFromOrder(order: Order): Promise<void> {
    await this.once(async () => {
      try {
        await this.reorder(order);
      } catch (failure) {
        this.orderService.tellReorderFailed(failure);
      }
    });
  }

  async setHandoffMode(order: Order): Promise<void> {
    await this.appStateActions.setDeliveryMode(order.deliverymode!);
  }

  private async reorder(order: Order): Promise<void> {
    if (this.page.authentication) await this.appStateActions.createBasketFromOrder(order);
    else {
      await this.appStateActions.createBasket(this.page.location ?? order.vendorid!);
      await this.appStateActions.addToBasket((order.products ?? []).map(copiedLine), null, true);
    }
    if (order.isDelivery()) {
      this.page.recentBusy = this.orderService.setDelivery(order);
      await this.page.recentBusy.catch(() => null); // the guest has been told, and the bag is theirs to correct
    } else {
      await this.setHandoffMode(order);
      await this.router.navigateByUrl(BAG);
    }
  }

  private async reopen(order: Order, mode?: string): Promise<boolean> {
    const isOpen = await this.once(async () => {
      try {
        if (!(await this.customUtilService.modifyOrder(order))) return false;
      } catch (failure) {
        this.page.tell(failure);
        return false;
      }
      this.endTrip(order);
      // When the store refuses the new way, the bag shows the former one.
      if (mode) await this.appStateActions.setDeliveryMode(mode).catch((failure) => this.page.tell(failure));
      return this.router.navigateByUrl(BAG);
    });
    return isOpen === true;
  }

  private endTrip(order: Order): void {
    if (order.deliverymode === MODE_DINE_IN) this.page.inBackground(this.radarTripService.cancelTrip());
  }

  private async once<T>(work: () => Promise<T>): Promise<T | undefined> {
    if (this.isChanging) return undefined;
    this.isChanging = true;
    const change = work();
    this.page.confirmBusy = change;
    try {
      return await change;
    } finally {
      this.isChanging = false;
    }
  }
}
