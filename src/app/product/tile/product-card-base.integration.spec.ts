import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { findProductByProperty } from '../../core/models/menu/menu-search';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { CustomDefaultProductCardComponent } from './custom-default-product-card-component';

let sandbox: RunningSandbox;
const navigateByUrl = vi.fn().mockResolvedValue(true);

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

/** Clicks a suggestion on a page until it has led somewhere or changed the bag. */
async function clickSuggestion(name: string, { url = '/order/my-bag', clicks = 1, refused = false } = {}) {
  await sandbox.reset();
  navigateByUrl.mockClear();
  const router = { url, navigateByUrl };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [...facadeProviders, provideTranslateService(), { provide: Router, useValue: router }],
  });
  const actions = TestBed.inject(AppStateActions);
  // The snapshot is read only after the store has loaded, since the product is looked up in its
  // menu.
  const { snapshot } = await actions.getLocation(1001).then(() => TestBed.inject(AppStateSelectors));
  const product = findProductByProperty('name', name, snapshot.selectedMenu)!;
  // Has to precede ngOnInit, which builds the product's form from these modifiers.
  product.modifiers = await actions.getModifiers(snapshot.selectedLocation!, product, false);
  if (refused) await sandbox.fault({ path: '/api/olo/baskets/*/products/batch', status: 400, num: 911 });
  const tile = TestBed.createComponent(CustomDefaultProductCardComponent).componentInstance;
  Object.assign(tile, { product, link: ['/location', 'x', product.slug], location: snapshot.selectedLocation });
  // ngOnInit prepares suggestions only, so this is set first; it is called by hand because no
  // change detection runs here.
  tile.crosssell = true;
  tile.ngOnInit();
  // Each click is awaited, as a second one during an adding would be ignored.
  for (let click = 0; click < clicks; click++) await tile.addToBag();
  const bag = TestBed.inject(AppStateSelectors).snapshot.basket?.products.map((line) => line.name) ?? [];
  return [bag, navigateByUrl.mock.calls.map(([address]) => address)];
}

it('adds a suggestion at once when its defaults will do, and opens it otherwise', async () => {
  expect(await clickSuggestion('French Fries')).toEqual([['French Fries'], []]);
  expect(await clickSuggestion('French Fries', { url: '/menu' })).toEqual([['French Fries'], ['/order/my-bag']]);
  expect(await clickSuggestion('Vanilla Shake')).toEqual([[], ['/location/x/vanilla-shake?isupsell=true']]);
  // The refused first click opens the plain address and clears isAddable. The second therefore
  // goes through openProduct, which appends the upsell mark.
  expect(await clickSuggestion('French Fries', { refused: true, clicks: 2 })).toEqual([
    [],
    ['/location/x/french-fries', '/location/x/french-fries?isupsell=true'],
  ]);
});
