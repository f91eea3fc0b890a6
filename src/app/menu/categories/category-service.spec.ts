/*
 * Checks the category list twice: first as data, from a menu in the state to a flat and ordered
 * list, then in a real dialog whose buttons lead to a category. The first test needs only the
 * store and a router, the second also the interface kit.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { Menu } from '../../core/models/menu/menu';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { CategoryService } from './category-service';

it('lists what guests may see, in the order that the state names', () => {
  TestBed.configureTestingModule({ providers: [provideAppStore(), provideRouter([])] });
  const service = TestBed.inject(CategoryService);
  const listed = () => service.categories$.value.map(({ name }) => name);
  const hidden = [{ key: 'display', value: 'hidden' }];
  const products = [{ id: 1, name: 'One' }];

  service.setCategories(true);
  expect(listed()).toEqual([]); // the menu is on its way
  // Group has no products of its own, so its children replace it. Both has some, so it stands for
  // itself and Below is left out. Staff meals carries no mark, but goes with its hidden parent.
  const menu = new Menu({
    categories: [
      {
        id: 1,
        name: 'Group',
        categories: [
          { id: 2, name: 'Burgers', products },
          { id: 3, name: 'Sides', products },
        ],
      },
      { id: 4, name: 'Both', products, categories: [{ id: 5, name: 'Below', products }] },
      { id: 6, name: 'Cutlery', products, metadata: hidden },
      { id: 7, name: 'Staff', metadata: hidden, categories: [{ id: 8, name: 'Staff meals', products }] },
      { id: 9, name: 'Drinks', products },
    ],
  });
  TestBed.inject(StateDispatcher).dispatch('SET_GLOBAL_MENU', menu);
  expect(listed()).toEqual(['Burgers', 'Sides', 'Both', 'Drinks']);

  // The order names slugs and takes effect without another `setCategories`. Drinks ranks 0 and
  // Sides 1; Burgers and Both share rank 2 and keep their menu order.
  TestBed.inject(LocalAppStateActions).setCategoryOrder(['drinks', 'sides']);
  expect(listed()).toEqual(['Drinks', 'Sides', 'Burgers', 'Both']);
});

it('offers all categories in a dialog, and leads to one', async () => {
  TestBed.configureTestingModule({
    providers: [provideAppStore(), provideInterfaceKit(), provideRouter([{ path: '**', children: [] }])],
  });
  // Ionic puts its overlays into the `ion-app` element, so the dialog is looked for there.
  const app = document.body.appendChild(document.createElement('ion-app'));
  const service = TestBed.inject(CategoryService);
  service.categories$.next(new Menu({ categories: [{ id: 1, name: 'Burgers' }] }).categories);

  void service.showAllCategoriesModal();
  const find = (label: string) =>
    [...app.querySelectorAll<HTMLElement>('ion-modal button')].find(({ textContent }) => textContent?.trim() === label);
  await vi.waitFor(() => expect(find('View full menu')).toBeDefined(), 5000);
  find('Burgers')!.click();
  // The dialog closes only after the navigation has ended, so the address can be checked right
  // afterwards.
  await vi.waitFor(() => expect(app.querySelector('ion-modal')).toBeNull(), 5000);
  expect(TestBed.inject(Router).url).toBe('/menu/burgers');
  app.remove();
});
