/*
 * Runs MenuPageBase in a small component against a running sandbox. Each test calls `open`, which
 * waits until store and menu have settled, and then drives the page through its form, its DOM or
 * the state. Faults must be set before `open`, because the menu is read while the page opens.
 */
import { Component, inject } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { FormBuilder } from '@angular/forms';
import { ActivatedRoute, Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { facadeProviders } from '../../testing/facade-providers';
import { RunningSandbox } from '../../testing/running-sandbox';
import { Basket } from '../core/models/basket/basket';
import type { Product } from '../core/models/menu/product';
import { Restaurant } from '../core/models/stores/restaurant';
import { StateDispatcher } from '../core/state/state-dispatcher';
import { provideInterfaceKit } from '../shell/start/interface-kit';
import { MenuPageBase } from './menu-page-base';

@Component({
  template: `
    <button type="button" class="sidebar-toggle-btn" (click)="toggleSidebarMenu()">Filter</button>
    <main></main>
  `,
})
class MenuWithSearch extends MenuPageBase {
  /**
   * Without this the base has no form builder, makes no search form and ignores search terms.
   */
  protected override readonly fb = inject(FormBuilder);
  protected override eventPlace = () => ({ name: this.selectedLocation?.name, order: {} });
}

let sandbox: RunningSandbox;
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());
beforeEach(() => sandbox.reset());

async function open(): Promise<ComponentFixture<MenuWithSearch>> {
  const route = { params: of({ slug: 'linden-grove' }), queryParams: of({}) };
  TestBed.configureTestingModule({
    providers: [
      ...facadeProviders,
      provideInterfaceKit(),
      provideTranslateService(),
      { provide: ActivatedRoute, useValue: route },
    ],
  });
  const fixture = TestBed.createComponent(MenuWithSearch);
  fixture.detectChanges();
  const { componentInstance: page } = fixture;
  // A menu can be previewed while the store is still loading, so a menu alone doesn't prove that
  // the page has settled.
  await vi.waitFor(() => expect(page.selectedMenu && !page.retrievingLocation).toBe(true), 5000); // not just a first look
  return fixture;
}

it('searches the whole menu by category, and the selected category alone', async () => {
  const { componentInstance: page } = await open();
  const search = async (term: string) => {
    page.searchFilterForm!.setValue({ term });
    // Raised at once, ahead of the 700 ms debounce that delays the search itself.
    expect(page.productSearchInProgress).toBe(true);
    await vi.waitFor(() => expect(page.productSearchInProgress).toBe(false), 5000);
    return page.productSearchResults;
  };
  // With no category selected the answer is grouped, one list for each category.
  const groups = (await search('burger')) as Product[][];
  expect(groups.length).toBeGreaterThan(1);
  expect(groups[0].length).toBeGreaterThanOrEqual(groups[1].length);

  // From here the answer is a flat list. The term has to change as well, from "burger" to
  // "burgers": an unchanged one is dropped and would start no search.
  page.selectedCategory = groups[1][0].category!;
  expect(await search('burgers')).toEqual(page.stripProds('burgers', page.selectedCategory));
  expect(await search('')).toBeNull();
});

it('closes the sidebar with a click anywhere else', async () => {
  const { componentInstance: page, nativeElement } = await open();
  // The page listens on the document, which clicks reach only from attached elements.
  document.body.append(nativeElement);
  const [toggle, main] = nativeElement.children;
  // This click bubbles to the document too, but the page ignores clicks from within the toggle
  // button, so the sidebar stays open.
  toggle.click();
  expect(page.isSidebarMenuActive).toBe(true);
  main.click();
  expect(page.isSidebarMenuActive).toBe(false);
});

it('moves to the restaurant to which another tab has taken the bag, as soon as that is read', async () => {
  await open();
  const router = TestBed.inject(Router);
  // The page follows a moved bag only while the router is at exactly this address, and the test
  // never navigates there.
  vi.spyOn(router, 'url', 'get').mockReturnValue('/location/linden-grove/menu');
  const navigate = vi.spyOn(router, 'navigateByUrl').mockResolvedValue(true);
  const moved = { id: 'b', vendorid: 1002, restaurant: new Restaurant({ id: 1002, slug: 'harbor-street' }) };
  const show = (bag: object) => TestBed.inject(StateDispatcher).dispatch('SET_BASKET', new Basket(bag));
  // The bag's store changes here, but its lines are unread, so the page only remembers the move.
  show({ ...moved, linesUnread: true });
  expect(navigate).not.toHaveBeenCalled();
  // Both bags have vendorid 1002, so this step shows no change of store; the remembered move is
  // what triggers the navigation.
  show(moved);
  expect(navigate).toHaveBeenCalledExactlyOnceWith('/location/harbor-street/menu', { replaceUrl: true });
});

it('holds the chain-wide menu when the store has none', async () => {
  await sandbox.fault({
    path: '/api/olo/restaurants/1001/menu',
    times: null,
    merge: { categories: [], singleusecategories: [] },
  });
  const { componentInstance: page } = await open();
  expect(page.selectedMenu!.categories).toEqual([]);
  // The chain-wide menu is requested only after the empty one is shown, so it needs a wait of its
  // own.
  await vi.waitFor(() => expect(page.globalMenu?.categories.length).toBeGreaterThan(0), 5000);
});
