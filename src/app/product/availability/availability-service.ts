import { Injectable, NgZone, type OnDestroy, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Subscription, fromEvent, interval, merge } from 'rxjs';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { AlertContent } from '../../core/models/screens/alert-content';
import { Basket } from '../../core/models/basket/basket';
import { BasketProduct } from '../../core/models/basket/basket-product';
import type { Calendar } from '../../core/models/stores/calendar';
import type { Product } from '../../core/models/menu/product';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { LoggerService } from '../../core/util/logger-service';
import type { OffsetDate } from '../../core/util/time/offset-date';
import { KioskResetService } from '../../shell/services/kiosk/kiosk-reset-service';

const WATCH_INTERVAL = 3000;
const KIOSK_IDLE = 5 * 60_000;
/** After so long the menu of a kiosk that nobody touches is old. */
const KIOSK_UNTOUCHED = 30 * 60_000;

/** Whether a store is open, and a product can be had, at the time that the guest orders for. */
@Injectable({ providedIn: 'root' })
export class AvailabilityService implements OnDestroy {
  private readonly appStateSelectors = inject(AppStateSelectors);
  private readonly appStateActions = inject(AppStateActions);
  private readonly kioskResetService = inject(KioskResetService);
  private readonly quorvaLocationService = inject(QuorvaLocationService);
  private readonly translate = inject(TranslateService);
  private readonly zone = inject(NgZone);
  private readonly logger = inject(LoggerService).for('AvailabilityService');

  basket: Basket | null = null;
  selectedLocation: Restaurant | null = null;
  /** The store that the guest is about to choose is closed at the time of their order. */
  locationIsClosed = false;
  /** Name of the product that a product page has just added, for the notice on the menu. */
  lastItemAdded: string | null = null;
  /** The last touch, click or mouse move at a kiosk. */
  lastActiveMoment?: number;
  private readonly loadedAt = Date.now();

  private readonly subs = new Subscription();
  /** Lines are being removed, or the guest still reads which ones are gone. */
  private isRemoving = false;

  constructor() {
    this.subs.add(
      this.appStateSelectors.selectedLocation.subscribe((store) => (this.selectedLocation = store ?? null)),
    );
    this.subs.add(this.appStateSelectors.basket.subscribe((basket) => (this.basket = basket ?? null)));
    if (settingsStore.isKiosk) this.setActiveSubs();
    this.setCheckBasketInterval();
  }

  ngOnDestroy(): void {
    this.subs.unsubscribe();
  }

  /**
   * Whether the product can be had at the store, by default the selected one, at the time of the basket. Without a product
   * the answer is true only when the store's hours don't matter.
   */
  async itemAvailableNow(
    location?: Restaurant | null,
    product?: Product | null,
    time?: string | OffsetDate | null,
    asap = false,
    ignoreStoreHours = false,
  ): Promise<boolean> {
    const { basket } = this;
    if (!basket) return true;
    const chosen = location ?? this.selectedLocation;
    if (!chosen) throw new Error('No store is selected');
    const store = chosen.menu ? chosen : ((await this.quorvaLocationService.location(chosen.id!)) ?? chosen);
    const ordersForNow = asap || basket.inASAPMode();
    const tested = time || (ordersForNow ? basket.getCurrentTime() : basket.timewanted);
    if (!ignoreStoreHours && !this.checkStoreIsOpen(store, tested)) return false;
    return product ? product.isAvailable(basket, store) : ignoreStoreHours;
  }

  /** Whether the store serves the basket's handoff mode at that time, by default the time of the basket. */
  checkStoreIsOpen(location: Restaurant, time?: string | OffsetDate | null): boolean {
    const { basket } = this;
    if (!basket) return false;
    const tested = time || basket.getTimeWanted();
    const instant = typeof tested === 'string' ? Date.parse(tested) : tested.valueOf();
    const ranges = hoursFor(basket, location)?.ranges ?? [];
    return ranges.some(({ start, end }) => !!start && !!end && +start <= instant && instant <= +end);
  }

  /** The lines that can't be had at the time of the basket; for a store that the guest may move to, also whether it is open. */
  async checkForUnavailableProducts(location?: Restaurant | null): Promise<BasketProduct[]> {
    const lines = this.basket?.products ?? [];
    const available = await Promise.all(
      lines.map((line) => this.itemAvailableNow(location, line.categoryProduct, null, false, true)),
    );
    if (location) this.locationIsClosed = !this.checkStoreIsOpen(location);
    return lines.filter((_, index) => !available[index]);
  }

  /** Takes lines out of the basket and names those that are gone. The others stay and are marked as disabled. */
  async removeItems(lines: BasketProduct[]): Promise<string[]> {
    const removed: string[] = [];
    const kept = new Set<unknown>();
    for (const line of lines) {
      try {
        await this.appStateActions.deleteFromBasket(line); // one by one: each answer is the whole basket
        removed.push(line.name ?? '');
      } catch (failure) {
        this.logger.error('error deleting items: ', failure);
        kept.add(line.id);
      }
    }
    if (kept.size) this.markDisabled(kept);
    return removed;
  }

  /** False for a scheduled order whose time has passed. */
  validateTimeIsFuture(basket: Basket): boolean {
    return !basket.inLaterMode() || +basket.getTimeWanted() >= +basket.getCurrentTime();
  }

  notifyExclusiveIsStandAlone(product: Product): void {
    const alone = product.isExclusive
      ? `${product.name} must be ordered as a standalone item.  Please remove all other items from your cart and complete as two separate transactions.`
      : `${this.basket?.exclusiveProduct()?.name ?? 'selected item'} must be ordered as a standalone item. Please complete your order as two separate transactions.`;
    this.alert(`Unable to add ${product.name}`, `We're sorry, the ${alone}`, 'Okay');
  }

  notifyTimeReset(): void {
    const text = (key: string): string => this.translate.instant(`Error.order_time_expired.${key}`);
    this.alert(text('title'), text('description'), 'Ok');
  }

  /** Watches the basket for lines that can no longer be had, and a kiosk for guests who have left, where the settings want it. */
  setCheckBasketInterval(): void {
    if (!settingsStore.enableProductAvailibilityChecks) return;
    const watch = interval(WATCH_INTERVAL).subscribe(() => {
      if (!this.checkBasketTime()) void this.checkBasketItems();
      if (settingsStore.isKiosk) this.monitorBasketActivity();
    });
    this.subs.add(watch);
  }

  /** Removes what can no longer be had and tells the guest. */
  async checkBasketItems(): Promise<void> {
    if (!settingsStore.enableProductAvailibilityChecks || this.isRemoving || !this.basket?.products?.length) return;
    this.isRemoving = true;
    try {
      const lines = (await this.checkForUnavailableProducts()).filter((line) => !line.disabled);
      const removed = await this.removeItems(lines);
      if (!removed.length) return;
      const description = settingsStore.isMobileApp ? 'mobile_desc' : 'description';
      await this.appStateActions.ask({
        title: this.translate.instant('Error.item_unavailable.title'),
        description: this.translate.instant(`Error.item_unavailable.${description}`, { invalids: removed.join(',') }),
        button: 'Ok',
      });
    } catch (failure) {
      this.logger.error('error checking the basket: ', failure); // the store is out of reach; the next pass asks again
    } finally {
      this.isRemoving = false;
    }
  }

  /** Whether the time of a scheduled order has come: what is in the basket is then settled by choosing another time. */
  checkBasketTime(): boolean {
    const { basket } = this;
    return !!basket?.inLaterMode() && !!basket.timewanted && +basket.getCurrentTime() >= +basket.getTimeWanted();
  }

  setActiveSubs(): void {
    this.zone.runOutsideAngular(() => {
      const activity = merge(...['touchend', 'click', 'mousemove'].map((name) => fromEvent(document, name)));
      this.subs.add(activity.subscribe(() => this.setLastActiveMoment()));
    });
  }

  setLastActiveMoment(): void {
    this.lastActiveMoment = Date.now();
  }

  /** Gives a kiosk back to the next guest when the last one has walked away, and loads an untouched one anew now and then. */
  monitorBasketActivity(): void {
    const end = this.lastActiveMoment ? this.lastActiveMoment + KIOSK_IDLE : this.loadedAt + KIOSK_UNTOUCHED;
    if (Date.now() > end) void this.kioskResetService.reset();
  }

  private markDisabled(lineIds: Set<unknown>): void {
    const { basket } = this.appStateSelectors.snapshot;
    if (!basket) return;
    const products = basket.products.map((line) =>
      lineIds.has(line.id) ? new BasketProduct({ ...line, disabled: true }) : line,
    );
    this.appStateActions.setBasket(new Basket({ ...basket, products }));
  }

  private alert(title: string, description: string, button: string): void {
    this.appStateActions.openAlertModal(
      new AlertContent({ title, description: [description], button, systemAlert: true }),
    );
  }
}

/** The opening hours that count for the basket's handoff mode; stores without such hours serve it during business hours. */
function hoursFor(basket: Basket, store: Restaurant): Calendar | null {
  return store.getHours(basket.getCalendarKey()) ?? store.getHours('business');
}
