import type { HttpHeaders } from '@angular/common/http';
import { Injectable, Injector, inject } from '@angular/core';
import type { MapPoint } from '../../core/contracts/map-provider';
import type { GeocodeResult } from '../../core/models/places/geocode-result';
import { LocationEvent } from '../../core/models/events/location-event';
import type { PlacePrediction } from '../../core/models/places/place-prediction';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { apiPath } from '../../core/util/addresses/api-path';
import { failureStatus } from '../../core/util/failures';
import { fetched } from '../../core/util/fetched';
import { ApiHelper } from '../request/api-helper';
import { calendarWindow } from './calendar-window';
import { ClientRequests } from './client-requests';
import type { Geocoders } from './geocoders';
import { OloOrderingService } from './olo-ordering-service';

export interface MapBounds {
  southWest?: MapPoint;
  northEast?: MapPoint;
}

/** Finds stores, which come with their opening hours of the coming days, and turns typed places into positions (`Geocoders`). */
@Injectable({ providedIn: 'root' })
export class QuorvaLocationService {
  private readonly clientRequests = inject(ClientRequests);
  private readonly apiHelper = inject(ApiHelper);
  private readonly oloOrderingService = inject(OloOrderingService);
  private readonly injector = inject(Injector);
  readonly storesRef = settingsStore.supportsAPIv5 ? 'stores' : 'restaurants';

  /** By id, the slugs under which stores were read. */
  private readonly slugs = new Map<number | null, number | string>();
  private readonly copies = new WeakMap<Restaurant, Restaurant>();

  createHeaders(pairs: [string, string][]): HttpHeaders {
    return this.apiHelper.createHeaders(pairs);
  }

  // --- Stores ---

  /** The stores near a point, without those that are hidden from guests. */
  search(
    latitude: number,
    longitude: number,
    radius = settingsStore.locationSearchRadius ?? 20,
    limit = settingsStore.locationSearchLimit ?? 6,
  ): Promise<Restaurant[]> {
    return this.clientRequests.model({
      method: 'get',
      url: `${this.stores}/near`,
      query: [
        ...this.openingHours(7),
        ['lat', latitude],
        ['long', longitude],
        ['radius', radius],
        ['limit', limit],
        ['quorva_exclude_extref', (settingsStore.hiddenLocationExtRefs ?? []).join(',')],
      ],
      cache: { ttl: 300, transformer: 'restaurants' },
    });
  }

  /** All stores, without those that are hidden from guests. */
  locations(): Promise<Restaurant[]> {
    const cache = { ttl: 300, transformer: 'restaurants' };
    return this.clientRequests.model({ method: 'get', url: `${this.stores}/`, query: this.openingHours(7), cache });
  }

  /** One store with its menu, by id or slug; nothing when there is no such store. */
  async location(id: number | string, bySlug = false, refresh = false): Promise<Restaurant | undefined> {
    const store = await this.locationAlone(id, bySlug, refresh);
    if (store) await this.addMenu(store);
    return store;
  }

  /** The same without asking for the menu, for lists of orders. */
  async locationAlone(id: number | string, bySlug = false, refresh = false): Promise<Restaurant | undefined> {
    if (bySlug || !/^\d+$/.test(String(id))) return this.storeBySlug(id, refresh);
    const anyReference = settingsStore.supportsAPIv5 && !settingsStore.apiClientId?.includes('tarv');
    const store =
      (await this.storeKnownBySlug(Number(id), refresh)) ??
      (await this.storeAt(anyReference ? '/by-id-ref-or-slug' : '', id, refresh));
    return store ?? this.storeBySlug(id, false); // a slug may be all digits
  }

  /** Gives a store that came without its menu the everyday one. */
  async addMenu(store: Restaurant): Promise<void> {
    if (store.menu) return;
    const menu = await this.oloOrderingService.menu(store);
    store.menu ??= menu; // it may have been selected meanwhile, with the menu of a handoff mode
  }

  /** One store by the reference that the restaurants themselves use. */
  locationByRef(ref: string): Promise<Restaurant | undefined> {
    const cache = { ttl: 300, transformer: 'restaurantByRef' };
    return this.clientRequests.model({
      method: 'get',
      url: apiPath`${this.stores}/byref/${ref}`,
      query: calendarWindow(10),
      cache,
    });
  }

  async getLocationEvents(id?: number | string | null): Promise<LocationEvent[]> {
    const url = apiPath`${settingsStore.apiBaseUrl}/${settingsStore.apiClientId}/events/${id || 0}`;
    const body = await this.clientRequests.directBody<{ results: LocationEvent[] }>({ method: 'get', url });
    return body.results.map((event) => new LocationEvent(event));
  }

  // --- Places ---

  /** The stores near a typed address; nothing when no geocoder knows it. */
  async addressSearch(text: string): Promise<Restaurant[] | undefined> {
    const point = await (await this.geocoders()).pointOf(text);
    return point && this.search(point.lat, point.lng);
  }

  /**
   * Suggestions for a place that is being typed. The text may end in "&country=" and country codes. When the geocoder of
   * the settings fails, the one that `geocodeFallback` names is asked.
   */
  async placesSearch(...search: Parameters<Geocoders['placesSearch']>): Promise<PlacePrediction[]> {
    return (await this.geocoders()).placesSearch(...search);
  }

  async googlePlaceSearch(...search: Parameters<Geocoders['googlePlaceSearch']>): Promise<PlacePrediction[]> {
    return (await this.geocoders()).googlePlaceSearch(...search);
  }

  async mapBoxPlaceSearch(...search: Parameters<Geocoders['mapBoxPlaceSearch']>): Promise<PlacePrediction[]> {
    return (await this.geocoders()).mapBoxPlaceSearch(...search);
  }

  async radarPlaceSearch(...search: Parameters<Geocoders['radarPlaceSearch']>): Promise<PlacePrediction[]> {
    return (await this.geocoders()).radarPlaceSearch(...search);
  }

  /** The places that a typed text may mean, with their positions. */
  async geocodeSearch(...search: Parameters<Geocoders['geocodeSearch']>): Promise<GeocodeResult[]> {
    return (await this.geocoders()).geocodeSearch(...search);
  }

  async geocodeByPlaceId(placeId: string): Promise<GeocodeResult[]> {
    return (await this.geocoders()).geocodeByPlaceId(placeId);
  }

  /** The position behind one of Google's suggestions, which come without it. */
  async placesDetail(placeId: string, sessionToken?: string | null): Promise<GeocodeResult> {
    return (await this.geocoders()).placesDetail(placeId, sessionToken);
  }

  /** The query for the opening hours of so many days ahead. */
  protected openingHours(days: number): [string, string][] {
    return calendarWindow(days);
  }

  private get stores(): string {
    return apiPath`${settingsStore.apiBaseUrl}/${this.storesRef}`;
  }

  private async storeBySlug(slug: number | string, refresh: boolean): Promise<Restaurant | undefined> {
    const store = await this.storeAt('/byslug', slug, refresh);
    if (store) this.slugs.set(store.id, slug);
    return store;
  }

  /**
   * Addresses name a store by its slug and baskets by its id; one kept answer serves both. Baskets get a record of their own,
   * since the selected store takes on the menu of a handoff mode, which lacks what the other modes sell.
   */
  private async storeKnownBySlug(id: number, refresh: boolean): Promise<Restaurant | undefined> {
    const slug = this.slugs.get(id);
    const store = slug === undefined ? undefined : await this.storeAt('/byslug', slug, refresh);
    if (store?.id !== id) return undefined;
    if (!this.copies.has(store)) this.copies.set(store, new Restaurant({ ...store, menu: null }));
    return this.copies.get(store);
  }

  /** An unknown store is answered with 404 or an empty list, and is no failure. */
  private async storeAt(path: string, id: number | string, refresh: boolean): Promise<Restaurant | undefined> {
    try {
      return await this.clientRequests.model<Restaurant | undefined>({
        method: 'get',
        url: apiPath`${this.stores}${path}/${id}`,
        query: this.openingHours(settingsStore.maxCalendarDayRequest ?? 7),
        cache: { ttl: 300, transformer: 'restaurant', key: `${id}-info`, update: refresh },
      });
    } catch (failure) {
      if (failureStatus(failure) === 404) return undefined;
      throw failure;
    }
  }

  private async geocoders(): Promise<Geocoders> {
    const file = await fetched(() => import('./geocoders'));
    return this.injector.get(file.Geocoders);
  }
}
