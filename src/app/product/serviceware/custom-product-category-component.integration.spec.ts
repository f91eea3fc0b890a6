/*
 * Runs the cutlery check box against a sandbox, with the app's own state actions in between.
 * `openBag` resets the sandbox, fills a bag and renders the category; the tests then click the box
 * and wait until the bag's lines and the box agree. One sandbox serves the whole run, so each test
 * depends on that reset.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { CustomProductCategoryComponent } from './custom-product-category-component';

const GREEN_BEANS = 1001033;
const CUTLERY_PACK = 1001044;

let sandbox: RunningSandbox;

beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

/**
 * The order matters: the category is looked up in the selected menu of the state, which has to be
 * there by then, and the bag is filled before the component first sees it.
 */
async function openBag(products: number[]) {
  await sandbox.reset();
  TestBed.configureTestingModule({ providers: [...facadeProviders, provideTranslateService()] });
  const actions = TestBed.inject(AppStateActions);
  const selectors = TestBed.inject(AppStateSelectors);
  await actions.getLocation(1001);
  await actions.addToBasket(products.map((productid) => ({ productid, quantity: 1, choices: [] })));
  const fixture = TestBed.createComponent(CustomProductCategoryComponent);
  const category = selectors.snapshot.selectedMenu!.categories.find(({ name }) => name!.includes('Cutlery'));
  fixture.componentRef.setInput('category', category);
  fixture.detectChanges();
  // Retries for up to 3 seconds, since the requests and the loading of the entries finish at their
  // own pace. The bag is compared in order, so a product added last must come last.
  const shows = (bag: string[], checked: boolean) =>
    vi.waitFor(() => {
      fixture.detectChanges();
      const box: HTMLInputElement | null = fixture.nativeElement.querySelector('input');
      expect(selectors.snapshot.basket!.products.map(({ name }) => name)).toEqual(bag);
      expect(box?.checked).toBe(checked);
    }, 3000);
  const click = () => fixture.nativeElement.querySelector('input').click();
  return { actions, fixture, shows, click };
}

it('keeps either cutlery or going without in the bag', async () => {
  const { shows, click, actions } = await openBag([GREEN_BEANS]);
  // Nobody clicked yet: the component itself adds the fallback to a bag with neither.
  await shows(['Green Beans', 'No Cutlery'], false);
  click();
  click(); // a double tap
  await shows(['Green Beans', 'Cutlery Pack'], true);
  // Added past the component, which gives a second line of the same product. The next click has to
  // remove both lines before the fallback returns.
  await actions.addToBasket([{ productid: CUTLERY_PACK, quantity: 1, choices: [] }]);
  await shows(['Green Beans', 'Cutlery Pack', 'Cutlery Pack'], true);
  click();
  await shows(['Green Beans', 'No Cutlery'], false);
});

it('adds nothing to a bag that has cutlery, and shows what the bag holds when a change fails', async () => {
  const { shows, click, fixture } = await openBag([GREEN_BEANS, CUTLERY_PACK]);
  await shows(['Green Beans', 'Cutlery Pack'], true);
  await sandbox.fault({ method: 'DELETE', path: '/api/olo/baskets/*/products/*', status: 500 });
  click();
  // The browser unticks the box at once, before the request fails. This proves that the tick seen
  // below was put back and had not simply stayed.
  const box: HTMLInputElement = fixture.nativeElement.querySelector('input');
  expect(box.checked).toBe(false);
  await shows(['Green Beans', 'Cutlery Pack'], true);
});
