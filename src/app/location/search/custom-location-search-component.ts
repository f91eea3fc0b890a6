import { Component, type ElementRef, EventEmitter, Input, type OnInit, Output, ViewChild, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type Observable, catchError, from, of, switchMap, timer } from 'rxjs';
import { settingsStore } from '../../core/settings/settings-store';
import { LocationStateActions } from '../../core/state/location-state-actions';
import { BusyDirective } from '../../ui/busy/busy-directive';
import { SvgIconComponent } from '../../ui/icon/svg-icon-component';
import { type FoundPlace, LocationSearchBase } from './location-search-base';

const OPTION_ID = 'location-search-option-';

/** The field in which guests say where they are, with its suggestions. */
@Component({
  selector: 'app-custom-location-search',
  imports: [BusyDirective, SvgIconComponent, TranslatePipe],
  templateUrl: './custom-location-search-component.html',
  styleUrl: './custom-location-search-component.scss',
  host: { '(keydown)': 'handleKeyboardEvent($event)' },
})
export class CustomLocationSearchComponent extends LocationSearchBase implements OnInit {
  private readonly locationStateActions = inject(LocationStateActions);

  /** What the guest types; empty when they clear the field. */
  // eslint-disable-next-line @angular-eslint/no-output-on-prefix -- the finder's pages know it by this name
  @Output() readonly onSearchChange = new EventEmitter<string>();
  /** Picked on the delivery tab; null when the field is cleared. */
  @Output() readonly selectedDeliveryAddress = new EventEmitter<FoundPlace | null>();

  /** Absent before the first search, and after a text was emptied. */
  searchResults?: FoundPlace[];
  /** The suggestion that the arrow keys have reached. */
  listboxSelectedIndex: number | null = null;

  /** The suggestion is picked by touch. */
  protected isTouched = false;
  /** The geocoder could not be asked, which says nothing about the text. */
  protected searchFailed = false;

  @ViewChild('input') private input?: ElementRef<HTMLInputElement>;

  @Input() override set searchValue(text: string | null | undefined) {
    super.searchValue = text;
    this.input?.nativeElement.focus();
  }

  /** The suggestions show. */
  get isOpen(): boolean {
    return !!this.searchResults?.length && !this.selected;
  }

  /** Guests who see no suggestions would take the stores below for their results. */
  protected get foundNothing(): boolean {
    return !this.searching && !this.selected && !!this.searchStringValue && this.searchResults?.length === 0;
  }

  get listboxActiveDescendantId(): string | null {
    return this.isOpen && this.listboxSelectedIndex !== null ? OPTION_ID + this.listboxSelectedIndex : null;
  }

  /** The label is empty then. */
  get searchInputAriaLabelOverride(): string | null {
    return this.picksDeliveryAddress && this.searchStringValue ? 'Delivery address' : null;
  }

  get label(): string {
    if (this.currentTab !== 'delivery') return this.selected ? 'Showing results for' : 'Search for a location';
    return this.searchInputAriaLabelOverride ? '' : 'Enter your Delivery Address';
  }

  /** The host begins a delivery to the address, once the guest has seen that it can be reached. */
  protected get picksDeliveryAddress(): boolean {
    return this.currentTab === 'delivery' && !this.isGlobalMenu;
  }

  override ngOnInit(): void {
    super.ngOnInit();
    this.subscriptions.add(
      this.pendingText.pipe(switchMap((text) => this.suggestions(text))).subscribe((places) => {
        this.searching = false;
        this.searchResults = places;
        this.listboxSelectedIndex = null;
        this.changeDetectorRef.markForCheck();
      }),
    );
  }

  /** The guest has typed. Text and pick are one thing, so the place picked before is dropped. */
  locationSearch(): void {
    const text = this.searchStringValue?.trim() ?? '';
    this.selected = null;
    this.searching = !!text;
    this.searchResults = [];
    this.listboxSelectedIndex = null;
    this.pendingText.next(text && `${text}&country=US,${settingsStore.canadianCode}`); // the client reads the countries from it
    this.onSearchChange.emit(text);
  }

  /** For the host: drops text and pick, and ends the search that is under way. */
  empty(): void {
    this.searchStringValue = '';
    this.selected = null;
    this.lookUp = null;
    this.pendingText.next(''); // suggestions still on their way would open over the empty field
  }

  clearSearch(): void {
    this.empty();
    this.onSearchChange.emit('');
    this.selectedDeliveryAddress.emit(null);
    this.input?.nativeElement.focus(); // the button is gone
  }

  onSelectItem(place: FoundPlace): void {
    this.listboxSelectedIndex = null;
    if (this.isTouched) this.input?.nativeElement.blur(); // the phone's keyboard closes
    this.isTouched = false;
    if (settingsStore.enhancedMapFeatures) this.locationStateActions.requestFlyToLocation(true);
    if (!this.picksDeliveryAddress) {
      this.selectItem(place);
      return;
    }
    this.selected = place;
    this.searchStringValue = place.address;
    this.selectedDeliveryAddress.emit(place);
  }

  handleKeyboardEvent(event: KeyboardEvent): void {
    if (!this.isOpen) {
      const isInField = (event.target as HTMLElement).id === 'locationSearch';
      if (event.key === 'Enter' && isInField) event.preventDefault(); // it would submit the host's form
      return;
    }
    const places = this.searchResults!;
    const active = this.listboxSelectedIndex;
    switch (event.key) {
      case 'ArrowDown':
        event.preventDefault();
        this.activate(active === null ? 0 : (active + 1) % places.length);
        break;
      case 'ArrowUp':
        event.preventDefault();
        this.activate((active || places.length) - 1);
        break;
      case 'Enter':
        event.preventDefault();
        if (active !== null) this.onSelectItem(places[active]);
        this.listboxSelectedIndex = null;
        break;
      case 'Escape':
        event.stopPropagation(); // a dialog around the field stays open
        this.listboxSelectedIndex = null;
        this.searchResults = undefined;
        break;
    }
  }

  /** The field keeps the focus, so that the list stays open until the click arrives. */
  onResultOptionMousedown(event: MouseEvent): void {
    event.preventDefault();
  }

  private activate(index: number): void {
    this.listboxSelectedIndex = index;
    document.getElementById(OPTION_ID + index)?.scrollIntoView({ block: 'nearest' });
  }

  /** After a while without another text. A newer text makes this one's answer void. */
  private suggestions(text?: string): Observable<FoundPlace[] | undefined> {
    this.searchFailed = false;
    if (!text) return of(undefined);
    return timer(settingsStore.locationSearchDebounce ?? 1000).pipe(
      switchMap(() => from(this.placesFor(text))),
      catchError((failure: unknown) => {
        this.loggerService.error('no suggestions', failure);
        this.searchFailed = true;
        return of([]);
      }),
    );
  }

  private placesFor(text: string): Promise<FoundPlace[]> {
    const { sessionToken, latitude, longitude, regionOnly, addressTypes } = this;
    return this.quorvaLocationService.placesSearch(text, sessionToken, latitude, longitude, regionOnly, addressTypes);
  }
}
