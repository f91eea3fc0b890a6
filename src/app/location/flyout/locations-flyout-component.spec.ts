/*
 * Tests how the flyout opens, takes a picked address and closes again, with the component's
 * template emptied and the finder's order calls replaced by mocks. A test calls ngOnInit first,
 * which subscribes to the flag in the local state; show() then sets that flag, and the component
 * decides from it whether it counts as open. Whether an order began is read from the setupBasket
 * mock. Timers are faked, so zero-delay steps run when a test advances the clock.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { QuorvaMapProvider } from '../../core/contracts/tokens';
import { GeocodeResult } from '../../core/models/places/geocode-result';
import { ParsedAddress } from '../../core/models/places/parsed-address';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { LocalAppStateSelectors } from '../../core/state/local-app-state-selectors';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { FinderService } from '../begin-order/finder-service';
import { LocationsFlyoutComponent } from './locations-flyout-component';

/**
 * Whole enough to deliver to; a result with coordinates alone sets errorIncompleteDeliveryAddress
 * instead.
 */
const home = new GeocodeResult({
  latitude: 40,
  longitude: -83,
  parsedAddress: new ParsedAddress({
    number: '12',
    street: '12 Juniper Lane',
    city: 'Linden Grove',
    state: 'OH',
    postal: '43091',
  }),
});

describe('the flyout over the chain-wide menu', () => {
  const finder = { setupBasket: vi.fn(), basketAttempt: vi.fn(), getGeoCode: vi.fn() };
  let flyout: LocationsFlyoutComponent;
  let page: HTMLElement;

  // Reads the flag in the state, not the component's own isOpen. The two differ under a hidden
  // page, where the flag is true and the flyout stays shut.
  const isOpen = () => TestBed.inject(LocalAppStateSelectors).snapshot.showLocationsFlyout;
  const show = () => TestBed.inject(LocalAppStateActions).setShowLocationsFlyout(true);

  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [
        ...facadeProviders,
        provideRouter([{ path: 'bag', children: [] }]),
        { provide: ModalController, useValue: {} },
        provideTranslateService(),
        { provide: QuorvaMapProvider, useValue: () => Promise.reject(new Error('no map')) },
      ],
    });
    // Without a template there is no search box, so setting searchTerm merely stores the text and
    // looks nothing up.
    TestBed.overrideComponent(LocationsFlyoutComponent, { set: { template: '', imports: [] } });
    // Puts the mocks on the injected instance itself, so its other members stay as they are.
    Object.assign(TestBed.inject(FinderService), finder);
    finder.setupBasket.mockReset().mockResolvedValue({ locations: [], address: {} });
    const fixture = TestBed.createComponent(LocationsFlyoutComponent);
    // Stands for the page around the flyout, whose ancestors are searched for ion-page-hidden.
    page = document.createElement('div');
    page.append(fixture.nativeElement);
    document.body.append(page);
    flyout = fixture.componentInstance;
  });
  afterEach(() => {
    page.remove();
    vi.useRealTimers();
  });

  it('begins a delivery with a place picked in it, once, and closes', async () => {
    flyout.ngOnInit();
    flyout.currentTab = 'delivery';
    await flyout.selectedLocationResult(home);
    expect(finder.setupBasket).not.toHaveBeenCalled(); // picked on the finder page

    show();
    flyout.searchTerm = '12 Juniper Lane';
    await flyout.selectedLocationResult(home);
    expect(finder.setupBasket).toHaveBeenCalledOnce();
    expect(isOpen()).toBe(false);
    expect(flyout.searchTerm).toBe(''); // the next opening would order there again
  });

  it('forgets an address that was pressed when it closes', () => {
    flyout.ngOnInit();
    show();
    flyout.searchTerm = '12 Juniper Lane'; // its look-up has failed, or takes long
    flyout.closeFlyout();
    expect(flyout.searchTerm).toBe('');
  });

  it('shows that an order begins until it has begun, whatever is searched or picked meanwhile', async () => {
    let begun!: () => void;
    // Keeps the order pending until begun() is called, so that the steps between fall into the
    // wait.
    finder.basketAttempt.mockReturnValueOnce(new Promise<void>((resolve) => (begun = resolve)));
    flyout.ngOnInit();
    flyout.currentTab = 'delivery';
    show();
    await vi.advanceTimersByTimeAsync(0);
    const order = flyout.selectedLocationResult(home);
    await vi.advanceTimersByTimeAsync(0);

    TestBed.inject(StateDispatcher).dispatch('SEARCH_LOCATIONS', []);
    await flyout.setupBasket(home);
    expect(finder.setupBasket).toHaveBeenCalledOnce();
    // While awaitsOrder is set, setLoading turns loading off but leaves loadingPromise pending,
    // hence false and true.
    expect([flyout.loading, !!flyout.loadingPromise]).toEqual([false, true]);
    begun();
    await order;
    expect(flyout.loadingPromise).toBeNull();
  });

  it('asks where the guest is once it opens, not with the page around it', async () => {
    const ask = vi.spyOn(flyout, 'checkLocationAccessEnabled').mockResolvedValue(false);
    flyout.ngOnInit();
    await vi.advanceTimersByTimeAsync(100);
    expect(ask).not.toHaveBeenCalled();
    show();
    // showFlyout starts firstSearch without awaiting it; advancing by zero lets the mocked answer
    // arrive.
    await vi.advanceTimersByTimeAsync(0);
    expect(flyout.locationAccessEnabled).toBe(false);
  });

  it('stays open for an address that is not whole, and closes when the guest goes elsewhere', async () => {
    flyout.ngOnInit();
    flyout.currentTab = 'delivery';
    show();
    // The flyout reads the error flag right after calling the base method, before awaiting it, so
    // the flag has to be set synchronously.
    await flyout.selectedLocationResult(new GeocodeResult({ latitude: 40, longitude: -83 }));
    expect(flyout.errorIncompleteDeliveryAddress).toBe(true);
    expect(isOpen()).toBe(true);
    await TestBed.inject(Router).navigateByUrl('/bag');
    expect(isOpen()).toBe(false);
  });

  it('leaves the opening to the page that the guest sees', async () => {
    // Set before show(), because the class is looked up when the flag changes.
    page.className = 'ion-page-hidden';
    flyout.ngOnInit();
    flyout.currentTab = 'delivery';
    show();
    await flyout.selectedLocationResult(home);
    expect(finder.setupBasket).not.toHaveBeenCalled();
  });
});
