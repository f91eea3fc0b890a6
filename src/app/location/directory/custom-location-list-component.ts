/*
 * Loads the chain's stores, keeps those that may be listed, and derives from them first the
 * section codes and then the groups under each code. Every search groups the full list in
 * `locations` anew, and the stores hidden by reference are taken out last, for display. Grouping
 * and filtering both walk `locationSection`, so it has to be set before either runs. When the page
 * has been entered and no stores are there yet, the copy in device storage stands in until the
 * request answers.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, type OnDestroy, type OnInit, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { Subscription, firstValueFrom } from 'rxjs';
import { ApiHelper } from '../../api/request/api-helper';
import { StoreViewedEvent } from '../../core/models/events/store-viewed-event';
import { SeoService } from '../../core/services/page/seo-service';
import { settingsStore } from '../../core/settings/settings-store';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { deviceStorage } from '../../core/util/browser-storage';
import { CustomFooterComponent } from '../../ui/footer/custom-footer-component';
import { ShowFooterDirective } from '../../ui/footer/show-footer-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { isHidden } from '../finder/store-lists';
import { STATE_NAMES } from './state-names';
import {
  type ListedStore,
  type StoresBySection,
  groupStores,
  isListed,
  listedStore,
  matchesSearch,
  sectionsOf,
} from './store-sections';

/** Every restaurant of the chain, by state. A copy in the browser shows the list at once on the next visit. */
@Component({
  selector: 'app-custom-location-list',
  imports: [
    CustomFooterComponent,
    IonContent,
    NgTemplateOutlet,
    RouterLink,
    ShowFooterDirective,
    SvgIconComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-location-list-component.html',
  styleUrl: './custom-location-list-component.scss',
})
export class CustomLocationListComponent implements OnInit, OnDestroy {
  private readonly apiHelper = inject(ApiHelper);
  private readonly eventStateActions = inject(EventStateActions);
  private readonly localAppStateSelectors = inject(LocalAppStateSelectors);
  private readonly seoService = inject(SeoService);
  private readonly subscriptions = new Subscription();
  protected readonly environment = settingsStore;
  protected readonly inColumns = matchMedia('(min-width: 1024px)');

  locations: ListedStore[] = [];
  /** The codes of the sections, in order. */
  locationSection: string[] = [];
  locationsByState: StoresBySection = {};
  /** What shows: the same without the stores that the chain hides. */
  filteredLocationsByState: StoresBySection = {};
  hiddenLocationIds: string | string[] = [];
  searchLocationString = '';
  /** The open one, where the screen is narrow. */
  currentSection = '';
  locationsLoading = true;
  protected loadFailed = false;
  readonly allStates = STATE_NAMES;
  readonly searchDebounceMs = 250;
  private searchDebounceTimer?: ReturnType<typeof setTimeout>;

  ngOnInit(): void {
    this.subscriptions.add(
      this.localAppStateSelectors.hiddenFavLocationExrefList.subscribe((references) => {
        // No list counts as an empty one. The filter then runs over the groups already built, so a
        // change needs no new request; before the stores are there it yields no sections.
        this.hiddenLocationIds = references ?? [];
        this.applyHiddenFilter();
      }),
    );
    void this.loadLocations();
  }

  ionViewWillEnter(): void {
    // Ionic may keep a page alive while the guest is elsewhere, and `ngOnInit` doesn't run again
    // on return, so the metadata is set on each entry.
    this.addSeoData();
  }

  ionViewDidEnter(): void {
    // The copy is read only while no stores are there, so it can't replace a fresh answer.
    // `clearSearch` then builds the groups from whichever list is present.
    if (!this.locations.length) this.readCopy();
    this.clearSearch();
  }

  ngOnDestroy(): void {
    clearTimeout(this.searchDebounceTimer);
    this.subscriptions.unsubscribe();
  }

  async getAllLocations(): Promise<ListedStore[]> {
    const { apiBaseUrl, supportsAPIv5 } = settingsStore;
    const url = `${apiBaseUrl}/${supportsAPIv5 ? 'stores' : 'restaurants'}`;
    const { restaurants } = await firstValueFrom(
      this.apiHelper.quorvaRequest<{ restaurants?: ListedStore[] }>({ method: 'get', url }),
    );
    return restaurants ?? [];
  }

  async loadLocations(): Promise<void> {
    this.loadFailed = false;
    // With a list already on screen, a new request runs without the loading state.
    this.locationsLoading = !this.locations.length;
    try {
      const stores = await this.getAllLocations();
      const { production, hiddenLocationExtRefs } = settingsStore;
      const shown = stores.filter((store) => isListed(store, !!production, hiddenLocationExtRefs));
      const listed = shown.map(listedStore);
      // An answer without listable stores changes neither the list on screen nor the stored copy.
      if (listed.length) {
        this.locations = listed;
        // Taken from all listed stores rather than from a search result, so the order of sections
        // stays the same whatever the guest types. It must precede `locationSearch`, which groups
        // by these codes.
        this.locationSection = sectionsOf(listed, settingsStore.canadianCode);
        deviceStorage.setJson('locations', listed);
        deviceStorage.setJson('locationSection', this.locationSection);
        this.locationSearch(); // the guest may be searching the copy already
      }
    } catch {
      // Counts as failed only when there is nothing to show; with stores from the copy, the list
      // simply stays.
      this.loadFailed = !this.locations.length; // the request core has logged why
    }
    this.locationsLoading = false;
  }

  reloadLocationState(stores: ListedStore[]): void {
    this.locationsByState = groupStores(stores, this.locationSection, settingsStore.canadianCode);
    this.applyHiddenFilter();
    // A search without matches ends here: the screen shows no stores, but the groups stored
    // earlier stay.
    if (!Object.keys(this.locationsByState).length) return;
    deviceStorage.setJson('locationsByState', this.locationsByState);
    this.locationsLoading = false;
  }

  applyHiddenFilter(): void {
    // Each section gets an entry, with an empty list where no store is left, so `shownSections`
    // has to test the length and not just the key.
    const shown = this.locationSection.map((section): [string, ListedStore[]] => [
      section,
      (this.locationsByState[section] ?? []).filter((store) => !isHidden(store, this.hiddenLocationIds)),
    ]);
    this.filteredLocationsByState = Object.fromEntries(shown);
  }

  onSearchInputChange(text: string): void {
    this.searchLocationString = text;
    // Each keystroke restarts the wait: "d", "da" and "day" typed 100 ms apart lead to one search,
    // 250 ms after the last.
    clearTimeout(this.searchDebounceTimer);
    this.searchDebounceTimer = setTimeout(() => this.locationSearch(), this.searchDebounceMs);
  }

  locationSearch(): void {
    // Text typed before the stores are there isn't lost, as `loadLocations` runs this search once
    // they arrive.
    if (!this.locations.length) return;
    const query = this.searchLocationString;
    this.reloadLocationState(
      this.locations.filter((store) => !isHidden(store, this.hiddenLocationIds) && matchesSearch(store, query)),
    );
  }

  clearSearch(): void {
    clearTimeout(this.searchDebounceTimer);
    this.searchLocationString = '';
    this.reloadLocationState(this.locations);
  }

  expandSection(section: string): void {
    this.currentSection = section === this.currentSection ? '' : section;
  }

  /** The link that was pressed leads to the store's page. */
  openLocationDetail(store: ListedStore): void {
    this.eventStateActions.storeViewed(new StoreViewedEvent({ location: store }));
  }

  getWrapperClass(): string {
    return `count-${Object.keys(this.filteredLocationsByState).length}`;
  }

  addSeoData(): void {
    this.seoService.setCustomMetaData({
      title: "Tarvo's Location Directory: Find Your Closest Tarvo's",
      description:
        "Find the Tarvo's near you and stop by for burgers pressed on a hot griddle, crispy fries and thick shakes.",
    });
  }

  protected get shownSections(): string[] {
    return this.locationSection.filter((section) => this.filteredLocationsByState[section]?.length);
  }

  private readCopy(): void {
    const locations = deviceStorage.getJson<typeof this.locations>('locations');
    const sections = deviceStorage.getJson<typeof this.locationSection>('locationSection');
    // The copy is taken whole or not at all, since stores without their sections couldn't be
    // grouped. The stored groups are tested only for being there.
    if (!locations || !sections || !deviceStorage.getJson('locationsByState')) return;
    this.locations = locations;
    this.locationSection = sections;
  }
}
