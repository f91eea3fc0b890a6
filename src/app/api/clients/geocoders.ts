/*
 * Asks Google, Mapbox or Radar for suggestions and positions and turns their differing answers
 * into the app's place models. A public method picks the geocoder, in most cases from the settings
 * as they are at that moment, and collects the query. The functions at the end then build the
 * request in that geocoder's form, and `ClientRequests` sends it. Each raw place gets its
 * `provider` before it reaches a model. Nothing is kept between calls.
 */
import { Injectable, inject } from '@angular/core';
import type { MapPoint } from '../../core/contracts/map-provider';
import { GeocodeResult } from '../../core/models/places/geocode-result';
import type { GeocoderAnswer } from '../../core/models/places/geocoder-answer';
import { PlacePrediction } from '../../core/models/places/place-prediction';
import { settingsStore } from '../../core/settings/settings-store';
import { apiPath } from '../../core/util/addresses/api-path';
import { type ClientRequest, ClientRequests, type Query } from './client-requests';
import type { MapBounds } from './quorva-location-service';

/** An answer that lists its places under this name. */
type Places<Name extends string> = Record<Name, GeocoderAnswer[]>;

/**
 * Every Mapbox request here carries this list. Countries typed after the text are cut off by
 * `placesSearch` and `geocodeSearch` and not passed on to Mapbox.
 */
const MAPBOX_COUNTRIES: Query = [['country', 'us,pr,vi,gu,mp,ca']];

/** What the search box appends to the typed text, as in "linden&country=US,CA", to stay within some countries. */
const COUNTRIES = /&country=([\w,]*)$/;

/**
 * Turns typed places into positions. Google and Mapbox are asked through the platform API, Radar directly; whichever answered
 * stands in `provider` of its results. `QuorvaLocationService` loads this with the first place that a guest looks for.
 */
@Injectable({ providedIn: 'root' })
export class Geocoders {
  private readonly clientRequests = inject(ClientRequests);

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
    // Wrapped in functions so that nothing is sent yet; the second geocoder is asked after the
    // first has failed, not alongside it.
    const google = () => this.googlePlaceSearch(query, sessionToken, latitude, longitude, regionOnly);
    const mapbox = () => this.mapBoxPlaceSearch(query, latitude, longitude, regionOnly, types);
    // Any provider other than 'mapbox', an unset one included, counts as Google at this point.
    const [first, second, nameOfSecond] =
      geocodeProvider === 'mapbox' ? [mapbox, google, 'google'] : [google, mapbox, 'mapbox'];
    try {
      // The `await` is needed: a bare `return first()` would leave the `try` before the promise
      // rejects, and the fallback would not be reached.
      return await first();
    } catch (failure) {
      // With Google first, 'mapbox' as fallback leads to the second request; another value or none
      // lets the failure through.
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
    // Compared with null rather than tested for truth, since 0 is a valid latitude and longitude.
    // Google takes the latitude first.
    if (latitude != null && longitude != null) query.push(['location', `${latitude},${longitude}`]);
    if (sessionToken) query.push(['sessiontoken', sessionToken]);
    const { predictions } = await this.clientRequests.directBody<Places<'predictions'>>(
      google('/place/autocomplete', query),
    );
    return predictions.map((prediction) => new PlacePrediction({ ...prediction, provider: 'google' }));
  }

  async mapBoxPlaceSearch(
    text: string,
    latitude?: number | null,
    longitude?: number | null,
    regionOnly = false,
    types: string[] = [],
  ): Promise<PlacePrediction[]> {
    // Given types win: ['poi', 'address'] becomes 'poi,address'. An empty list joins to an empty
    // text, which is falsy, so `regionOnly` decides.
    const query: Query = [
      ['types', types.join(',') || (regionOnly ? 'country,region,postcode,place' : 'address')],
      ...MAPBOX_COUNTRIES,
    ];
    // Mapbox wants the longitude first, the reverse of Google's `location`.
    if (latitude != null && longitude != null) query.push(['proximity', `${longitude},${latitude}`]);
    const { features } = await this.clientRequests.directBody<Places<'features'>>(mapbox(text, query));
    return features.map((feature) => new PlacePrediction({ ...feature, provider: 'mapbox' }));
  }

  /** `countries` are codes joined by commas; without them those of the settings hold. */
  async radarPlaceSearch(text: string, regionOnly = false, countries = ''): Promise<PlacePrediction[]> {
    const layers = regionOnly ? settingsStore.radarLimitRegionOnly : 'address';
    const addresses = await this.radarAutocomplete(text, countries || settingsStore.radarLimitToCountries, layers);
    // The readable line is put in `address`, over whatever Radar sent under that name.
    return addresses.map((address) => new PlacePrediction({ ...address, address: address.formattedAddress }));
  }

  /** The places that a typed text may mean, with their positions. */
  async geocodeSearch(text: string, mapBounds?: MapBounds | null, useFallback = false): Promise<GeocodeResult[]> {
    const { query, countries } = splitCountries(text);
    // With `useFallback` the fallback is asked right away, or the main geocoder when none is set.
    // Nothing is retried here: a caller that wants a second try calls again.
    switch ((useFallback && settingsStore.geocodeFallback) || settingsStore.geocodeProvider) {
      case 'mapbox': {
        const { features } = await this.clientRequests.directBody<Places<'features'>>(mapbox(query, MAPBOX_COUNTRIES));
        return features.map((feature) => new GeocodeResult({ ...feature, provider: 'mapbox' }));
      }
      case 'radar':
        // Only the typed countries limit this search; `radarLimitToCountries` is not consulted as
        // it is in `radarPlaceSearch`.
        return (await this.radarAutocomplete(query, countries)).map((address) => new GeocodeResult(address));
      // Google, and the one branch in which `mapBounds` counts. Typed countries give way to the
      // fixed components.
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

  /**
   * Goes to Google whatever the settings say, because `place_id` is Google's own identifier.
   */
  geocodeByPlaceId(placeId: string): Promise<GeocodeResult[]> {
    return this.googleGeocode([['place_id', placeId]]);
  }

  /** The position behind one of Google's suggestions, which come without it. */
  async placesDetail(placeId: string, sessionToken?: string | null): Promise<GeocodeResult> {
    const query: Query = [
      ['placeid', placeId],
      ['fields', 'address_component,geometry'],
    ];
    // Google treats suggestions and the lookup that follows as one session when both carry the
    // same token.
    if (sessionToken) query.push(['sessiontoken', sessionToken]);
    const { result } = await this.clientRequests.directBody<{ result: GeocoderAnswer }>(
      google('/place/details', query),
    );
    return new GeocodeResult({ ...result, provider: 'google' });
  }

  /** The position of a typed address; nothing when the geocoder doesn't know it. */
  async pointOf(text: string): Promise<MapPoint | undefined> {
    // There is no fallback here. An empty list of places gives undefined in each branch, while a
    // failed request rejects.
    switch (settingsStore.geocodeProvider) {
      case 'mapbox':
        return pointOfCoordinates(
          (await this.clientRequests.directBody<Places<'features'>>(mapbox(text, MAPBOX_COUNTRIES))).features[0],
        );
      case 'radar':
        return pointOfCoordinates(
          (await this.clientRequests.directBody<Places<'addresses'>>(radar('/geocode/forward', [['query', text]])))
            .addresses[0],
        );
      default:
        // Google already names `lat` and `lng`, so its location needs no reordering.
        return (await this.clientRequests.directBody<Places<'results'>>(google('/geocode', [['address', text]])))
          .results[0]?.geometry?.location;
    }
  }

  private async googleGeocode(query: Query): Promise<GeocodeResult[]> {
    const { results } = await this.clientRequests.directBody<Places<'results'>>(google('/geocode', query));
    return results.map((result) => new GeocodeResult({ ...result, provider: 'google' }));
  }

  /** Labelled as Radar's at once: the models read each geocoder's addresses by that label. */
  private async radarAutocomplete(text: string, countries?: string, layers?: string): Promise<GeocoderAnswer[]> {
    const query: Query = [['query', text]];
    // Empty layers or countries are left out of the query instead of being sent blank.
    if (layers) query.push(['layers', layers]);
    if (countries) query.push(['country', countries]);
    const { addresses } = await this.clientRequests.directBody<Places<'addresses'>>(
      radar('/search/autocomplete', query),
    );
    return addresses.map((address) => ({ ...address, provider: 'radar' }));
  }
}

/**
 * With '/geocode' the address ends in '/google/maps/api/geocode/json'. Typed text travels in the
 * query, not in this path.
 */
function google(path: string, query: Query): ClientRequest {
  return { method: 'get', url: `${settingsStore.apiBaseUrl}/google/maps/api${path}/json`, query };
}

function mapbox(text: string, query: Query): ClientRequest {
  // The text is part of the path here, so `apiPath` has to encode it: 'a/b' becomes 'a%2Fb' and
  // stays one segment.
  const url = apiPath`${settingsStore.apiBaseUrl}/mapbox/geocoding/v5/mapbox.places/${text}.json`;
  return { method: 'get', url, query };
}

function radar(path: string, query: Query): ClientRequest {
  const url = `${settingsStore.radarBaseUrl}/v1${path}`;
  return { method: 'get', url, query, headers: [['Authorization', settingsStore.radarKey ?? '']] };
}

/** Geocoders give the longitude first. */
function pointOfCoordinates(place?: GeocoderAnswer): MapPoint | undefined {
  // [-82.9, 40.1] becomes latitude 40.1 and longitude -82.9. A missing place or geometry gives
  // undefined.
  const coordinates = place?.geometry?.coordinates;
  return coordinates && { lat: coordinates[1], lng: coordinates[0] };
}

function boundsQuery(bounds?: MapBounds | null): Query {
  // One corner alone describes no area, so both are needed. Corners 40,-83 and 41,-82 give
  // '40,-83|41,-82', south-west first.
  if (!bounds?.southWest || !bounds.northEast) return [];
  return [['bounds', [bounds.southWest, bounds.northEast].map(({ lat, lng }) => `${lat},${lng}`).join('|')]];
}

function splitCountries(text: string): { query: string; countries: string } {
  // 'linden&country=US,CA' splits into 'linden' and 'US,CA'; a text without that ending stays
  // whole. The pattern has no global flag, so `exec` carries no position over from an earlier
  // call.
  return { query: text.replace(COUNTRIES, ''), countries: COUNTRIES.exec(text)?.[1] ?? '' };
}
