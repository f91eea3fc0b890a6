import { Component } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { MapContainer } from '../../core/models/enumerations';
import type { GeocodeResult } from '../../core/models/places/geocode-result';
import type { Restaurant } from '../../core/models/stores/restaurant';
import { DialogHeadComponent } from '../../ui/dialog/dialog-head-component';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { CustomLocationCardComponent } from '../cards/custom-location-card-component';
import { CustomLocationSearchComponent } from '../search/custom-location-search-component';
import { type DevicePosition, browserHasPosition, browserPosition, positionFailureKey } from './device-position';
import { FinderMessageComponent } from './finder-message-component';
import { LocationFinderPageBase } from './location-finder-page-base';

/** For a list of stores, a position of the last minute will do. */
const LATELY: PositionOptions = { enableHighAccuracy: true, timeout: 10_000, maximumAge: 60_000 };

/** The dialog in which guests choose their favourite store. It closes with the store, or with false. */
@Component({
  selector: 'app-custom-lightweight-location-finder',
  imports: [
    CustomLocationCardComponent,
    CustomLocationSearchComponent,
    DialogHeadComponent,
    FinderMessageComponent,
    ReactiveFormsModule,
    SvgIconComponent,
  ],
  templateUrl: './custom-lightweight-location-finder-component.html',
  styleUrl: './custom-lightweight-location-finder-component.scss',
  host: { class: 'dialog' },
})
export class CustomLightweightLocationFinderComponent extends LocationFinderPageBase {
  readonly mapboxModalContainer = MapContainer.modal;
  override searchForm = new FormGroup({ search: new FormControl<string | null>('', Validators.required) });

  constructor() {
    super();
    this.unmountMapInstance(true); // of an earlier opening, whose place is gone
  }

  /** The address of the page below says nothing about this dialog, so the base's steps are left out. */
  override ionViewWillEnter(): void {
    this.searchTerm = '';
  }

  /** Lists the stores around the guest. A position that comes after they have searched elsewhere is too late. */
  override async useMyLocation(): Promise<void> {
    this.useMyLocationErrorMessage = '';
    if (!browserHasPosition()) return;
    const visit = this.subscriptions;
    this.clearSearchBox();
    let position: DevicePosition;
    try {
      position = await browserPosition(LATELY);
    } catch (failure) {
      this.useMyLocationErrorMessage = this.text(positionFailureKey((failure as { code?: unknown }).code));
      return;
    }
    if (visit.closed || this.searchBox?.searchStringValue) return;
    await this.beginSearch(position.coords.latitude, position.coords.longitude);
    this.finderService.positionSource.next(position);
  }

  /** Favourites are the same for every way to order. */
  override async selectedLocationResult(place?: GeocodeResult | null): Promise<void> {
    if (!place) return;
    this.finderService.takePick();
    await this.search(() => this.appStateActions.setSearchLocation(place));
  }

  override clearSearchBox(): void {
    this.locations = null;
    this.searchTerm = '';
  }

  override useThisLocation(store: Restaurant): void {
    this.unmountMapInstance(true);
    super.useThisLocation(store);
  }

  async dismissModal(result?: Restaurant | false): Promise<void> {
    this.unmountMapInstance(true);
    await this.modalController.dismiss(result).catch(() => false); // it is closed already
  }
}
