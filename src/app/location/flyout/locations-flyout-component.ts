import { NgTemplateOutlet } from '@angular/common';
import { Component, ElementRef, Input, type OnDestroy, type OnInit, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { NavigationStart, RouterLink } from '@angular/router';
import type { Address } from '../../core/models/places/address';
import type { Category } from '../../core/models/menu/category';
import type { GeocodeResult } from '../../core/models/places/geocode-result';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { Product } from '../../core/models/menu/product';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { CarouselComponent } from '../../ui/carousel/carousel-component';
import { ModalPanelDirective } from '../../ui/dialog/modal-panel-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import type { OrderSetupDialog } from '../begin-order/order-attempt';
import { CustomUnavailableItemsComponent } from '../begin-order/custom-unavailable-items-component';
import { AddressCardsComponent } from '../finder/address-cards-component';
import { CustomFinderPageBase } from '../finder/custom-finder-page-base';
import { EnableLocationComponent } from '../finder/enable-location-component';
import { FinderMessageComponent } from '../finder/finder-message-component';
import { OrderTypeChoiceComponent } from '../finder/order-type-choice-component';
import { ResultTabsComponent } from '../finder/result-tabs-component';
import { StoreCardsComponent } from '../finder/store-cards-component';
import { CustomLocationSearchComponent } from '../search/custom-location-search-component';

/** Buttons of the page that take the focus when the one that opened the flyout is gone. */
const FOCUS_RETURN = '[data-focus-return-on-flyout-close="true"]';

/** The dialog in which guests who look at the chain-wide menu choose how and where to order. */
@Component({
  selector: 'app-locations-flyout',
  imports: [
    AddressCardsComponent,
    BusyDirective,
    CarouselComponent,
    CustomLocationSearchComponent,
    EnableLocationComponent,
    FinderMessageComponent,
    ModalPanelDirective,
    NgTemplateOutlet,
    OrderTypeChoiceComponent,
    ReactiveFormsModule,
    ResultTabsComponent,
    RouterLink,
    StoreCardsComponent,
    SvgIconComponent,
  ],
  templateUrl: './locations-flyout-component.html',
  styleUrls: ['../side-panel.scss', './locations-flyout-component.scss'],
})
export class LocationsFlyoutComponent extends CustomFinderPageBase implements OnInit, OnDestroy {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly tabClass = 'flyout__tab';

  /** What the page under the flyout shows; for analytics. */
  @Input() selectedCategory?: Category | null;
  @Input() categoryProduct?: Product | null;

  override readonly isGlobalMenu = true;
  /** It has no place for a map. */
  override mapEnabled = false;
  protected isOpen = false;
  /** Had the focus when the flyout opened. */
  flyoutTriggerElement: HTMLElement | null = null;

  override ngOnInit(): void {
    super.ngOnInit();
    this.customConstructorMethods();
    this.follow(this.localAppStateSelectors.showLocationsFlyout, (open) => this.showFlyout(!!open));
    // Header and tab bar stay in reach; the flyout would open again on the next product page.
    this.follow(this.router.events, (event) => {
      if (event instanceof NavigationStart && this.isOpen) this.closeFlyout();
    });
    this.followMarkers();
  }

  override ngOnDestroy(): void {
    super.ngOnDestroy();
    if (this.isOpen) this.closeFlyout();
  }

  /** Title and description stay those of the product page around the flyout. */
  customConstructorMethods(): void {
    this.follow(this.route.params, ({ product }) => (this.product = product));
    this.customRouteQueryParameter = this.route.snapshot.params['query'];
    this.readRoute(this.customRouteQueryParameter);
  }

  closeFlyout(): void {
    this.localAppStateActions.setShowLocationsFlyout(false);
  }

  get flyoutActiveSubTabHeadingId(): string {
    const tab = this.subTabs.find(({ id }) => id === this.currentSubTab);
    return tab ? `${tab.label}-tab` : 'flyout-title';
  }

  /** False for a store that the restaurant's staff hides. */
  hideLocationFromSearch(store: Restaurant): boolean {
    return !this.isHidden(store);
  }

  protected listed(stores: Restaurant[] | null | undefined): Restaurant[] | undefined {
    return stores?.filter((store) => this.hideLocationFromSearch(store));
  }

  /** A delivery goes on behind the closed flyout. Picks made while it is closed belong to another page. */
  override async selectedLocationResult(result: GeocodeResult | null | undefined): Promise<void> {
    if (!this.isOpen) return;
    const handled = super.selectedLocationResult(result);
    if (result && this.currentTab === 'delivery' && !this.errorIncompleteDeliveryAddress) {
      this.closeFlyout();
    }
    await handled;
  }

  /** The card has asked for the store's details, which only the finder page can show; it would open with them. */
  override selectLocation(store: Restaurant | null | undefined): void {
    super.selectLocation(store);
    this.closeDrawer();
  }

  override async CustomBasketAttempt(
    stores: Restaurant[],
    address?: Address | null,
    handoffMode?: string | null,
    modeOverride?: OrderSetupDialog,
  ): Promise<void> {
    const candidates = stores.map(({ id }) => String(id));
    await super.CustomBasketAttempt(stores, address, handoffMode, modeOverride, CustomUnavailableItemsComponent);
    const { basket } = this.appStateSelectors.snapshot;
    if (this.isCateringMenu && basket && candidates.includes(String(basket.vendorid))) this.fireGtmCatering();
  }

  fireGtm(): void {
    this.eventStateActions.genericEvent(
      new GenericTrackingEvent({
        event_name: 'flyout_order_start',
        params: {
          item_name: this.categoryProduct?.name,
          category_name: this.selectedCategory?.name,
          menu_location: 'Global Menu',
        },
      }),
    );
  }

  fireGtmCatering(): void {
    const product = this.categoryProduct;
    const category = product?.category?.name;
    const items = {
      item_id: product?.chainproductid,
      item_name: product?.name,
      item_brand: this.environment.vendorName,
      item_category: category,
      price: product?.cost,
      quantity: '1',
      affiliation: this.appStateSelectors.snapshot.basket?.vendorid,
      item_list_name: `Menu - ${category}`,
    };
    this.eventStateActions.genericEvent(
      new GenericTrackingEvent({ event_name: 'start_catering_order', params: { items } }),
    );
  }

  captureFlyoutTrigger(): void {
    const element = document.activeElement;
    this.flyoutTriggerElement = element instanceof HTMLElement && !this.isInsideFlyout(element) ? element : null;
  }

  restoreFocusAfterFlyoutClose(): void {
    const trigger = this.flyoutTriggerElement;
    this.flyoutTriggerElement = null;
    this.later(0, () => {
      const elements = [trigger, ...document.querySelectorAll<HTMLElement>(FOCUS_RETURN)];
      elements.find((element) => this.isFocusableElement(element))?.focus();
    });
  }

  isInsideFlyout(element: Element): boolean {
    return element.closest('#flyout') !== null;
  }

  isFocusableElement(element: HTMLElement | null): boolean {
    return (
      !!element?.isConnected &&
      !element.matches(':disabled, [aria-hidden="true"]') &&
      element.getClientRects().length > 0
    );
  }

  /** The carousel is drawn anew with each opening, and starts at its first slide. */
  syncFlyoutCarouselSlideToSubTab(id: string): void {
    const index = this.subTabs.findIndex((tab) => tab.id === id);
    if (index >= 0) this.later(0, () => void this.carousel?.slideTo(index, 0));
  }

  /** Guests are asked for their position once they look for a store, not when they look at a product. */
  protected override async firstSearch(): Promise<void> {
    if (!this.isOpen || this.locations || this.currentTab === 'delivery') return;
    this.locationAccessEnabled = await this.checkLocationAccessEnabled();
    this.cd.markForCheck();
    const searches = this.locations || this.searchBox?.searchStringValue; // while the browser asked
    if (this.locationAccessEnabled && this.isOpen && !searches) await super.firstSearch();
  }

  /** Pages left behind have a flyout of their own, which stays closed. */
  private showFlyout(open: boolean): void {
    const opens = open && !this.host.closest('.ion-page-hidden');
    if (opens === this.isOpen) return;
    this.isOpen = opens;
    this.cd.markForCheck();
    if (!opens) {
      this.searchTerm = ''; // a press ends with the flyout: the next search box would look the address up again, and order there
      this.restoreFocusAfterFlyoutClose();
      return;
    }
    this.captureFlyoutTrigger();
    this.later(0, () => this.host.querySelector<HTMLElement>('#flyout-title')?.focus());
    this.syncFlyoutCarouselSlideToSubTab(this.currentSubTab);
    void this.firstSearch();
  }
}
