/*
 * Checks the site footer in two halves that share one set of providers: where its links lead, and
 * when a page shows it at all. The first half puts a basket in the store, renders the deferred
 * content and clicks, then reads what reached the faked dialog opener or `window.open`. The second
 * sets the window's width, and mostly the address too, before it builds a page around the
 * directive, since the outcome depends on both.
 */
import { Component } from '@angular/core';
import { type ComponentFixture, DeferBlockState, TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { Basket } from '../../core/models/basket/basket';
import { environment } from '../../core/settings/environment';
import { EventStateSelectors } from '../../core/state/event-state-selectors';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { DialogOpener } from '../dialog/dialog-opener';
import { CustomFooterComponent } from './custom-footer-component';
import { ShowFooterDirective } from './show-footer-directive';

const open = vi.fn();
/**
 * Resolves to a dismissal without an answer. The unused parameter gives the recorded calls their
 * type, so that `componentProps` can be read from them.
 */
const openDialog = vi.fn(async (_options: { componentProps: object }) => ({}));

beforeEach(() => {
  vi.stubGlobal('open', open);
  localStorage.clear();
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      provideAppStore(),
      { provide: DialogOpener, useValue: { open: openDialog } },
      { provide: Platform, useValue: { is: () => false } },
    ],
  });
});

afterEach(() => {
  vi.unstubAllGlobals();
  // Forgets the recorded calls but keeps what the mocks do; otherwise the `lastCall` of one row
  // would decide the next.
  vi.clearAllMocks();
  history.replaceState(null, '', '/');
});

describe('The site footer', () => {
  const bag = new Basket({ id: 'b1', products: [{ id: 1 }] });
  // The same id as the bag but no products: from the catering site this leads straight to the
  // menu's address, without a dialog.
  const restored = new Basket({ id: 'b1', products: [] });

  it.each([
    ['catering', bag, { isCateringMenu: true }, 'because your bag has items'],
    ['catering', restored, [`${environment.mealTimeMenubaseUrl}/menu`, '_self'], 'regular menu website'],
    ['ordering', bag, undefined, 'on this site'],
  ])('leads to the regular menu from the %s site', async (host, basket, expected, label) => {
    vi.stubGlobal('location', new URL(`http://${host}.localhost/location/elm-catering/menu`)); // a repeated order leads there
    await TestBed.configureTestingModule({ imports: [CustomFooterComponent] }).compileComponents();
    const fixture = TestBed.createComponent(CustomFooterComponent);
    TestBed.inject(StateDispatcher).dispatch('SET_BASKET', basket);
    const [content] = await fixture.getDeferBlocks();
    // Nothing scrolls here, so the block that waits for the viewport is brought to its loaded
    // state directly.
    await content.render(DeferBlockState.Complete);
    const [menu, catering, , ...brandPages] = fixture.nativeElement.querySelectorAll('nav a');
    const [about, rewards] = brandPages.map((link: HTMLAnchorElement) => link.getAttribute('href'));
    expect([about, rewards]).toEqual([`${environment.baseUrl}/about`, `${environment.baseUrl}/rewards`]);

    expect(menu.getAttribute('aria-label')).toContain(label);
    const site = host === 'ordering' ? '' : environment.mealTimeMenubaseUrl;
    expect(menu.getAttribute('href')).toBe(`${site}/menu`); // for a new tab
    menu.click();
    // Only the row with items in the bag opens a dialog, which may come some time after the click.
    if (label.includes('bag')) await vi.waitFor(() => expect(openDialog).toHaveBeenCalled());
    // The dialog's props count if it was opened, else the address and target given to
    // `window.open`. On the ordering site neither is called, so undefined meets undefined.
    expect(openDialog.mock.lastCall?.[0].componentProps ?? open.mock.lastCall?.slice(0, 2)).toEqual(expected);

    catering.click();
    expect(TestBed.inject(EventStateSelectors).snapshot.genericTrackingEvent?.params).toEqual({
      entry_location: 'Footer - Catering Menu',
    });
  });
});

describe('A page shows its footer', () => {
  @Component({
    imports: [ShowFooterDirective],
    template: '<footer *appShowFooter="wanted; logicOperator: operator"></footer>',
  })
  class Page {
    wanted = true;
    operator = 'AND';
  }

  let fixture: ComponentFixture<Page>;
  // Exactly one: two wide sizes in a row, 1440 and then 1300, must not add a second footer.
  const shown = () => fixture.nativeElement.querySelectorAll('footer').length === 1;
  const resize = (width: number) => {
    vi.stubGlobal('innerWidth', width);
    window.dispatchEvent(new Event('resize'));
  };

  // 1025 pixels count as wide, 1024 don't. With AND, a narrow window still shows the footer on
  // /account/login, but not once a query follows; with OR, a wide window is enough though `wanted`
  // is false.
  it.each([
    [1025, '/menu', true, 'AND', true],
    [1025, '/menu', false, 'AND', false],
    [1024, '/menu', true, 'AND', false],
    [1024, '/account/login', true, 'AND', true],
    [1024, '/account/login?next=bag', true, 'AND', false],
    [1025, '/menu', false, 'OR', true],
    [1024, '/menu', false, 'OR', false],
  ])('at %i px on %s, wanted: %s (%s): %s', async (width, address, wanted, operator, expected) => {
    vi.stubGlobal('innerWidth', width);
    await TestBed.inject(Router).navigateByUrl(address);
    fixture = TestBed.createComponent(Page);
    Object.assign(fixture.componentInstance, { wanted, operator });
    fixture.detectChanges();
    expect(shown()).toBe(expected);
  });

  it('while the window is wide enough', () => {
    vi.stubGlobal('innerWidth', 1440);
    fixture = TestBed.createComponent(Page);
    fixture.detectChanges();
    resize(800);
    expect(shown()).toBe(false);
    resize(1440);
    resize(1300);
    expect(shown()).toBe(true);
  });
});
