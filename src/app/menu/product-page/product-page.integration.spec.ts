/*
 * Tests the product page of a store together with its state and services, against a sandbox that
 * answers the API's requests. One sandbox serves the whole run and is reset before each test. A
 * test may first plan a fault or fill a bag; it then calls `open`, which builds and enters the
 * page, and waits for the load. After that it looks at the form, the price, the spied router or
 * the sandbox's own records.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { ActivatedRoute, Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { facadeProviders, openApp } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { MetadataEntry } from '../../core/models/menu/metadata-entry';
import { DeliveryAddress } from '../../core/models/places/delivery-address';
import { ProductService } from '../../core/services/product-service';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { childrenOf } from '../../product/form/form-controls';
import { provideInterfaceKit } from '../../shell/start/interface-kit';
import { CustomLocationProductComponent } from './custom-location-product-component';
import { groupsToMend } from '../../product/form/invalid-groups';

let sandbox: RunningSandbox;
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());
beforeEach(() => sandbox.reset());

interface Visit {
  page: CustomLocationProductComponent;
  fixture: ComponentFixture<CustomLocationProductComponent>;
  actions: AppStateActions;
  /** What the guest was asked; `answer` is what they press. */
  asked: ReturnType<typeof vi.fn>;
  navigate: ReturnType<typeof vi.fn>;
}

/** The page without its view: what it loads, and where it leads. */
function open(address: string, answer = false, slug = 'linden-grove'): Visit {
  // A third part names a line of the bag. With two parts, as in 'burgers/classic-burger',
  // `basketProductId` is undefined, and spreading that adds no key, so the route lacks the
  // parameter altogether.
  const [category, product, basketProductId] = address.split('/');
  const params = { slug, category, product, ...(basketProductId && { basketProductId }) };
  // Throws away the injector of an earlier `open` or `openApp`. A second call within one test
  // therefore acts like a reload: services and the state they hold in memory start anew.
  TestBed.resetTestingModule()
    .configureTestingModule({
      providers: [
        ...facadeProviders,
        provideInterfaceKit(),
        provideTranslateService(),
        { provide: ActivatedRoute, useValue: { params: of(params), queryParams: of({}) } },
      ],
    })
    .overrideComponent(CustomLocationProductComponent, { set: { template: '', imports: [] } });
  // The spies go in before the component exists, because creating and entering the page may
  // already call them.
  const actions = TestBed.inject(AppStateActions);
  const asked = vi.spyOn(actions, 'ask').mockResolvedValue(answer) as never;
  const navigate = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true) as never;
  const fixture = TestBed.createComponent(CustomLocationProductComponent);
  fixture.detectChanges();
  // No Ionic outlet is at work here to call this lifecycle hook, so the test does.
  fixture.componentInstance.ionViewWillEnter();
  return { page: fixture.componentInstance, fixture, actions, asked, navigate };
}

it('ends the busy overlay and asks the guest when the options do not come, then tries again', async () => {
  await sandbox.fault({ path: '/api/olo/products/*/modifiers', status: 500, times: 1 });
  const { page, asked } = open('burgers/classic-burger', true);
  // Kept in a variable because trying again may put a new promise in `loadBusy`. This first one
  // has to settle although its load failed, or the overlay would stay.
  const busy = page.loadBusy;
  await busy;
  expect(asked).toHaveBeenCalledOnce();
  // The fault was good for one request, so the second try gets its options.
  await vi.waitFor(() => expect(page.productForm).not.toBeNull(), 5000);
  await page.loadBusy;
  expect(page.cost).toBe(6.49);
});

it('leads to the menu when it has no such category, also after a second look', async () => {
  const { navigate } = open('no-such-category/classic-burger');
  await vi.waitFor(() => expect(navigate).toHaveBeenCalledWith(['/location', 'linden-grove', 'menu']), 5000);
  // One request for the first load and one for the second look; a third would mean that the page
  // keeps asking.
  expect(await sandbox.requests('GET', '/api/olo/restaurants/1001/menu')).toHaveLength(2);
});

it("changes a line of the bag after a reload, when the bag's lines are not known yet", async () => {
  const first = open('desserts/fudge-brownie');
  await first.page.loadBusy;
  await first.page.productForm!.addToBag();
  const [line] = TestBed.inject(AppStateSelectors).snapshot.basket!.products;
  first.fixture.destroy();

  // The new injector starts without the bag's lines, so the page has to get them before it can
  // find `line.id`.
  const { page } = open(`desserts/fudge-brownie/${line.id}`);
  await page.loadBusy;
  expect(page.basketProduct?.id).toBe(line.id);
});

it('leaves the bag whole when it could not move to the store of the product, and leads back to it', async () => {
  const { actions, selectors } = openApp();
  await actions.getLocation('harbor-street');
  const { selectedMenu, selectedLocation } = selectors.snapshot;
  const water = ProductService.findProductByProperty('slug', 'iced-green-tea', selectedMenu)!;
  await actions.addToBasket([{ productid: water.id, quantity: 2, choices: [] }], selectedLocation);

  await sandbox.fault({ path: '/api/olo/baskets/*/transfer', status: 503 });
  const { page, asked } = open('burgers/classic-burger');
  // `open` returns before any awaited step of the load can go on, so this spy is still in time for
  // the way back.
  const left = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  await page.loadBusy;
  expect(asked).toHaveBeenCalledOnce();
  await vi.waitFor(() => expect(left).toHaveBeenCalledWith('/location/harbor-street/menu'));
  const { id } = TestBed.inject(AppStateSelectors).snapshot.basket!;
  // Read from the sandbox, not from the page's state. Two pieces of one product make one line,
  // hence a length of 1.
  expect((await sandbox.record('basket', id!)).products).toHaveLength(1);
});

it('finds the choice that is missing below a group that is in order', async () => {
  const { page } = open('combo-meals/turkey-club-combo');
  await page.loadBusy;
  const form = page.productForm!;
  const [, sides, drinks] = childrenOf(form.productFormGroup);
  const choose = (name: string, group = sides) =>
    childrenOf(group)
      .find(({ value }) => value.name === name)!
      .patchValue({ selected: true });
  // The salad settles the sides but brings a group of its own, in which nothing is chosen yet.
  choose('Side Salad');
  choose('Lemonade', drinks);
  expect(form.isAddable()).toBe(false);
  const missing = groupsToMend(form, childrenOf(form.productFormGroup));
  expect(missing.map(({ description }) => description)).toEqual(['Dressing']);
});

it("takes the prices of deliveries over once the guest wants one, and leaves the guest's choices alone", async () => {
  const { page, actions } = open('burgers/classic-burger', false, 'cedar-heights');
  await page.loadBusy;
  const [bun, , , extras] = childrenOf(page.productForm!.productFormGroup);
  const option = (group: typeof bun, name: string) => childrenOf(group).find(({ value }) => value.name === name)!;
  option(bun, 'Wheat Bun').patchValue({ selected: true });
  option(extras, 'Bacon').patchValue({ selected: true });
  // Waits until the choices are in the price. Read too soon, `cost` could be that of the bare
  // product, and the comparison below would start from a wrong number.
  await vi.waitFor(() => expect(page.cost).toBeGreaterThan(page.categoryProduct!.cost!));
  const { cost } = page;

  const home = { streetaddress: '7 Aspen Road', city: 'Cedar Heights', state: 'CO', zipcode: '80699' };
  await actions.makeDelivery(new DeliveryAddress({ ...home, latitude: 39.771, longitude: -105.044 }));
  // One decimal digit allows a difference below 0.05: a cost of 8.00 has to become 8.80, give or
  // take that much.
  await vi.waitFor(() => expect(page.cost).toBeCloseTo(cost * 1.1, 1), 4000);
  expect([option(bun, 'Wheat Bun'), option(extras, 'Bacon')].every(({ value }) => value.selected)).toBe(true);
});

it('shows a product in the usual way when its menu names a layout and a form that we do not know', async () => {
  const { page } = open('burgers/classic-burger');
  await page.loadBusy;
  page.categoryProduct!.metadata = ['pdp-layout', 'pdp-form'].map(
    (key) => new MetadataEntry({ key, value: 'carousel' }),
  );
  // The load is over by now, so the page has to be told to read the changed metadata.
  page.setInnerMode();
  expect([page.pdpLayout, page.pdpFormType]).toEqual(['product_image_right', 'default']);
});
