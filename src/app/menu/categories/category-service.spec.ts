import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Menu } from '../../core/models/menu';
import { LocalAppStateActions } from '../../core/state/local-app-state-actions';
import { StateDispatcher } from '../../core/state/state-dispatcher';
import { provideAppStore } from '../../core/state/store/provide-app-store';
import { CategoryService } from './category-service';

it('lists what guests may see, in the order that the state names', () => {
  TestBed.configureTestingModule({ providers: [provideAppStore(), provideRouter([])] });
  const service = TestBed.inject(CategoryService);
  const listed = () => service.categories$.value.map(({ name }) => name);
  const hidden = [{ key: 'display', value: 'hidden' }];
  const products = [{ id: 1, name: 'One' }];

  service.setCategories(true);
  expect(listed()).toEqual([]); // the menu is on its way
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

  TestBed.inject(LocalAppStateActions).setCategoryOrder(['drinks', 'sides']);
  expect(listed()).toEqual(['Drinks', 'Sides', 'Burgers', 'Both']);
});
