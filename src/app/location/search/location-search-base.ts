import {
  ChangeDetectorRef,
  Directive,
  EventEmitter,
  Input,
  type OnDestroy,
  type OnInit,
  Output,
  inject,
} from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, Subscription, filter } from 'rxjs';
import { type MapBounds, QuorvaLocationService } from '../../api/clients/quorva-location-service';
import type { MapPoint } from '../../core/contracts/map-provider';
import { NoticeService } from '../../core/flows/notice-service';
import { GeocodeResult } from '../../core/models/places/geocode-result';
import { LocationSearchedEvent } from '../../core/models/events/location-searched-event';
import type { PlacePrediction } from '../../core/models/places/place-prediction';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { EventStateActions } from '../../core/state/event-state-actions';
import { inTime } from '../../core/util/in-time';
import { LoggerService } from '../../core/util/logger-service';
import { FinderService } from '../begin-order/finder-service';
import type { DevicePosition } from '../finder/device-position';

/** How long a guest waits for each answer, since a delivery's look-up covers the page. */
const PATIENCE = 15_000;
const TOO_SLOW = new Error(`No answer within ${PATIENCE} ms`);

/** What the guest may pick: a suggestion, or a place that a geocoder has found. */
export type FoundPlace = PlacePrediction | GeocodeResult;

/** Finds the place that a guest types, and hands it to the finder. */
@Directive()
export abstract class LocationSearchBase implements OnInit, OnDestroy {
  protected readonly appStateActions = inject(AppStateActions);
  protected readonly eventStateActions = inject(EventStateActions);
  protected readonly finderService = inject(FinderService);
  protected readonly noticeService = inject(NoticeService);
  protected readonly quorvaLocationService = inject(QuorvaLocationService);
  protected readonly translateService = inject(TranslateService);
  protected readonly changeDetectorRef = inject(ChangeDetectorRef);
  protected readonly loggerService = inject(LoggerService).for('LocationSearch');

  /** "carryout", "delivery" or "waitlist". */
  @Input() currentTab = 'carryout';
  /** Cities, states and postal codes in place of street addresses. */
  @Input() regionOnly = false;
  @Input() addressTypes: string[] = [];
  @Input() mapBounds?: MapBounds | null;
  /** Places near here come first while the guest's own position is unknown. */
  @Input() mapCenter?: MapPoint | null;
  /** The box stands on the chain-wide menu, where a delivery address is picked like any other place. */
  @Input() isGlobalMenu = false;

  /** A text to go on typing at. The texts count each time they are set, also when they are the same as before. */
  @Input() set searchValue(text: string | null | undefined) {
    this.pendingText.next(text ?? '');
  }

  /** To suggest places for, although the field stays as it is. */
  @Input() set defaultValue(text: string | null | undefined) {
    this.pendingText.next(text ?? '');
  }

  /** To search at once; the first place found is picked. */
  @Input() set searchFirst(text: string | null | undefined) {
    this.pendingText.next(text ?? '');
    const lookUp = text ? Promise.resolve().then(() => this.searchFirstResult()) : null; // once the other inputs are set, too
    this.lookUp = lookUp;
    void lookUp?.finally(() => {
      if (this.lookUp === lookUp) this.lookUp = null;
      this.changeDetectorRef.markForCheck();
    });
  }

  /** Why the first place couldn't be looked up; null when it could. */
  @Output() readonly failure = new EventEmitter<unknown>();

  searchStringValue?: string;
  selected: FoundPlace | null = null;
  /** A typed search waits for its answer. */
  searching = false;
  /** Pending while the first place for a text is being looked up. */
  lookUp: Promise<void> | null = null;
  myLocation: DevicePosition | null = null;

  /** Every text to be searched goes through here. */
  protected readonly pendingText = new BehaviorSubject<string | undefined>(undefined);
  protected readonly subscriptions = new Subscription();
  /** Geocoders count the suggestions for one place, and the look-up of the one picked, as a single session. */
  protected sessionToken = newToken();
  /** The last pick, and the text for which it was made unseen; none for a pick of the guest's own. */
  private lastPick?: { place: GeocodeResult | null; text?: string };

  get latitude(): number | undefined {
    return this.myLocation?.coords.latitude ?? this.mapCenter?.lat;
  }

  get longitude(): number | undefined {
    return this.myLocation?.coords.longitude ?? this.mapCenter?.lng;
  }

  ngOnInit(): void {
    const { position, selectedGeolocationPosition } = this.finderService;
    this.subscriptions.add(position.subscribe((found) => (this.myLocation = found)));
    const places = selectedGeolocationPosition.pipe(filter(Boolean));
    this.subscriptions.add(places.subscribe((place) => void this.setSearchLocation(place)));
  }

  ngOnDestroy(): void {
    this.subscriptions.unsubscribe();
  }

  newSession(): void {
    this.sessionToken = newToken();
  }

  /** Shows the stores near a place. */
  async setSearchLocation(place: GeocodeResult): Promise<void> {
    await this.appStateActions
      .setSearchLocation(place)
      .catch((failure: unknown) => this.loggerService.warn('no stores for the place', failure)); // the state holds it
  }

  /** Hands a place to whoever shows stores or begins orders. */
  selectItem(place: FoundPlace, lookedUp?: string): void {
    this.searching = false; // for a text that the place has replaced
    this.selected = place;
    this.searchStringValue = place.address;
    this.dispatchLocationSearchEvent(place.address);
    if (place instanceof GeocodeResult) this.publish(place, lookedUp);
    else if (place.geocodeResponse) this.publish(place.geocodeResponse, lookedUp);
    else void this.publishDetails(place, lookedUp);
  }

  dispatchLocationSearchEvent(address?: string): void {
    const isDelivery = this.currentTab.includes('delivery');
    const event = { term: isDelivery ? 'delivery' : address, orderType: isDelivery ? 'delivery' : 'pickup' };
    this.eventStateActions.locationSearched(new LocationSearchedEvent(event));
  }

  /** Whether the place is what the box found for this text of its host, and no pick of the guest's own. */
  wasFoundFor(text: string, place: GeocodeResult): boolean {
    return this.lastPick?.place === place && this.lastPick.text === text;
  }

  /** Picks the first place found for the pending text; tells the guest when there is none. */
  async searchFirstResult(): Promise<void> {
    const text = this.pendingText.value ?? '';
    let found: FoundPlace[] = [];
    let hasFailed = false;
    try {
      const { sessionToken, latitude, longitude } = this;
      const places = this.quorvaLocationService.placesSearch(text, sessionToken, latitude, longitude);
      found = await inTime(places, PATIENCE, TOO_SLOW);
      this.failure.emit(null);
    } catch (failure) {
      hasFailed = true;
      this.failure.emit(failure);
    }
    try {
      if (!found.length)
        found = await inTime(this.quorvaLocationService.geocodeSearch(text, this.mapBounds), PATIENCE, TOO_SLOW);
    } catch (failure) {
      hasFailed = true;
      this.loggerService.error('place not found', failure);
    }
    if (this.subscriptions.closed || text !== (this.pendingText.value ?? '')) return;
    if (found.length) this.selectItem(found[0], text);
    else this.tell(hasFailed ? 'Location.lookup_failed' : 'Location.place_not_found');
  }

  /** Some suggestions come without their position. */
  private async publishDetails(place: PlacePrediction, lookedUp?: string): Promise<void> {
    const details = this.quorvaLocationService.placesDetail(place.place_id!, this.sessionToken);
    this.newSession();
    const found = await details.catch((failure: unknown) => {
      this.loggerService.error('no position for the place', failure);
      return null;
    });
    const isOutdated = this.subscriptions.closed || this.selected !== place;
    if (isOutdated) return;
    this.publish(found, lookedUp);
    if (!found) this.tell('Location.lookup_failed');
  }

  private tell(key: string): void {
    this.noticeService.somethingWrong(this.translateService.instant(key));
  }

  private publish(place: GeocodeResult | null, text?: string): void {
    this.lastPick = { place, text };
    this.finderService.selectedGeolocationPositionSource.next(place);
  }
}

function newToken(): string {
  return Math.random().toString(36).slice(2);
}
