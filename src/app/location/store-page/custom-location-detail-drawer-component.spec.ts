/*
 * Checks where the keyboard focus goes when the drawer opens and closes, and how the two state
 * flags join. Each test draws the real component beside a hand-made input and card, then switches
 * the flags through the injected state actions. Fake timers step over the delays with which the
 * component moves the focus, so they must be in place before a test opens the drawer.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { Restaurant } from '../../core/models/stores/restaurant';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { CustomLocationDetailDrawerComponent } from './custom-location-detail-drawer-component';

const store = new Restaurant({ id: 7, name: 'Alder Street', streetaddress: '482 Alder Street', city: 'Dayton' });

describe('the drawer with the details of a store', () => {
  // The component only returns the focus to a button whose width and height are above 0, and a DOM
  // without layout reports 0 for both.
  const size = vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get');
  const height = vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get');
  let host: HTMLElement;

  /** A card as the finder page draws it, and the drawer beside it. */
  function draw() {
    TestBed.configureTestingModule({ providers: [...facadeProviders, provideTranslateService()] });
    const fixture = TestBed.createComponent(CustomLocationDetailDrawerComponent);
    fixture.componentRef.setInput('location', store);
    fixture.detectChanges();
    host = document.createElement('div');
    host.innerHTML = `<input><p id="Box_7"><button aria-controls="location-details-slideout">Alder Street</button></p>`;
    // Both must hang in the document: detached elements can't take the focus, and the card's
    // button is looked up from there.
    document.body.append(host, fixture.nativeElement);
    host.querySelector('input')!.focus();
    const [actions, local] = [TestBed.inject(AppStateActions), TestBed.inject(LocalAppStateActions)];
    return { drawer: fixture.componentInstance, actions, local, fixture };
  }
  // A dispatched Tab moves no focus by itself, so a prevented default shows that the panel has
  // taken the key over.
  const press = (shiftKey = false) => {
    const event = new KeyboardEvent('keydown', { key: 'Tab', shiftKey, bubbles: true, cancelable: true });
    document.activeElement!.dispatchEvent(event);
    return event.defaultPrevented;
  };
  const focused = () => document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent;

  beforeEach(() => {
    vi.useFakeTimers();
    size.mockReturnValue(10);
    height.mockReturnValue(10);
  });
  afterEach(() => {
    host.remove();
    vi.useRealTimers();
  });
  afterAll(() => vi.restoreAllMocks());

  it('keeps the focus while either flag is set, and hands it back to the card', () => {
    const { drawer, actions, local, fixture } = draw();
    expect(press()).toBe(false);
    local.setLocationDrawerReturnFocusLocationId(7);
    local.setLocationDrawerState(true);
    actions.toggleLocationDrawer(true);
    fixture.detectChanges();
    vi.advanceTimersByTime(100);
    expect(focused()).toBe('Close location details for 482 Alder Street, Dayton');
    expect(press(true)).toBe(true);
    expect(focused()).not.toContain('Close');
    expect(press()).toBe(true);
    expect(focused()).toContain('Close');

    // One flag falls while the other is still up, so the drawer has to stay open.
    actions.toggleLocationDrawer(false);
    expect(drawer.locationDrawerIsOpen).toBe(true);
    local.setLocationDrawerState(false);
    expect(drawer.locationDrawerIsOpen).toBe(false);
    vi.advanceTimersByTime(300);
    expect(focused()).toBe('Alder Street');
  });

  it('gives the focus back to where it was when the card is gone', () => {
    const { local } = draw();
    // No card bears the id 8, so the tries at 0, 50, 150 and 300 ms find no button, and the last
    // falls back to the input.
    local.setLocationDrawerReturnFocusLocationId(8);
    local.setLocationDrawerState(true);
    vi.advanceTimersByTime(100);
    local.setLocationDrawerState(false);
    vi.advanceTimersByTime(300);
    expect(document.activeElement?.tagName).toBe('INPUT');
  });
});
