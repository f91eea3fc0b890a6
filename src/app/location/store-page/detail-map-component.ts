/*
 * Draws a map of one store into the template's div and pins the store on it. Once the view exists,
 * the map library is loaded asynchronously, the map is drawn, and the pin follows when the map
 * reports that it has loaded. The destroyed flag and the stored map instance tie this chain to the
 * component's life: teardown removes a map that is already there, and the flag stops one from
 * being drawn later. A load that fails ends as a logged warning.
 */
import type { ElementRef } from '@angular/core';
import {
  type AfterViewInit,
  Component,
  Injector,
  Input,
  NgZone,
  type OnDestroy,
  ViewChild,
  inject,
} from '@angular/core';
import type { Map as VendorMap } from 'maplibre-gl';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { LoggerService } from '../../core/util/logger-service';
import type { MapLibrary } from '../map/map-library';
import { type LngLat, drawStillMap, loadStillMapLibrary, pinOn } from '../map/still-map';

const DETAIL_MAP_ZOOM = 16;

/** A still map around one store. Where the library can't be had, its place stays empty. */
@Component({
  selector: 'app-detail-map',
  // As a picture, it has nothing to press; the library would add links.
  template: '<div #ground inert></div>',
  styleUrl: './detail-map-component.scss',
  host: {
    id: 'location-detail-map',
    role: 'img',
    '[attr.aria-label]': "'Map showing the location of ' + location.storename",
  },
})
export class DetailMapComponent implements AfterViewInit, OnDestroy {
  private readonly injector = inject(Injector);
  private readonly ngZone = inject(NgZone);
  private readonly loggerService = inject(LoggerService).for('DetailMapComponent');

  @Input({ required: true }) location!: Restaurant;

  @ViewChild('ground', { static: true }) private readonly ground!: ElementRef<HTMLElement>;

  detailMapInstance: VendorMap | null = null;
  isComponentDestroyed = false;

  ngAfterViewInit(): void {
    this.initDetailMap().catch((failure) => this.loggerService.warn('no map of the store', failure));
  }

  ngOnDestroy(): void {
    this.isComponentDestroyed = true;
    this.tearDownDetailMap();
  }

  async initDetailMap(): Promise<void> {
    const library = await loadStillMapLibrary(this.injector);
    // The component may be gone by the time the library arrives. ngOnDestroy has then already run,
    // so a map drawn from here on would have nobody to remove it.
    if (this.isComponentDestroyed) return;
    // Longitude comes first, the reverse of the order in which coordinates are usually spoken.
    const center: LngLat = [this.location.longitude!, this.location.latitude!];
    // Keeps the map's timers and events from setting off Angular's change detection.
    this.ngZone.runOutsideAngular(() => {
      const map = drawStillMap(library, this.ground.nativeElement, { center, zoom: DETAIL_MAP_ZOOM });
      this.detailMapInstance = map;
      map.once('load', () => this.addDetailMarker(library, map, center));
    });
  }

  addDetailMarker(library: MapLibrary, map: VendorMap, center: LngLat): void {
    pinOn(library, map, center, this.createDetailMarkerElement());
  }

  createDetailMarkerElement(): HTMLElement {
    const { isMobileApp, mapDropletImageMobile, mapDropletImageDesktop } = settingsStore;
    const element = document.createElement('div');
    element.id = `detail-map-pin-${this.location.id}`;
    Object.assign(element.style, {
      width: '50px',
      height: '80px',
      background: `url("${isMobileApp ? mapDropletImageMobile : mapDropletImageDesktop}") 0 0 / 50px no-repeat`,
    });
    return element;
  }

  tearDownDetailMap(): void {
    // Does nothing where no map was drawn, and clearing the field makes a second call harmless.
    this.detailMapInstance?.remove();
    this.detailMapInstance = null;
  }
}
