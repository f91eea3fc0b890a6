import { inject } from '@angular/core';
import { QuorvaLocationService } from '../../../api/clients/quorva-location-service';
import { leaveAddress } from '../../models/stores/leave-address';
import type { Restaurant } from '../../models/stores/restaurant';
import { settingsStore } from '../../settings/settings-store';
import { GuestError } from '../../util/failures';
import type { StateAction } from './state-action';
import { OperationGroup } from './operation-group';

/** A place of the guest, usually a geocoder's result. */
export interface SearchAddress {
  latitude?: number | null;
  longitude?: number | null;
}

export class StoreOperations extends OperationGroup {
  private readonly quorvaLocationService = inject(QuorvaLocationService);

  /** The address whose stores are, or are about to be, the search results. */
  private searchAddress: SearchAddress | null = null;
  private lastSearch: Promise<StateAction<Restaurant[]>> | null = null;
  private searches = 0;
  private selections = 0;

  async setSearchLocation(address: SearchAddress | null | undefined): Promise<StateAction<Restaurant[]>> {
    if (!address) throw 'address undefined';
    if (address === this.searchAddress) {
      const found = await this.lastSearch!;
      if (address !== this.searchAddress) return found; // a newer search is on its way
      return this.facade.dispatch('SEARCH_LOCATIONS', [...(this.state.searchLocations ?? [])]);
    }
    const search = this.quorvaLocationService.search(Number(address.latitude), Number(address.longitude));
    return this.showResults(search, address);
  }

  getLocations(
    latitude: number,
    longitude: number,
    radius?: number,
    limit?: number,
  ): Promise<StateAction<Restaurant[]>> {
    const miles = radius ?? settingsStore.locationSearchRadius ?? 20;
    const most = limit ?? settingsStore.locationSearchLimit ?? 6;
    return this.showResults(this.quorvaLocationService.search(latitude, longitude, miles, most));
  }

  getAllLocations(): Promise<StateAction<Restaurant[]>> {
    return this.showResults(this.quorvaLocationService.locations());
  }

  getLocationsByAddress(address: string): Promise<StateAction<Restaurant[]>> {
    return this.showResults(this.quorvaLocationService.addressSearch(address));
  }

  clearLocations(): void {
    this.searchAddress = null;
    this.searches++; // what still runs was asked for before
    this.facade.dispatch('SEARCH_LOCATIONS', null);
  }

  async getLocation(
    idOrSlug: number | string,
    manageBasket: boolean,
  ): Promise<Restaurant | StateAction<Restaurant> | null | undefined> {
    const store = await this.quorvaLocationService.location(idOrSlug);
    if (!manageBasket || !store) return store;
    if (leaveAddress(store)) return { type: 'SET_LOCATION', payload: store }; // selected, it would lead out of the app on every visit
    if (!this.state.basket) await this.facade.setLocation(store); // its menu shows while the basket is begun
    if (!this.state.basket) {
      const begun = this.facade.createBasket(store).catch(() => {
        // reported already; the menu can be read without a basket
      });
      const present = await begun.then(() => this.state.basket?.vendorid ?? this.state.selectedLocation?.id);
      if (present && present !== store.id) return { type: 'SET_LOCATION', payload: store }; // the guest has gone on meanwhile
    } else if (this.state.basket.vendorid !== store.id) {
      await this.facade.bringBasket(store);
    }
    return this.facade.setLocation(store);
  }

  async setLocation(store: Restaurant | number | string): Promise<StateAction<Restaurant>> {
    const restaurant = typeof store === 'object' ? store : await this.quorvaLocationService.location(store);
    if (!restaurant) throw new GuestError('This location could not be found');
    const selection = ++this.selections;
    const { payload: menu } = await this.facade.getMenu(restaurant);
    if (menu) restaurant.menu = menu;
    if (selection !== this.selections) return { type: 'SET_LOCATION', payload: restaurant }; // another was chosen since
    return this.facade.dispatch('SET_LOCATION', restaurant);
  }

  async refreshLocation(): Promise<unknown> {
    const id = this.state.selectedLocation?.id;
    return id == null ? undefined : this.facade.getLocation(id);
  }

  clearSelectedLocation(): void {
    this.facade.dispatch('SET_LOCATION', null);
  }

  setActiveDrawerLocation(store: Restaurant | null): void {
    this.facade.dispatch('ACTIVE_DRAWER_LOCATION', store);
  }

  toggleLocationDrawer(open: boolean): void {
    this.facade.dispatch('TOGGLE_LOCATION_DRAWER', open);
  }

  setMap(map: unknown): void {
    this.facade.dispatch('SET_MAP', map);
  }

  private showResults(
    request: Promise<Restaurant[] | null | undefined>,
    address: SearchAddress | null = null,
  ): Promise<StateAction<Restaurant[]>> {
    this.searchAddress = address;
    this.lastSearch = this.publish(request, ++this.searches);
    return this.lastSearch;
  }

  /** Only the newest search reaches the state: an older one, answered late, would show the stores of another place. */
  private async publish(
    request: Promise<Restaurant[] | null | undefined>,
    search: number,
  ): Promise<StateAction<Restaurant[]>> {
    try {
      const stores = [...((await request) ?? [])]; // a kept answer is the same list again: no news to a finder that was cleared
      if (search !== this.searches) return { type: 'SEARCH_LOCATIONS', payload: stores };
      return this.facade.dispatch('SEARCH_LOCATIONS', stores);
    } catch (failure) {
      if (search === this.searches) this.searchAddress = null;
      throw this.report(failure);
    }
  }
}
