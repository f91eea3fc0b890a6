/*
 * Keeps up to three movable maps, one for each place, and gives them the same stores, selection
 * and flights. initMap loads the library, then creates a map or moves the existing one into the
 * current page. Gestures on a map end in one delayed search around its centre; the stores found
 * come back through setLocations and focusMap, which replace the markers. The selected id outlives
 * the markers, so new ones can take up its style. Subclasses supply the library and the search
 * radius.
 */
import { NgZone, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import type { GeoJSONSource, Map as VendorMap, Marker } from 'maplibre-gl';
import type { MapPoint } from '../../core/contracts/map-provider';
import { MapContainer } from '../../core/models/enumerations';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { LocationStateActions } from '../../core/state/location-state-actions';
import { LocationStateSelectors } from '../../core/state/location-state-selectors';
import { circleAround } from './map-geometry';
import type { MapLibrary } from './map-library';
import { MapProviderBase } from './map-provider-base';
import { MapProviderService } from './map-provider-service';
import { type LngLat, drawStillMap, pinOn } from './still-map';

type Place = keyof typeof MapContainer;

/** One of the app's maps: the page's on a wide and on a narrow screen, and the one in a dialog. */
interface DrawnMap {
  place: Place;
  map: VendorMap;
  element: HTMLElement;
  /**
   * By store id as a string, since ids arrive as numbers and as strings.
   */
  markers: Map<string, Marker>;
  /** The guest has dragged it since a store was selected, so it no longer follows that store. */
  panned: boolean;
  /** Where the last flight leads. */
  zoom?: number;
  /**
   * Exists only once the search radius has been drawn on this map.
   */
  centerMarker?: Marker;
}

/** Marks the app's own flights in the map's events: only where the guest went are stores searched again. */
const OWN_FLIGHT = { ownFlight: true };
/**
 * Milliseconds of rest after a gesture before stores are searched.
 */
const AFTER_ZOOM = 500;
const AFTER_DRAG = 800;

const NARROW = [
  '(orientation: portrait) and (max-width: 839.98px)', // phones and upright tablets
  '(orientation: landscape) and (max-width: 959.98px)',
].join(', ');

/**
 * An element that is not rendered, such as one within a hidden page, has no client rectangles.
 */
const isShown = (element?: HTMLElement) => (element?.getClientRects().length ?? 0) > 0;

/** Pages stay in the document when the guest goes on, so an id may be there more than once. */
function placeholder(place: Place): HTMLElement | undefined {
  const all = [...document.querySelectorAll<HTMLElement>(`[id="${MapContainer[place]}"]`)];
  return all.find(isShown) ?? all.at(-1);
}

/**
 * Maps that guests can move, with a marker for each store. A map is made once and carried into the placeholder of each
 * later page. Library calls stay outside Angular's zone, which would otherwise redraw the page with every frame.
 */
export abstract class InteractiveMapProviderBase extends MapProviderBase {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly locationStateActions = inject(LocationStateActions);
  private readonly locationStateSelectors = inject(LocationStateSelectors);
  private readonly mapProviderService = inject(MapProviderService);
  private readonly ngZone = inject(NgZone);
  /**
   * The platform is injected only in the mobile app; elsewhere the first condition already settles
   * it.
   */
  private readonly isInShell = Boolean(settingsStore.isMobileApp && inject(Platform).is('hybrid'));

  private readonly maps = new Map<Place, DrawnMap>();
  private library?: MapLibrary;
  private selectingMarkerId: string | null = null;
  /**
   * One timer for all the maps, so a gesture on one also replaces the search that waits for
   * another.
   */
  private pendingSearch?: ReturnType<typeof setTimeout>;

  protected abstract loadLibrary(): Promise<MapLibrary>;

  /** Miles around the map's centre in which its stores are searched. */
  protected abstract getSearchRadius(map: VendorMap): number;

  /** A tap on a store's marker. */
  protected markerChosen(store: Restaurant): void {
    this.openLocationDrawer(store);
  }

  override async initMap(modal = false): Promise<boolean> {
    // Kept in a field as well, because markers and the search radius are added later by methods
    // that get no library passed.
    const library = (this.library = await this.loadLibrary());
    const place = modal ? 'modal' : this.getPagePlace();
    const ground = placeholder(place);
    if (!ground) throw new Error(`The page has no place for the map "${MapContainer[place]}"`);
    this.ngZone.runOutsideAngular(() => {
      const drawn = this.maps.get(place);
      // The map keeps its position, markers and listeners on the move. Only its size has to be
      // measured anew, as the new placeholder may differ.
      if (drawn) {
        ground.replaceChildren(drawn.element);
        drawn.map.resize();
      } else {
        this.createMap(library, place, ground);
      }
    });
    return true;
  }

  /**
   * Removes either the dialog's map or both maps of the page. The waiting search is dropped first,
   * because its callback would still read the centre and zoom of a map that is gone. Deleting the
   * entry makes the next initMap create a fresh map.
   */
  override unmountMapInstance(modal = false): void {
    clearTimeout(this.pendingSearch);
    for (const place of modal ? (['modal'] as const) : (['desktop', 'mobile'] as const)) {
      const drawn = this.maps.get(place);
      drawn?.map.remove(); // browsers allow only a few maps at a time
      drawn?.element.remove();
      this.maps.delete(place);
    }
  }

  override focusMap(center: MapPoint, zoom: number): void {
    this.setLngLat(center);
    this.setZoom(zoom);
    // Without enhanced features the maps follow each new centre. With them they fly only on
    // request, and the request is used up here, so later results leave the view where the guest
    // put it.
    if (!settingsStore.enhancedMapFeatures || this.locationStateSelectors.snapshot.requestFlyToLocation) {
      this.locationStateActions.requestFlyToLocation(false);
      this.flyToLocation(center.lng, center.lat, zoom);
    }
    // Stores that already have a marker are skipped in addMarker, so calling this again for the
    // same list adds nothing.
    this.locations.forEach((store) => this.initMarkerForLocation(store));
  }

  /** A selected store stays selected when it is in the new list too. */
  override setLocations(locations: Restaurant[] = []): void {
    this.locations = locations;
    this.removeAllMarkers();
    // Must come after the new list is set, since selectedStore looks the id up in it. A store that
    // has dropped out of the results loses its selection here.
    if (!this.selectedStore) this.selectingMarkerId = null;
  }

  override removeAllMarkers(): void {
    for (const { markers } of this.maps.values()) {
      // The marker leaves the map and its entry leaves the list together; an entry left behind
      // would keep addMarker from drawing that store again.
      markers.forEach((marker) => marker.remove());
      markers.clear();
    }
  }

  override initMarkerForLocation(store: Restaurant): void {
    this.ngZone.runOutsideAngular(() => this.maps.forEach((drawn) => this.addMarker(drawn, store)));
  }

  override openLocationDrawer(store: Restaurant): void {
    this.scrollToCard(store);
    if (settingsStore.enhancedMapFeatures?.suppressLocationMarkerEvent !== true) void this.showDetails(store);
  }

  /** Longitude first. Selects the store that stands just there. */
  override flyToMyLocation(longitude: number, latitude: number): void {
    // Compares exactly, so only a store's own unrounded coordinates select it. Another position,
    // such as the guest's, clears the selection.
    const store = this.locations.find((other) => other.longitude === longitude && other.latitude === latitude);
    if (store?.id != null) this.onSelectedLocationMarker(store.id);
    else this.select(null);
    this.flyToLocation(longitude, latitude);
  }

  override onSelectedLocationMarker(locationId: number | string): void {
    this.select(String(locationId));
  }

  override onHoverMarker(locationId: number | string): void {
    this.enlargeOnHover(String(locationId), true);
  }

  override onLeaveMarker(locationId: number | string): void {
    this.enlargeOnHover(String(locationId), false);
  }

  /**
   * Draws a map that stays outside the list of maps: it gets no other stores, and
   * unmountMapInstance does not touch it. The caller owns it and has to call the returned function
   * to free it. A store without coordinates is refused before the library is loaded.
   */
  override async drawStoreMap(container: HTMLElement, store: Restaurant): Promise<() => void> {
    const { longitude, latitude } = store;
    if (longitude == null || latitude == null) throw new Error('Nobody knows where this store is');
    const library = await this.loadLibrary();
    return this.ngZone.runOutsideAngular(() => {
      const center: LngLat = [longitude, latitude];
      const map = drawStillMap(library, container, { center, zoom: 14, offset: [0, -25] }); // the address covers the lower edge
      pinOn(library, map, center, this.createMarkerElement(store, 'div'));
      return () => map.remove();
    });
  }

  protected flyToLocation(longitude: number, latitude: number, zoom?: number): void {
    this.ngZone.runOutsideAngular(() => {
      for (const drawn of this.maps.values()) {
        const { map } = drawn;
        const center: [number, number] = [longitude, latitude];
        // Say a flight from zoom 8 to 14 is interrupted at 10 by a call without a zoom: the new
        // flight still heads for 14, where getZoom alone would leave the map at 10.
        drawn.zoom = zoom ?? (map.isZooming() ? drawn.zoom : null) ?? map.getZoom(); // it may interrupt another flight
        // An essential flight is animated even for guests who prefer reduced motion. The second
        // argument is merged into the events of the flight, where the zoomend handler looks for
        // it.
        map.flyTo({ center, zoom: drawn.zoom, duration: 1000, essential: true }, OWN_FLIGHT);
      }
    });
  }

  protected scrollToCard(store: Restaurant): void {
    if (store.id != null) this.locationStateActions.scrollLocationToView(store.id);
  }

  protected async showDetails(store: Restaurant): Promise<void> {
    // The store is set before the drawer opens, so the drawer does not start with the one shown
    // before.
    await this.appStateActions.setActiveDrawerLocation(store);
    await this.appStateActions.toggleLocationDrawer(true);
  }

  protected get isMobileWidth(): boolean {
    return matchMedia(NARROW).matches;
  }

  private get selectedStore(): Restaurant | undefined {
    // With nothing selected the id is null, which equals no string, so the result is undefined.
    return this.locations.find(({ id }) => String(id) === this.selectingMarkerId);
  }

  /** By the screen, unless the page shows only the other place: pages change their layout at a width of their own. */
  private getPagePlace(): Place {
    const [usual, other]: Place[] = this.isMobileWidth ? ['mobile', 'desktop'] : ['desktop', 'mobile'];
    // On a wide screen whose page shows only the mobile placeholder, this gives 'mobile'. When
    // neither or both are shown, the screen decides.
    return !isShown(placeholder(usual)) && isShown(placeholder(other)) ? other : usual;
  }

  private createMap(library: MapLibrary, place: Place, ground: HTMLElement): void {
    const features = settingsStore.enhancedMapFeatures;
    // The library draws into an element of our own rather than into the placeholder; that is what
    // lets initMap carry the map to another page.
    const element = document.createElement('div');
    element.style.cssText = 'width: 100%; height: 100%';
    ground.replaceChildren(element);
    const map = new library.Map({
      container: element,
      style: library.style,
      center: this.getMapCenter(),
      zoom: this.getZoom(),
      ...(features?.disablePitch && place !== 'modal' && { maxPitch: 0 }),
      cooperativeGestures: place === 'mobile', // there, one finger scrolls the page
    });
    const drawn: DrawnMap = { place, map, element, markers: new Map(), panned: false };
    // Registered before the markers are added: the style of a selected marker is set by going
    // through this list.
    this.maps.set(place, drawn);
    if (place !== 'modal') this.addControls(library, map);
    this.followSize(drawn);
    this.followGuest(drawn);
    this.locations.forEach((store) => this.addMarker(drawn, store));
  }

  private addControls(library: MapLibrary, map: VendorMap): void {
    const features = settingsStore.enhancedMapFeatures ?? {};
    if (features.trackUserLocation) {
      const control = new library.GeolocateControl({
        positionOptions: { enableHighAccuracy: true },
        trackUserLocation: true,
        fitBoundsOptions: { maxZoom: 10 },
      });
      map.addControl(control, 'top-right');
      // Starts following the guest's position without a tap on the control, once the map has
      // loaded.
      map.once('load', () => control.trigger());
    }
    if (features.offsetMapCenter) {
      map.showPadding = features.offsetShowPaddingDebugVisuals === true;
      // Padding shifts the point that counts as the centre: 400 pixels on the left alone put it
      // 200 pixels right of the middle. Flights and searches then refer to that point.
      map.setPadding({
        top: features.offsetTopPadding ?? 0,
        right: features.offsetRightPadding ?? 0,
        bottom: features.offsetBottomPadding ?? 0,
        left: features.offsetLeftPadding ?? 0,
      });
    }
    map.addControl(new library.NavigationControl());
  }

  private followSize({ map, element }: DrawnMap): void {
    const observer = new ResizeObserver(() => map.resize());
    observer.observe(element);
    map.once('remove', () => observer.disconnect());
  }

  private followGuest(drawn: DrawnMap): void {
    const { map } = drawn;
    // Read once, when the map is created. Without enhanced features a drag only marks the map as
    // panned and starts no search.
    const dragSearches = settingsStore.enhancedMapFeatures !== undefined;
    map.on('zoomstart', () => clearTimeout(this.pendingSearch));
    map.on('zoomend', (event) => {
      if ('ownFlight' in event) return;
      const store = drawn.panned ? undefined : this.selectedStore;
      // A zoom around the pointer moves the centre away from the store. Putting it back now
      // matters for the search too, which reads the centre only after the delay; as the zoom stays
      // the same, this causes no further zoomend.
      if (store) map.setCenter([Number(store.longitude), Number(store.latitude)]);
      // The phone app searches as far around as the finder does, whatever the map shows.
      this.searchLater(map, AFTER_ZOOM, this.isInShell);
    });
    map.on('dragstart', () => {
      if (dragSearches) clearTimeout(this.pendingSearch);
    });
    map.on('dragend', () => {
      // Set even where drags start no search, so that the next zoom does not pull the map back to
      // the selected store.
      drawn.panned = true;
      if (dragSearches) this.searchLater(map, AFTER_DRAG);
    });
    // A source and its layers can be added only when the style is there, so drawing waits for the
    // load and then follows each move.
    map.once('load', () => {
      if (this.locations.length) this.drawSearchRadius(drawn); // the flight to them may have ended before
      map.on('moveend', () => this.drawSearchRadius(drawn));
    });
  }

  /** One search for a burst of gestures. It asks for the stores around the map's centre, never for the guest's position. */
  private searchLater(map: VendorMap, delay: number, usualRadius = false): void {
    clearTimeout(this.pendingSearch);
    this.pendingSearch = setTimeout(() => {
      // Remembered even where searching is suppressed, so a map created later starts at this zoom.
      this.setZoom(map.getZoom());
      if (settingsStore.enhancedMapFeatures?.suppressSearchThisArea) return;
      // Brings the longitude back between -180 and 180 after the guest has gone round the world:
      // 262 becomes -98.
      const { lat, lng } = map.getCenter().wrap();
      const radius = usualRadius ? undefined : this.getSearchRadius(map);
      // The map's listeners run outside Angular's zone, and so does this timer; without stepping
      // back in, pages might not show the new stores.
      this.ngZone.run(() => {
        this.mapProviderService.areaSearched.next();
        this.appStateActions.getLocations(lat, lng, radius).catch(() => {
          // reported already; the stores found before stay
        });
      });
    }, delay);
  }

  private drawSearchRadius(drawn: DrawnMap): void {
    const features = settingsStore.enhancedMapFeatures;
    if (!features?.showSearchRadius || !this.library) return;
    const { map } = drawn;
    const center = map.getCenter();
    const data = circleAround(center, this.getSearchRadius(map));
    const source = map.getSource<GeoJSONSource>('polygon');
    if (source) {
      // The layers draw from this source, so new data is enough; adding a source or layer under an
      // existing id would fail.
      void source.setData(data);
    } else {
      // A hollow circle has a transparent fill and a second layer for its border. The colour and
      // width from the settings apply to that border only; a filled circle keeps the fixed blue.
      const hollow = features.searchRadiusHollow;
      const fill = hollow ? 'rgba(0, 0, 0, 0)' : 'rgba(0, 0, 255, 0.2)';
      map.addSource('polygon', { type: 'geojson', data });
      map.addLayer({ id: 'polygon', type: 'fill', source: 'polygon', paint: { 'fill-color': fill } });
      if (hollow) {
        const color = features.searchRadiusFillColor ?? 'rgba(0, 0, 255, 0.2)';
        const width = features.searchRadiusBorderThickness ?? 30;
        const paint = { 'line-color': color, 'line-width': width };
        map.addLayer({ id: 'outline', type: 'line', source: 'polygon', paint });
      }
    }
    if (!drawn.centerMarker) {
      drawn.centerMarker = new this.library.Marker().setLngLat(center).addTo(map);
      drawn.centerMarker.getElement().style.pointerEvents = 'none'; // a store may stand behind it
    }
    drawn.centerMarker.setLngLat(center);
  }

  private addMarker({ place, map, markers }: DrawnMap, store: Restaurant): void {
    const id = String(store.id);
    // Compares with null rather than testing for truth, because 0 is a valid longitude and
    // latitude. The first marker for an id stays.
    if (!this.library || markers.has(id) || store.longitude == null || store.latitude == null) return;
    const element = this.createMarkerElement(store, place === 'modal' ? 'div' : 'button');
    if (place !== 'modal') {
      // Both page maps can hold a marker for the same store, and ids must differ within the
      // document: store 12 is "12" on the wide map and "mobile-12" on the narrow one.
      element.id = place === 'mobile' ? `mobile-${id}` : id;
      element.addEventListener('click', (event) => {
        event.preventDefault();
        event.stopPropagation(); // the map would take it for a tap of its own
        this.ngZone.run(() => this.markerChosen(store));
      });
      element.addEventListener('mouseenter', () => this.enlargeOnHover(id, true));
      element.addEventListener('mouseleave', () => this.enlargeOnHover(id, false));
    }
    // The lower edge of the element stands on the store's coordinates, so a pin points at the
    // place at each zoom.
    const marker = new this.library.Marker({ element, anchor: 'bottom' });
    markers.set(id, marker.setLngLat([store.longitude, store.latitude]).addTo(map));
    // After a new search the markers are new elements, so the store that is still selected needs
    // its style again.
    if (id === this.selectingMarkerId) this.setMarkerInteractStyles('select', id);
  }

  private createMarkerElement(store: Restaurant, tag: 'button' | 'div'): HTMLElement {
    const element = document.createElement(tag);
    // Keeps a tap from submitting a form that the map may stand in.
    if (element instanceof HTMLButtonElement) element.type = 'button';
    else element.setAttribute('role', 'img');
    element.setAttribute('aria-label', store.name ?? '');
    Object.assign(element.style, { padding: '0', border: '0', backgroundColor: 'transparent' });
    this.setStyle(element, 'unselect');
    return element;
  }

  /**
   * Passing null returns the markers to their plain style, as no key equals it. Selecting also
   * clears the panned mark, so the maps follow the chosen store again on the next zoom.
   */
  private select(id: string | null): void {
    this.selectingMarkerId = id;
    for (const drawn of this.maps.values()) {
      drawn.panned = false;
      for (const other of drawn.markers.keys()) {
        this.setMarkerInteractStyles(other === id ? 'select' : 'unselect', other);
      }
    }
  }

  private enlargeOnHover(id: string, over: boolean): void {
    const enlarges = settingsStore.enhancedMapFeatures?.animateMapPinOnInteract && !settingsStore.isMobileApp;
    // The selected marker is left alone, or the pointer leaving it would shrink it while its store
    // is still selected.
    if (!enlarges || this.isMobileWidth || id === this.selectingMarkerId) return;
    this.setMarkerInteractStyles(over ? 'select' : 'unselect', id);
  }

  private setMarkerInteractStyles(mode: 'select' | 'unselect', id: string): void {
    for (const { markers } of this.maps.values()) {
      const element = markers.get(id)?.getElement();
      if (element) this.setStyle(element, mode);
    }
  }

  private setStyle(element: HTMLElement, mode: 'select' | 'unselect'): void {
    const { onInteract, ...style } = this.customMarkerOverride;
    // Assigning only overwrites what is named, so a property that onInteract changes needs its
    // plain value in the rest of the style to be taken back on unselecting.
    Object.assign(element.style, mode === 'select' ? onInteract : style);
  }
}
