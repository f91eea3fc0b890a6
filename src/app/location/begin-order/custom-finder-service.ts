/*
 * Takes over once an order has begun and leads the guest to the menu, the bag or a dialog in
 * between. handleBeginOrderSuccess picks the way from the settings and the basket; showMode runs
 * the order-setup dialog, and showMinimumConfirmation asks the question that may come before it.
 * The ways to the menu end in openWanted, which uses up the redirects held in the app state. A
 * dialog left without an answer rejects with false, and handleBeginOrderSuccess relies on that
 * being falsy to tell it from a failed navigation.
 */
import { Injectable, type Type, inject } from '@angular/core';
import type { ModeSelectionBase } from '../../bag/order-setup/mode-selection-base';
import { SharedComponentService } from '../../bag/order-setup/shared-component-service';
import type { Basket } from '../../core/models/basket/basket';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { Menu } from '../../core/models/menu/menu';
import type { ModalOptions } from '../../core/models/screens/modal-options';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { isCateringStore } from '../../core/util/addresses/catering-site';
import { fetched } from '../../core/util/fetched';
import { dialogScript } from '../../ui/dialog/dialog-script';
import { FinderServiceBase } from './finder-service-base';
import type { OrderSetupDialog } from './order-attempt';

const BAG = '/order/my-bag';

/** What this brand does once an order has begun: the order-setup dialog, then the menu. */
@Injectable({ providedIn: 'root' })
export class CustomFinderService extends FinderServiceBase {
  private readonly sharedComponentService = inject(SharedComponentService);
  private readonly eventStateActions = inject(EventStateActions);

  /** The order that has begun last is for catering. */
  isCateringOrder = false;

  override async handleBeginOrderSuccess(
    store: Restaurant,
    productSlug?: string | null,
    modeSelectionComponent?: OrderSetupDialog,
    modalOptions?: ModalOptions | null,
  ): Promise<void> {
    // Read once before the first await, so the branches below judge one and the same basket.
    const { basket } = this;
    await this.closeTopModal();
    // The order of the branches matters: a store without hours today is dealt with before anything
    // is opened, unless the time is chosen at checkout.
    if (!settingsStore.timeSelectionAtCheckout && !opensToday(store, basket)) {
      // Not awaited, so the loading state below ends while the dialog is still open.
      void this.openStoreClosedModal(store, productSlug, modeSelectionComponent, modalOptions);
    } else if (!settingsStore.alwaysRequireTimeSelection) {
      // A basket that already holds something goes to the bag and leaves the redirects untouched;
      // an empty or absent one goes to the wanted page.
      await (basket && !basket.isEmpty() ? this.router.navigateByUrl(BAG) : this.openWanted(store, store.menu));
    } else if (
      settingsStore.displayMinimumOrderConfirmation &&
      basket?.isInHouseDelivery() &&
      store.minimumdeliveryorder
    ) {
      // The question isn't awaited, so its rejection has to be caught here or it would surface as
      // an unhandled one.
      const isUnanswered = () => undefined;
      this.showMinimumConfirmation(store, modalOptions, modeSelectionComponent).catch(isUnanswered);
    } else if (settingsStore.bypassHandoffModeSelection && basket?.isDelivery()) {
      await this.openWanted(store, this.menuOf(store));
      await this.closeTopModal();
    } else {
      await this.showMode(store, modeSelectionComponent, modalOptions).catch((failure: unknown) => {
        if (failure) throw failure; // else the guest has closed the dialog, and the order has begun all the same
      });
    }
    this.setLoading(false);
  }

  override async showMode(
    store: Restaurant,
    modeSelectionComponent?: OrderSetupDialog,
    modalOptions?: ModalOptions | null,
  ): Promise<boolean> {
    // Set before the dialog opens, so it already holds while the dialog is shown, and it stays set
    // if the guest closes it.
    this.isCateringOrder = isCateringStore(store);
    // Only a pickup basket at a store that isn't for catering starts with the handoff step.
    // Without a basket this is undefined, and the dialog starts with the time.
    const beginsWithHandoff = !this.isCateringOrder && this.basket?.isPickup();
    try {
      await this.sharedComponentService.showTimeModeSelection(
        beginsWithHandoff ? 'handoff' : 'time',
        true,
        undefined,
        (modeSelectionComponent as Type<ModeSelectionBase>) ?? (await orderSetupDialog()),
        modalOptions ?? undefined,
      );
    } catch {
      // Whatever fails in the try block, a dialog that couldn't be loaded included, reaches the
      // caller as false, the same as a closed dialog.
      return Promise.reject(false);
    }
    // Comes after the dialog, so an order setup that was broken off isn't counted.
    if (this.isCateringOrder) this.fireGtmCatering();
    await this.openWanted(store, store.menu);
    await this.closeTopModal();
    return true;
  }

  /** Asks about the minimum of a delivery order: true when the guest goes on, false for pickup; rejects without an answer. */
  async showMinimumConfirmation(
    store: Restaurant,
    modalOptions?: ModalOptions | null,
    modeSelectionComponent?: OrderSetupDialog,
  ): Promise<boolean> {
    // Without an answer this rejects, and the rejection passes straight to the caller, so showMode
    // doesn't run.
    const goesOn = await this.confirmDelivery({ selectedLocation: store }, 'delivery-modal');
    if (goesOn) await this.showMode(store, modeSelectionComponent, modalOptions);
    return goesOn;
  }

  override alertDeliveryUnavailable(): Promise<boolean> {
    return this.confirmDelivery({ isDeliveryError: true });
  }

  fireGtmCatering(): void {
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name: 'start_catering_order' }));
  }

  /**
   * Turns the dialog's data into three outcomes: true resolves to true, any other defined value to
   * false, and undefined rejects. A failure while loading or opening is logged and leaves the
   * answer undefined, so it rejects too.
   */
  private async confirmDelivery(componentProps: object, ...cssClasses: string[]): Promise<boolean> {
    let answer: unknown;
    try {
      const file = await dialogScript(fetched(() => import('../delivery/custom-confirm-delivery-component')));
      // Returned without await, so the catch below doesn't see it and nothing more is logged here.
      if (!file) return Promise.reject(false);
      const { data } = await this.dialogOpener.open({
        component: file.CustomConfirmDeliveryComponent,
        componentProps: { ...componentProps, pickupChosen: () => this.pickupChosen.next() },
        cssClass: ['auto-height', ...cssClasses],
        htmlAttributes: { 'aria-labelledby': 'confirm-delivery-title' },
      });
      answer = data;
    } catch (failure) {
      this.loggerService.error('delivery dialog not shown', failure);
    }
    return answer === undefined ? Promise.reject(false) : answer === true;
  }

  /** What the guest wanted before they chose the store, else the menu. */
  private openWanted(store: Restaurant, menu?: Menu | null): Promise<boolean> {
    // Has to be read before the two clearing calls, which would otherwise take the targets away.
    const { productRedirect, categoryRedirect } = this.appStateSelectors.snapshot;
    this.appStateActions.clearProductRedirect(); // or the way to the menu would lead back there
    this.appStateActions.clearCategoryRedirect();
    const address = ['/location', store.slug, 'menu'];
    // A product wins over a category and needs both slugs: the path becomes
    // /location/store/menu/category/product.
    if (productRedirect) {
      return this.router.navigate([...address, productRedirect.category_slug, productRedirect.product_slug]);
    }
    if (categoryRedirect) return this.router.navigate([...address, categoryRedirect.category_slug]);
    if (settingsStore.redirectToFirstCategory && menu?.categories.length) {
      return this.redirectToFirstCategory(store, menu);
    }
    return this.redirectToMenu(store);
  }

  /**
   * Prefers the menu that is already selected, but only if it belongs to this store; one left from
   * another store would lead to the wrong categories.
   */
  private menuOf(store: Restaurant): Menu | null | undefined {
    const { selectedMenu } = this.appStateSelectors.snapshot;
    return selectedMenu?.restaurant?.id === store.id ? selectedMenu : store.menu;
  }
}

/** Whether the store has hours today for the way in which the basket is handed over. */
function opensToday(store: Restaurant, basket?: Basket | null): boolean {
  const deliveries = store.candeliver ? 'delivery' : 'dispatch';
  const hours = store.getHoursForToday(basket?.isDelivery() ? deliveries : 'business');
  // Compares the label's text, so the word here has to stay the one that getLabel gives for a
  // closed day.
  return store.getLabel(hours) !== 'Closed';
}

async function orderSetupDialog() {
  const file = await dialogScript(fetched(() => import('../../bag/order-setup/custom-mode-selection-component')));
  return file?.CustomModeSelectionComponent ?? Promise.reject(null); // as if the guest had closed it
}
