import { Directive, Input, inject } from '@angular/core';
import { Router } from '@angular/router';
import { leaveToOrderAt } from '../../core/flows/leave-for-store';
import type { Address } from '../../core/models/places/address';
import type { GeocodeResult } from '../../core/models/places/geocode-result';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import type { OrderAttempt, OrderSetupDialog } from '../begin-order/order-attempt';
import { StoreSearchBase } from './store-search-base';

/** "waitlist" shows stores as carry-out does. */
export type OrderType = 'carryout' | 'delivery' | 'waitlist';
export type ItemsDialog = OrderAttempt['unavailableItemsComponent'];

/** Begins an order at a store that was found, or for an address. */
@Directive()
export abstract class OrderBeginBase extends StoreSearchBase {
  protected readonly router = inject(Router);

  /** Slug of a product or category to open once the order has begun. */
  @Input() product?: string | null;

  addressToDeliverTo?: Address | null;
  lastUserDeliveryAddress?: Address | null;
  errorIncompleteDeliveryAddress = false;
  errorCannotDeliverToThatAddress = false;
  selectedLocation?: Restaurant | null;
  /** What belongs to the signed-in guest has been asked for. */
  loggedIn = false;
  /** Dialogs for the steps after a store was chosen; `FinderService` has its own for those that are null. */
  modeSelectionComponentOverride: OrderSetupDialog = null;
  confirmationModalOverride: ItemsDialog = null;

  private isBeginningOrder = false;

  abstract onHandoffChange(tab: OrderType): void;

  async makeBasketAt(
    store: Restaurant,
    address?: Address | null,
    modeOverride?: OrderSetupDialog,
    confirmOverride?: ItemsDialog,
    routeCommands?: unknown[],
  ): Promise<void> {
    if (leaveToOrderAt(store, this.nativeShellService)) return;
    await this.basketAttempt([store], address, null, modeOverride, confirmOverride, routeCommands);
  }

  async makeCurbsideAt(
    store: Restaurant,
    modeOverride?: OrderSetupDialog,
    confirmOverride?: ItemsDialog,
  ): Promise<void> {
    if (leaveToOrderAt(store, this.nativeShellService)) return;
    await this.basketAttempt([store], null, 'curbside', modeOverride, confirmOverride);
  }

  /** Tries the stores one after the other. Where the guest lands is up to `FinderService`, which also tells of failures. */
  async basketAttempt(
    stores: Restaurant[],
    address?: Address | null,
    handoffMode?: string | null,
    modeOverride?: OrderSetupDialog,
    confirmOverride?: ItemsDialog,
    routeCommands?: unknown[],
  ): Promise<void> {
    if (address) this.addressToDeliverTo = address;
    await this.beginOrder(stores, address, handoffMode, modeOverride, confirmOverride, routeCommands);
  }

  /** Begins a delivery to a place that the guest picked. Geocoders know no suites: that of a saved address is put back. */
  async setupBasket(
    result: GeocodeResult,
    modeOverride?: OrderSetupDialog,
    confirmOverride?: ItemsDialog,
  ): Promise<void> {
    if (this.awaitsOrder) return;
    const saved = this.addressToDeliverTo;
    const building = saved && this.searchBox?.wasFoundFor(saved.toGeocodeQuery(), result) ? saved.building : null;
    this.awaitOrder();
    try {
      const { locations, address } = await this.finderService.setupBasket(result, this.loggedIn);
      if (building) address.building = building;
      this.lastUserDeliveryAddress = address;
      await this.basketAttempt(locations, address, null, modeOverride, confirmOverride);
    } catch (failure) {
      this.loggerService.error('no stores for the delivery', failure);
      this.tellFailure(failure);
    } finally {
      this.awaitOrder(false);
    }
  }

  /** A kiosk orders from the store it stands in. */
  async startOrderKiosk(modeOverride?: OrderSetupDialog, confirmOverride?: ItemsDialog): Promise<void> {
    if (this.selectedLocation) {
      await this.basketAttempt([this.selectedLocation], null, null, modeOverride, confirmOverride);
      return;
    }
    try {
      await this.appStateActions.getLocation(settingsStore.kioskLocationId!);
      await this.router.navigate(['/location', this.appStateSelectors.snapshot.selectedLocation!.slug, 'menu']);
    } catch (failure) {
      this.loggerService.error('no order begun', failure);
    }
  }

  async showMode(store: Restaurant): Promise<void> {
    try {
      await this.finderService.showMode(store);
    } catch {
      this.setLoading(false); // closed without a choice, like the next two
    }
  }

  async showMinimumConfirmation(store: Restaurant): Promise<void> {
    try {
      if (!(await this.finderService.showMinimumConfirmation(store))) this.switchToPickup();
    } catch {
      this.setLoading(false);
    }
  }

  async alertDeliveryUnavailable(): Promise<void> {
    try {
      if (await this.finderService.alertDeliveryUnavailable()) this.clearSearchBox();
      else this.switchToPickup();
    } catch {
      this.setLoading(false);
    }
  }

  /** With all that belongs to the change, so that the guest finds the stores that were there before. */
  switchToPickup(): void {
    this.setLoading(false);
    this.onHandoffChange('carryout');
    this.onSubTabChange('nearby');
  }

  /** One attempt at a time: a second tap would begin a second basket. */
  protected async beginOrder(
    stores: Restaurant[],
    address?: Address | null,
    handoffMode?: string | null,
    modeOverride?: OrderSetupDialog,
    confirmOverride?: ItemsDialog,
    routeCommands?: unknown[],
  ): Promise<void> {
    if (this.isBeginningOrder) return;
    this.isBeginningOrder = true;
    this.awaitOrder();
    try {
      const candidates = address ? await this.finderService.getGeoCode(address, stores) : stores;
      const dialogs = [modeOverride, confirmOverride, null] as const;
      await this.finderService.basketAttempt(candidates, address, handoffMode, this.product, ...dialogs, routeCommands);
    } catch (failure) {
      if (Array.isArray(failure) && failure.includes('errorCannotDeliverToThatAddress')) {
        this.errorCannotDeliverToThatAddress = true;
      } else {
        this.tellFailure(failure);
      }
    } finally {
      this.isBeginningOrder = false;
      this.awaitOrder(false);
    }
  }

  private awaitOrder(on = true): void {
    this.awaitsOrder = on;
    this.setLoading(on);
  }
}
