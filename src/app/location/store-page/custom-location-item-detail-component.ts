/*
 * Loads the store that the route's slug names and runs its page: heart, metadata and the start of
 * an order. Three subscriptions feed setFavourite, which is worked out anew once the store
 * arrives, since their values may come before it. showStore waits for loadLocation and turns the
 * outcome into a store or a problem. Metadata is written only while the page is in view, by
 * whichever comes later, the store or the entering of the page.
 */
import { Component, type OnDestroy, type OnInit, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { DashboardService } from '../../core/flows/dashboard/dashboard-service';
import { GenericTrackingEvent } from '../../core/models/events/generic-tracking-event';
import type { PunchhUser } from '../../core/models/providers/punchh-user';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { BrowserLauncherService } from '../../core/services/page/browser-launcher-service';
import { SeoService } from '../../core/services/page/seo-service';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { showsCatering } from '../../core/util/addresses/catering-site';
import { LoggerService } from '../../core/util/logger-service';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { CustomUnavailableItemsComponent } from '../begin-order/custom-unavailable-items-component';
import { FinderService } from '../begin-order/finder-service';
import { LocationCardBase } from '../cards/location-card-base';
import { CustomBasicLocationHoursAccordionComponent } from '../hours/custom-basic-location-hours-accordion-component';
import { offeredHours } from '../hours/offered-hours';
import { cateringEntry, cateringMenuAddress } from './catering-order';
import { DetailMapComponent } from './detail-map-component';
import { isCurrentLocationInProfileFavouriteExtrefs, isFavoriteInOloList } from './favorite-store';
import { StoreContactComponent, type StoreMode } from './store-contact-component';

/** The page of one store, at "/location/" and its slug. */
@Component({
  selector: 'app-custom-location-item-detail',
  imports: [
    BusyDirective,
    CustomBasicLocationHoursAccordionComponent,
    CustomFooterComponent,
    DetailMapComponent,
    IonContent,
    ShowFooterDirective,
    StoreContactComponent,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-location-item-detail-component.html',
  styleUrl: './custom-location-item-detail-component.scss',
})
export class CustomLocationItemDetailComponent extends LocationCardBase implements OnInit, OnDestroy {
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly seoService = inject(SeoService);
  private readonly quorvaLocationService = inject(QuorvaLocationService);
  private readonly dashboardService = inject(DashboardService);
  private readonly finderService = inject(FinderService);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly browserLauncherService = inject(BrowserLauncherService);
  private readonly loggerService = inject(LoggerService).for('CustomLocationItemDetailComponent');
  protected readonly environment = settingsStore;
  protected readonly modes: StoreMode[] = ['delivery', 'dinein', 'pickup', 'drive_thru', 'catering'];

  /**
   * The latest work, either the loading of the store or the start of an order. A settled promise
   * stays until the next one replaces it.
   */
  loadBusy: Promise<unknown> | null = null;
  /** Nothing to show: the address names no store, or the server didn't answer. */
  protected problem: 'unknown' | 'failed' | null = null;
  favLocations: Restaurant[] = [];
  punchhUser: PunchhUser | null = null;
  isCateringMenu = false;
  protected hasHours = false;
  /**
   * Ionic can keep a page alive beneath the one that covers it, so an answer that comes late must
   * not change the title of the page now showing.
   */
  private isInView = false;
  /**
   * Holds off a second order while the first is still being begun.
   */
  private beginsOrder = false;

  /** In place of the cards' own start: this page follows more of the guest, and no drawer. */
  override ngOnInit(): void {
    this.subscriptions.add(
      this.appStateSelectors.favoriteLocations.subscribe((stores) => {
        this.favLocations = stores ?? [];
        this.setFavourite();
      }),
    );
    this.subscriptions.add(
      this.appStateSelectors.authentication.subscribe((user) => {
        this.authentication = user;
        // Comes before the request, so that signing out empties the heart at once. After signing
        // in, the stores that are fetched arrive through the subscription to favoriteLocations.
        this.setFavourite();
        if (user) this.getFavouriteLocation();
      }),
    );
    this.subscriptions.add(
      this.appStateSelectors.punchhUser.subscribe((user) => {
        this.punchhUser = user ?? null;
        this.setFavourite();
      }),
    );
    void this.showStore();
  }

  ionViewWillEnter(): void {
    this.isInView = true;
    // Without a store there is nothing to write yet; loadLocation does it when the answer comes.
    if (this.location) this.setMetaData(); // a guest who comes back would find the title of the page they left
  }

  ionViewWillLeave(): void {
    this.isInView = false;
  }

  /**
   * Can be called again after a failure, as it clears the old problem first. It handles a failed
   * request itself, so callers needn't catch one.
   */
  async showStore(): Promise<void> {
    this.problem = null;
    this.loadBusy = this.loadLocation();
    try {
      await this.loadBusy;
      // An answer without a store isn't an error: loadLocation just returns and leaves location
      // unset, which is told apart here from a request that failed.
      if (!this.location) this.tellUnknown();
    } catch {
      this.problem = 'failed'; // the request core has logged why
    }
    this.isCateringMenu = showsCatering();
  }

  async loadLocation(): Promise<void> {
    // The slug is read once per call; a later change of the route's parameters doesn't load
    // another store by itself.
    const slug = this.route.snapshot.params['slug'];
    const store = await this.quorvaLocationService.location(slug, true);
    if (!store) return;
    this.location = store;
    this.hasHours = offeredHours(store).length > 0;
    if (this.isInView) this.setMetaData();
    // The subscriptions may have delivered already, and without a store each of them could only
    // leave the heart empty.
    this.setFavourite();
  }

  /**
   * Needs a loaded store; both callers see to that.
   */
  setMetaData(): void {
    const { name, city, state, zip, id } = this.location!;
    // Missing parts are dropped before joining, so they leave no double spaces: "Alder Street" in
    // "Dayton" without state and zip ends in "Alder Street Dayton".
    const place = ["Tarvo's", name, city, state, zip].filter(Boolean).join(' ');
    this.seoService.setCustomMetaData({
      title: `${place} | #${id} | Burgers Pressed on a Hot Griddle`,
      description: `${place} | View address, store hours, delivery options, and order your favorite meals online`,
    });
  }

  /**
   * The heart needs a store, a signed-in guest and a yes from one of three sources, asked in turn
   * until one agrees. Favourites left over from a guest who has signed out therefore don't fill
   * it. It may be called at any time, also before the store is there.
   */
  setFavourite(): void {
    const { location: store, favLocations } = this;
    this.saved =
      !!store &&
      !!this.authentication &&
      (!!this.dashboardService.setHeartForFavoriteLocation(store, favLocations) ||
        isFavoriteInOloList(store, favLocations) ||
        isCurrentLocationInProfileFavouriteExtrefs(store, this.punchhUser));
  }

  /**
   * Hands nothing back: callers get the stores through the state. The empty catch keeps a failure
   * from surfacing as an unhandled rejection.
   */
  getFavouriteLocation(): void {
    this.appStateActions.getUserFavoriteLocations().catch(() => {
      // reported already; the heart stays empty
    });
  }

  /**
   * On the catering menu the guest goes straight to the store's menu page and no basket is
   * attempted; otherwise the finder service begins the order with this one store.
   */
  async basketAttempt(): Promise<void> {
    const store = this.location;
    if (!store || this.beginsOrder) return;
    if (this.isCateringMenu) {
      this.fireGtmCatering();
      await this.router.navigate(['/location', store.slug, 'menu']);
      return;
    }
    // Set before the first wait, so a second tap returns at the top of the method.
    this.beginsOrder = true;
    try {
      const work = this.finderService.basketAttempt([store], null, null, null, null, CustomUnavailableItemsComponent);
      // Stored before it is awaited, so that the page can show the work while it runs.
      this.loadBusy = work;
      await work;
    } catch (failure) {
      this.loggerService.log('no order begun', failure); // the attempt has told the guest
    }
    // Reached after a failure too, since the catch throws nothing on; otherwise the guest couldn't
    // try again.
    this.beginsOrder = false;
  }

  launchBrowser(address: string): void {
    void this.browserLauncherService.launchBrowser(address);
  }

  navigateToCatering(): void {
    this.launchBrowser(cateringMenuAddress(this.location!));
  }

  /**
   * Only reports the event. Leaving for the catering site is the work of navigateToCatering.
   */
  fireGtm(): void {
    this.eventStateActions.genericEvent(cateringEntry('Location directory - Start Catering Order', this.location!));
  }

  /**
   * Unlike fireGtm, this marks a catering order that goes on within this app, and it carries no
   * store.
   */
  fireGtmCatering(): void {
    this.eventStateActions.genericEvent(new GenericTrackingEvent({ event_name: 'start_catering_order' }));
  }

  async backToLocations(): Promise<void> {
    await this.router.navigateByUrl('/locations');
  }

  private tellUnknown(): void {
    this.problem = 'unknown';
    // The problem is set even out of view, but the title then belongs to another page.
    if (!this.isInView) return;
    const title = `Location Not Found | ${settingsStore.vendorName}`;
    // Asks search engines not to list an address that names no store.
    this.seoService.setCustomMetaData({ title, robots: 'noindex' }, false);
  }
}
