/*
 * Tests the map from the pages' side: calls go through MapProviderService to a real vendor
 * service, while the map library underneath is made of paper. PaperMap records what it is told and
 * fires the events that a guest would cause; PaperMarker puts its element into the page, where the
 * helpers look for pins. The vendor and the library sit in two variables that the providers read
 * at each call, so a test can change them midway.
 */
import { Injector, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { facadeProviders } from '../../../testing/facade-providers';
import type { MapProvider } from '../../core/contracts/map-provider';
import { QuorvaMapProvider } from '../../core/contracts/tokens';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { CustomMapBoxService } from './custom-map-box-service';
import { CustomRadarService } from './custom-radar-service';
import { GoogleMapProviderService } from './google-map-provider-service';
import { milesBetween, zoomToShow } from './map-geometry';
import { type MapLibrary, MapLibraryLoader } from './map-library';
import { MapProviderService } from './map-provider-service';

/** A map library without pictures: it keeps what it was told and lets the spec be the guest. */
class PaperMap {
  static all: PaperMap[] = [];
  readonly flights: unknown[] = [];
  readonly sources = new Map<string, unknown>();
  center: { lng: number; lat: number };
  removed = false;
  /**
   * 400 by 300 pixels put the middle at (200, 150), the point that unproject counts from; change
   * them together.
   */
  size = [400, 300];
  private readonly handlers: [string, (event: object) => void][] = [];

  constructor(private readonly options: { center: { lng: number; lat: number }; zoom: number }) {
    this.center = options.center;
    PaperMap.all.push(this);
  }

  on = (name: string, handler: (event: object) => void) => this.handlers.push([name, handler]);
  /**
   * Has to stand after on, whose value it copies. Handlers added this way stay registered, so a
   * second fire runs them again.
   */
  once = this.on;
  fire = (name: string, event = {}) =>
    this.handlers.filter(([other]) => other === name).forEach(([, act]) => act(event));
  getZoom = () => this.options.zoom;
  isZooming = () => false;
  /**
   * wrap brings a longitude back to between -180 and 180: 190 gives (730 % 360) - 180 = -170.
   */
  getCenter = () => ({ ...this.center, wrap: () => ({ ...this.center, lng: ((this.center.lng + 540) % 360) - 180 }) });
  setCenter = ([lng, lat]: number[]) => (this.center = { lng, lat });
  /**
   * Records the goal, longitude first, and leaves center alone, so a flight never shows up as a
   * changed centre.
   */
  flyTo = (flight: { center: number[] }) => this.flights.push(flight.center);
  getCanvas = () => ({ clientWidth: this.size[0], clientHeight: this.size[1] });
  /** A hundredth of a degree for each pixel. */
  unproject = ([x, y]: number[]) => ({
    lng: this.center.lng + (x - 200) / 100,
    lat: this.center.lat + (150 - y) / 100,
  });
  getSource = (name: string) => this.sources.get(name);
  addSource = (name: string, source: object) => this.sources.set(name, { ...source, setData: () => undefined });
  addLayer = () => undefined;
  addControl = () => undefined;
  resize = () => undefined;
  remove = () => (this.removed = true);
}

class PaperMarker {
  constructor(private readonly options: { element?: HTMLElement } = {}) {}
  setLngLat = () => this;
  getElement = () => this.options.element ?? document.createElement('i');
  /**
   * Only a marker with an element of its own enters the page, and #mapbox must exist by then.
   */
  addTo = () => {
    if (this.options.element) document.querySelector('#mapbox')!.append(this.options.element);
    return this;
  };
  remove = () => this.options.element?.remove();
}

const paper = { Map: PaperMap, Marker: PaperMarker, NavigationControl: Object, style: '' } as unknown as MapLibrary;
const dayton = new Restaurant({ id: 1001, name: 'Alder Street', latitude: 39.76, longitude: -84.19 });
const kettering = new Restaurant({ id: 1002, name: 'Mill Road', latitude: 39.69, longitude: -84.17 });
const nowhere = new Restaurant({ id: 1003, name: 'Opening soon' });

describe('the map of the stores', () => {
  let vendor: Type<MapProvider>;
  let library: () => Promise<MapLibrary>;
  let service: MapProviderService;
  const getLocations = vi.fn();

  const pins = () => [...document.querySelectorAll<HTMLElement>('#mapbox button')];
  const enlarged = () =>
    pins()
      .filter(({ style }) => style.width === '100px')
      .map(({ id }) => id);
  // After initMap the service holds its provider and passes calls on at once, so tests can look at
  // the pins without waiting.
  const open = async () => {
    expect(await service.initMap()).toBe(true);
    service.setLocations([dayton, kettering, nowhere]);
    service.focusMap({ lat: 39.7, lng: -84.2 }, 11);
    return PaperMap.all[0];
  };

  beforeEach(() => {
    // Has to come before the service is injected, which reads mapProvider once; with 'radar' it
    // passes setLocations on.
    Object.assign(settingsStore, { mapProvider: 'radar', enhancedMapFeatures: {}, loggerLevels: [] });
    PaperMap.all = [];
    document.body.insertAdjacentHTML('beforeend', '<div id="mapbox"></div>');
    vendor = CustomRadarService;
    library = () => Promise.resolve(paper);
    TestBed.configureTestingModule({
      providers: [
        facadeProviders,
        { provide: QuorvaMapProvider, useValue: () => Promise.resolve(vendor) },
        { provide: MapLibraryLoader, useValue: { load: () => library() } },
      ],
    });
    service = TestBed.inject(MapProviderService);
    getLocations.mockReset().mockResolvedValue(undefined);
    TestBed.inject(AppStateActions).getLocations = getLocations;
  });

  afterEach(() => {
    document.querySelector('#mapbox')?.remove();
    vi.useRealTimers();
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
  });

  it('shows a marker for each store whose place is known, however often it is focused', async () => {
    const map = await open();
    service.focusMap({ lat: 39.7, lng: -84.2 }, 11);
    expect(pins().map((pin) => pin.getAttribute('aria-label'))).toEqual(['Alder Street', 'Mill Road']);
    expect(map.flights).toEqual([]); // nobody asked for one

    service.setLocations([kettering]);
    service.focusMap({ lat: 39.7, lng: -84.2 }, 11);
    expect(pins().map(({ id }) => id)).toEqual(['1002']);
  });

  it('selects the store that is tapped, opens its details, and keeps it while it is listed', async () => {
    const map = await open();
    pins()[1].click();
    expect(enlarged()).toEqual(['1002']);
    expect(map.flights).toEqual([[-84.17, 39.69]]);
    const state = TestBed.inject(AppStateSelectors);
    await vi.waitFor(() => expect(state.snapshot.isOpen).toBe(true));
    expect(state.snapshot.activeDrawerLocation).toBe(kettering);

    service.setLocations([kettering]);
    service.focusMap({ lat: 39.7, lng: -84.2 }, 11);
    expect(enlarged()).toEqual(['1002']);
    // A list without the selected store ends the selection, and listing the store again doesn't
    // bring it back.
    service.setLocations([dayton]);
    service.setLocations([dayton, kettering]);
    service.focusMap({ lat: 39.7, lng: -84.2 }, 11);
    expect(enlarged()).toEqual([]);
    // These are the coordinates of Alder Street, so flying there selects that store.
    service.flyToMyLocation(-84.19, 39.76);
    expect(enlarged()).toEqual(['1001']);
  });

  it('searches where the guest moved the map, once, and not after a flight of its own', async () => {
    vi.useFakeTimers();
    const map = await open();
    map.fire('zoomend', { ownFlight: true });
    await vi.advanceTimersByTimeAsync(2000);
    expect(getLocations).not.toHaveBeenCalled();

    map.center = { lng: 190, lat: 0 }; // dragged across the date line
    map.fire('zoomend');
    map.fire('dragend');
    await vi.advanceTimersByTimeAsync(2000);
    // The upper edge is 150 pixels or 1.5 degrees from the centre, the right edge 200 pixels or 2
    // degrees. At the equator the upper one is nearer, so the radius is 0.9 times about 103.6,
    // some 93 miles.
    const toUpperEdge = milesBetween({ lng: 0, lat: 0 }, { lng: 0, lat: 1.5 });
    expect(getLocations.mock.calls).toEqual([[0, -170, expect.closeTo(0.9 * toUpperEdge, 5)]]);
    // Checks the scale of milesBetween itself, which the expectation above takes for granted.
    expect(toUpperEdge).toBeCloseTo(103.6, 1);
  });

  it('stays on the selected store while the guest zooms, until they drag the map', async () => {
    const map = await open();
    service.onSelectedLocationMarker(1001);
    map.fire('zoomend');
    expect(map.center).toEqual({ lng: -84.19, lat: 39.76 });
    map.center = { lng: -80, lat: 40 };
    // The drag ends the hold on the selected store, so the next zoomend leaves the centre where
    // the guest put it.
    map.fire('dragend');
    map.fire('zoomend');
    expect(map.center).toEqual({ lng: -80, lat: 40 });
    service.unmountMapInstance();
    expect(map.removed).toBe(true);
  });

  it('lets the page go on without a map when the library is missing, and tries again', async () => {
    library = () => Promise.reject(new Error('offline'));
    expect(await service.initMap()).toBe(false);
    // Only the library is missing. The provider has come and keeps the list and the zoom, so the
    // pin appears after the next initMap without a second setLocations.
    service.setLocations([dayton]);
    service.focusMap({ lat: 39.7, lng: -84.2 }, 9);
    expect(service.getZoom()).toBe(9);

    library = () => Promise.resolve(paper);
    expect(await service.initMap()).toBe(true);
    expect(pins().map(({ id }) => id)).toEqual(['1001']);
  });

  // Each row holds a name, the vendor's service, the ends of the addresses it fetches, and the
  // number of pins after open().
  it.each<[string, Type<MapProvider>, string[], number]>([
    ['Mapbox', CustomMapBoxService, ['/mapbox-gl.css', '/mapbox-gl.js'], 2],
    ['Google', GoogleMapProviderService, ['/js?key='], 0],
  ])('fetches what %s needs, and again after a failure', async (_, chosen, files, markers) => {
    vendor = chosen;
    vi.stubGlobal('mapboxgl', paper);
    const fetched: string[] = [];
    let outcome = 'error';
    vi.spyOn(document.head, 'appendChild').mockImplementation((element) => {
      const { href, src } = element as Node & { href?: string; src?: string };
      // Keeps the part from the last slash on: 'a/b/c.css' becomes '/c.css'.
      fetched.push((href ?? src)!.replace(/.*(?=\/)/, ''));
      // Fired a microtask later, so that handlers attached after appending still hear it; outcome
      // is read only then.
      queueMicrotask(() => element.dispatchEvent(new Event(outcome)));
      return element;
    });
    expect(await service.initMap()).toBe(false);
    outcome = 'load';
    await open();
    expect(fetched).toEqual([...files, ...files]);
    expect(pins()).toHaveLength(markers);
  });

  // At zoom 0 the world is 512 pixels wide, so 90 degrees take 128 of them; half the map is 256,
  // which allows one doubling. The place at 10 degrees north would allow more, but the tighter one
  // decides.
  it('comes as near as all places fit', () => {
    const center = { lat: 0, lng: 0 };
    expect(
      zoomToShow(
        [
          { lat: 0, lng: 90 },
          { lat: 10, lng: 0 },
        ],
        center,
        512,
        512,
      ),
    ).toBe(1);
    // At zoom 0, 45 degrees north lies about 72 pixels from the equator, more than half of 128,
    // yet the result doesn't go below 0.
    expect(zoomToShow([{ lat: 45, lng: 0 }], center, 512, 128)).toBe(0);
  });

  it('has a radius for each zoom level where the map has no size', () => {
    const radar = TestBed.inject(Injector).get(CustomRadarService);
    // 1.5 * 2 ** (13 - zoom) gives 1.5, 3, 1536 and about 0.01; the last two are held to 1500 and
    // 0.3. The test window counts as wide.
    expect([13, 12, 3, 20].map((zoom) => radar.getRadiusOnZoom(zoom))).toEqual([1.5, 3, 1500, 0.3]);
  });
});
