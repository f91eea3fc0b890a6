import type { HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import type { MapPoint } from '../../core/contracts/map-provider';
import { GeocodeResult } from '../../core/models/geocode-result';
import { LocationEvent } from '../../core/models/location-event';
import { PlacePrediction } from '../../core/models/place-prediction';
import type { Restaurant } from '../../core/models/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { failureStatus } from '../../core/util/failures';
import { ApiHelper } from '../request/api-helper';
import { calendarWindow } from './calendar-window';
import { type ClientRequest, ClientRequests, type Query } from './client-requests';
import { pathSegment } from './path-parts';

export interface MapBounds {
  southWest?: MapPoint;
  northEast?: MapPoint;
}

const MAPBOX_COUNTRIES: Query = [['country', 'us,pr,vi,gu,mp,ca']];

/** What the search box appends to the typed text, as in "linden&country=US,CA", to stay within some countries. */
const COUNTRIES = /&country=([\w,]*)$/;

/**
 * Finds stores and turns typed places into positions. Stores come with their opening hours of the coming days. Google and
 * Mapbox are asked through the platform API, Radar directly; whichever answered stands in `provider` of its results.
 */
@Injectable({ providedIn: 'root' })
export class QuorvaLocationService {
  private readonly clientRequests = inject(ClientRequests);
  private readonly apiHelper = inject(ApiHelper);
  readonly storesRef = settingsStore.supportsAPIv5 ? 'stores' : 'restaurants';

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
    if (bySlug || !/^\d+$/.test(String(id))) return this.storeAt('/byslug', id, refresh);
    const anyReference = settingsStore.supportsAPIv5 && !settingsStore.apiClientId?.includes('tarv');
    const store = await this.storeAt(anyReference ? '/by-id-ref-or-slug' : '', id, refresh);
    return store ?? this.storeAt('/byslug', id, false); // a slug may be all digits
  }

  /** One store by the reference that the restaurants themselves use. */
  locationByRef(ref: string): Promise<Restaurant | undefined> {
    const cache = { ttl: 300, transformer: 'restaurantByRef' };
    return this.clientRequests.model({
      method: 'get',
      url: `${this.stores}/byref/${pathSegment(ref)}`,
      query: calendarWindow(10),
      cache,
    });
  }

  async getLocationEvents(id?: number | string | null): Promise<LocationEvent[]> {
    const url = `${settingsStore.apiBaseUrl}/${settingsStore.apiClientId}/events/${pathSegment(id || 0)}`;
    const body = await this.clientRequests.directBody({ method: 'get', url });
    return body.results.map((event: LocationEvent) => new LocationEvent(event));
  }

  // --- Places ---

  /** The stores near a typed address; nothing when no geocoder knows it. */
  async addressSearch(text: string): Promise<Restaurant[] | undefined> {
    const point = await this.pointOf(text);
    return point && this.search(point.lat, point.lng);
  }

  /**
   * Suggestions for a place that is being typed. The text may end in "&country=" and country codes. When the geocoder of
   * the settings fails, the one that `geocodeFallback` names is asked.
   */
  async placesSearch(
    text: string,
    sessionToken?: string | null,
    latitude?: number | null,
    longitude?: number | null,
    regionOnly = false,
    types: string[] = [],
  ): Promise<PlacePrediction[]> {
    const { geocodeProvider, geocodeFallback } = settingsStore;
    const { query, countries } = splitCountries(text);
    if (geocodeProvider === 'radar') return this.radarPlaceSearch(query, regionOnly, countries);
    const google = () => this.googlePlaceSearch(query, sessionToken, latitude, longitude, regionOnly);
    const mapbox = () => this.mapBoxPlaceSearch(query, latitude, longitude, regionOnly, types);
    const [first, second, nameOfSecond] =
      geocodeProvider === 'mapbox' ? [mapbox, google, 'google'] : [google, mapbox, 'mapbox'];
    try {
      return await first();
    } catch (failure) {
      if (geocodeFallback !== nameOfSecond) throw failure;
      return second();
    }
  }

  async googlePlaceSearch(
    text: string,
    sessionToken?: string | null,
    latitude?: number | null,
    longitude?: number | null,
    regionOnly = false,
  ): Promise<PlacePrediction[]> {
    const query: Query = [
      ['input', text],
      ['radius', 32187],
      ['components', 'country:us|country:pr|country:vi|country:gu|country:ca'],
    ];
    if (regionOnly) query.push(['types', '(regions)']);
    if (latitude != null && longitude != null) query.push(['location', `${latitude},${longitude}`]);
    if (sessionToken) query.push(['sessiontoken', sessionToken]);
    const { predictions } = await this.clientRequests.directBody(google('/place/autocomplete', query));
    return predictions.map((prediction: object) => new PlacePrediction({ ...prediction, provider: 'google' }));
  }

  async mapBoxPlaceSearch(
    text: string,
    latitude?: number | null,
    longitude?: number | null,
    regionOnly = false,
    types: string[] = [],
  ): Promise<PlacePrediction[]> {
    const query: Query = [
      ['types', types.join(',') || (regionOnly ? 'country,region,postcode,place' : 'address')],
      ...MAPBOX_COUNTRIES,
    ];
    if (latitude != null && longitude != null) query.push(['proximity', `${longitude},${latitude}`]);
    const { features } = await this.clientRequests.directBody(mapbox(text, query));
    return features.map((feature: object) => new PlacePrediction({ ...feature, provider: 'mapbox' }));
  }

  /** `countries` are codes joined by commas; without them those of the settings hold. */
  async radarPlaceSearch(text: string, regionOnly = false, countries = ''): Promise<PlacePrediction[]> {
    const layers = regionOnly ? settingsStore.radarLimitRegionOnly : 'address';
    const addresses = await this.radarAutocomplete(text, countries || settingsStore.radarLimitToCountries, layers);
    return addresses.map((address) => new PlacePrediction({ ...address, address: address['formattedAddress'] }));
  }

  /** The places that a typed text may mean, with their positions. */
  async geocodeSearch(text: string, mapBounds?: MapBounds | null, useFallback = false): Promise<GeocodeResult[]> {
    const { query, countries } = splitCountries(text);
    switch ((useFallback && settingsStore.geocodeFallback) || settingsStore.geocodeProvider) {
      case 'mapbox': {
        const { features } = await this.clientRequests.directBody(mapbox(query, MAPBOX_COUNTRIES));
        return features.map((feature: object) => new GeocodeResult({ ...feature, provider: 'mapbox' }));
      }
      case 'radar':
        return (await this.radarAutocomplete(query, countries)).map((address) => new GeocodeResult(address));
      default: {
        const region: Query = [
          ['address', query],
          ['region', 'us'],
          ['components', 'country:us|country:ca'],
        ];
        return this.googleGeocode([...region, ...boundsQuery(mapBounds)]);
      }
    }
  }

  geocodeByPlaceId(placeId: string): Promise<GeocodeResult[]> {
    return this.googleGeocode([['place_id', placeId]]);
  }

  /** The position behind one of Google's suggestions, which come without it. */
  async placesDetail(placeId: string, sessionToken?: string | null): Promise<GeocodeResult> {
    const query: Query = [
      ['placeid', placeId],
      ['fields', 'address_component,geometry'],
    ];
    if (sessionToken) query.push(['sessiontoken', sessionToken]);
    const { result } = await this.clientRequests.directBody(google('/place/details', query));
    return new GeocodeResult({ ...result, provider: 'google' });
  }

  /** The query for the opening hours of so many days ahead. */
  protected openingHours(days: number): [string, string][] {
    return calendarWindow(days);
  }

  private get stores(): string {
    return `${settingsStore.apiBaseUrl}/${this.storesRef}`;
  }

  /** An unknown store is answered with 404 or an empty list, and is no failure. */
  private async storeAt(path: string, id: number | string, refresh: boolean): Promise<Restaurant | undefined> {
    try {
      return await this.clientRequests.model<Restaurant | undefined>({
        method: 'get',
        url: `${this.stores}${path}/${pathSegment(id)}`,
        query: this.openingHours(settingsStore.maxCalendarDayRequest ?? 7),
        cache: { ttl: 300, transformer: 'restaurant', key: `${id}-info`, update: refresh },
      });
    } catch (failure) {
      if (failureStatus(failure) === 404) return undefined;
      throw failure;
    }
  }

  private async pointOf(text: string): Promise<MapPoint | undefined> {
    switch (settingsStore.geocodeProvider) {
      case 'mapbox':
        return pointOfCoordinates((await this.clientRequests.directBody(mapbox(text, MAPBOX_COUNTRIES))).features[0]);
      case 'radar':
        return pointOfCoordinates(
          (await this.clientRequests.directBody(radar('/geocode/forward', [['query', text]]))).addresses[0],
        );
      default:
        return (await this.clientRequests.directBody(google('/geocode', [['address', text]]))).results[0]?.geometry
          .location;
    }
  }

  private async googleGeocode(query: Query): Promise<GeocodeResult[]> {
    const { results } = await this.clientRequests.directBody(google('/geocode', query));
    return results.map((result: object) => new GeocodeResult({ ...result, provider: 'google' }));
  }

  /** Labelled as Radar's at once: the models read each geocoder's addresses by that label. */
  private async radarAutocomplete(
    text: string,
    countries?: string,
    layers?: string,
  ): Promise<Record<string, unknown>[]> {
    const query: Query = [['query', text]];
    if (layers) query.push(['layers', layers]);
    if (countries) query.push(['country', countries]);
    const { addresses } = await this.clientRequests.directBody(radar('/search/autocomplete', query));
    return addresses.map((address: object) => ({ ...address, provider: 'radar' }));
  }
}

function google(path: string, query: Query): ClientRequest {
  return { method: 'get', url: `${settingsStore.apiBaseUrl}/google/maps/api${path}/json`, query };
}

function mapbox(text: string, query: Query): ClientRequest {
  const url = `${settingsStore.apiBaseUrl}/mapbox/geocoding/v5/mapbox.places/${encodeURIComponent(text)}.json`;
  return { method: 'get', url, query };
}

function radar(path: string, query: Query): ClientRequest {
  const url = `${settingsStore.radarBaseUrl}/v1${path}`;
  return { method: 'get', url, query, headers: [['Authorization', settingsStore.radarKey ?? '']] };
}

/** Geocoders give the longitude first. */
function pointOfCoordinates(place?: { geometry: { coordinates: [number, number] } }): MapPoint | undefined {
  return place && { lat: place.geometry.coordinates[1], lng: place.geometry.coordinates[0] };
}

function boundsQuery(bounds?: MapBounds | null): Query {
  if (!bounds?.southWest || !bounds.northEast) return [];
  return [['bounds', [bounds.southWest, bounds.northEast].map(({ lat, lng }) => `${lat},${lng}`).join('|')]];
}

function splitCountries(text: string): { query: string; countries: string } {
  return { query: text.replace(COUNTRIES, ''), countries: COUNTRIES.exec(text)?.[1] ?? '' };
}
