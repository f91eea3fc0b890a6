/*
 * Tests the search box through its input field and option list, with the network, the state
 * actions and the finder replaced by fakes. Time is fake too: type() and press() act as the guest,
 * and wait() lets the debounce and pending promises run before it redraws. Results are read from
 * the options, from picked, where a pickup choice lands, and from the locationSearched spy.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { QuorvaLocationService } from '../../api/clients/quorva-location-service';
import { GeocodeResult } from '../../core/models/places/geocode-result';
import { PlacePrediction } from '../../core/models/places/place-prediction';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { EventStateActions } from '../../core/state/event-state-actions';
import { LocationStateActions } from '../../core/state/location-state-actions';
import { FinderService } from '../begin-order/finder-service';
import { CustomLocationSearchComponent } from './custom-location-search-component';

const place = (address: string) =>
  new PlacePrediction({ formattedAddress: address, geometry: { coordinates: [-83, 40] }, provider: 'radar' });

describe('CustomLocationSearchComponent', () => {
  // Taken before a test changes the settings; afterEach puts these values back.
  const before = { ...settingsStore };
  const placesSearch = vi.fn();
  const geocodeSearch = vi.fn();
  const locationSearched = vi.fn();
  let picked: BehaviorSubject<GeocodeResult | null>;
  let fixture: ComponentFixture<CustomLocationSearchComponent>;
  let box: CustomLocationSearchComponent;

  const input = () => fixture.nativeElement.querySelector('input') as HTMLInputElement;
  const options = () => [...fixture.nativeElement.querySelectorAll('[role=option]')] as HTMLElement[];
  const wait = async (milliseconds = 1000) => {
    await vi.advanceTimersByTimeAsync(milliseconds);
    // Has to come before detectChanges, which would skip an OnPush view that nothing has marked.
    fixture.changeDetectorRef.markForCheck();
    fixture.detectChanges();
  };
  const type = (text: string) => {
    input().value = text;
    input().dispatchEvent(new Event('input'));
  };
  const press = (key: string) => {
    input().dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
    fixture.detectChanges();
  };

  beforeEach(() => {
    // Removes answers left by the last test, so the default for placesSearch has to be set after
    // it.
    vi.resetAllMocks();
    vi.useFakeTimers();
    Object.assign(settingsStore, { loggerLevels: [], locationSearchDebounce: 1000, canadianCode: 'CA' });
    // 'Linden' brings the places 'La', 'Lb' and 'Lc'.
    placesSearch.mockImplementation(async (text: string) => ['a', 'b', 'c'].map((end) => place(text[0] + end)));
    picked = new BehaviorSubject<GeocodeResult | null>(null);
    // One subject serves under both names, so what the component writes to the source can be read
    // from picked.
    const finder = {
      position: new BehaviorSubject(null),
      selectedGeolocationPosition: picked,
      selectedGeolocationPositionSource: picked,
    };
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: AppStateActions, useValue: { setSearchLocation: vi.fn().mockResolvedValue({}) } },
        { provide: EventStateActions, useValue: { locationSearched } },
        { provide: FinderService, useValue: finder },
        { provide: LocationStateActions, useValue: { requestFlyToLocation: vi.fn() } },
        { provide: QuorvaLocationService, useValue: { placesSearch, geocodeSearch } },
      ],
    });
    fixture = TestBed.createComponent(CustomLocationSearchComponent);
    box = fixture.componentInstance;
    Element.prototype.scrollIntoView ??= () => undefined;
    fixture.detectChanges();
  });
  afterEach(() => {
    vi.useRealTimers();
    Object.assign(settingsStore, before);
  });

  it('asks once for a burst of typing, and hands on what the keyboard picks', async () => {
    type('Day');
    // Half of the debounce of 1000 ms, so 'Day' is never asked for; the one request carries
    // 'Linden' with the countries added.
    await wait(500);
    type('Linden');
    await wait();
    expect(placesSearch.mock.calls.map(([text]) => text)).toEqual(['Linden&country=US,CA']);
    // With no option active, ArrowUp goes to the last of the three, index 2.
    press('ArrowUp');
    expect(input().getAttribute('aria-activedescendant')).toBe('location-search-option-2');
    press('ArrowDown');
    press('Enter');
    expect(picked.value).toBe((box.selected as PlacePrediction).geocodeResponse);
    expect(locationSearched.mock.calls[0][0]).toMatchObject({ term: box.searchStringValue, orderType: 'pickup' });
    expect(options()).toEqual([]);
  });

  it('goes on after a failed search, and shows nothing over a cleared field', async () => {
    // Fails one request only; the next text must still be searched, so the failure may not end the
    // component's listening.
    placesSearch.mockRejectedValueOnce(new Error());
    type('Dayton');
    await wait();
    expect(box.searching).toBe(false);
    type('Linden');
    await wait();
    expect(options()).toHaveLength(3);
    type('Union');
    // Clears the field while the debounce for 'Union' is still running; no list may open
    // afterwards.
    box.clearSearch();
    await wait();
    expect(options()).toEqual([]);
    expect(box.searching).toBe(false);
  });

  it('leaves a delivery address to its host', async () => {
    const chosen = vi.fn();
    box.currentTab = 'delivery';
    box.selectedDeliveryAddress.subscribe(chosen);
    type('Linden');
    await wait();
    options()[0].click();
    expect(chosen).toHaveBeenCalledWith(box.selected);
    expect(picked.value).toBeNull();
  });

  it('picks the first place for a text, each time it is set, or asks the geocoder', async () => {
    // The same text is set twice: a setter that ignored an unchanged value would leave the count
    // at 1.
    for (const times of [1, 2]) {
      box.searchFirst = 'Linden';
      await wait(0);
      expect(locationSearched).toHaveBeenCalledTimes(times);
    }
    const found = new GeocodeResult({ latitude: 40, longitude: -83 });
    // From here on each places request fails, so the pick can come only from the geocoder.
    placesSearch.mockRejectedValue(new Error());
    geocodeSearch.mockResolvedValue([found]);
    box.searchFirst = 'Union Depot';
    await wait(0);
    expect(picked.value).toBe(found);
  });

  it('asks the geocoder also when no answer comes', async () => {
    const found = new GeocodeResult({ latitude: 40, longitude: -83 });
    // This promise never settles, so only a time limit can lead on to the geocoder. It has to pass
    // within 20 seconds, and lookUp must be null afterwards.
    placesSearch.mockReturnValue(new Promise(() => undefined));
    geocodeSearch.mockResolvedValue([found]);
    box.searchFirst = 'Union Depot';
    await wait(20_000);
    expect([picked.value, box.lookUp]).toEqual([found, null]);
  });
});
