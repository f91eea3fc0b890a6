/*
 * Runs an abstract product view through a bare subclass: adding to the bag, being refused, and
 * opening the choices below an option. Each test calls `open`, which builds a form with one group,
 * hands it to the view and runs `ngOnInit` by hand, as no template is rendered. The add, the
 * navigation and the alert are spied, so their recorded calls show where the view led the guest. A
 * test that calls `open` twice resets the TestBed in between, because a module can't be configured
 * again once something was injected from it.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { BasketProduct } from '../../core/models/basket/basket-product';
import { OptionGroup } from '../../core/models/menu/option-group';
import { Product } from '../../core/models/menu/product';
import { Restaurant } from '../../core/models/stores/restaurant';
import { settingsStore } from '../../core/settings/settings-store';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { PopoverService } from '../../ui/popover/popover-service';
import { AvailabilityService } from '../availability/availability-service';
import { type OptionControl, childrenOf } from './form-controls';
import { ProductDetailBase } from './product-detail-base';
import { ProductFormService } from './product-form-service';

@Component({ template: '' })
class ProductView extends ProductDetailBase {
  readonly opened: OptionControl[] = [];
  /**
   * Takes the place of the real dialog and keeps the copy it is given, not the picked control. It
   * resolves at once, which clears `isAdditionalSidesOpen`, so the next pick isn't ignored.
   */
  override async openAdditionalSidesModal(data: OptionControl): Promise<void> {
    this.opened.push(data);
  }
}

const option = (id: number, more = {}) => ({ id, name: `Option ${id}`, ...more });
const dressing = { id: 30, minselects: 0, maxselects: 0, options: [option(31)] };

const dialogs = [ModalController, PopoverController].map((provide) => ({ provide, useValue: {} }));
const providers = [...facadeProviders, provideRouter([]), provideTranslateService(), dialogs];

/**
 * `rule` is spread last into the group and `inputs` last into the view, so both override the
 * defaults here.
 */
function open(rule: object = {}, inputs: Partial<ProductView> = {}) {
  // The settings are shared by all tests; with true here, a new item would lead to the bag instead
  // of the menu.
  Object.assign(settingsStore, { redirectToCartAfterAddItem: false });
  TestBed.configureTestingModule({ providers });
  const goTo = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  const alert = vi.spyOn(TestBed.inject(AppStateActions), 'openAlertModalWith').mockReturnValue();
  const view = TestBed.createComponent(ProductView).componentInstance;
  const categoryProduct = new Product({ id: 1, name: 'Salad' });
  const options = [option(21, { isdefault: true, modifiers: [dressing] }), option(22)];
  const groups = [new OptionGroup({ id: 20, minselects: 0, maxselects: 0, options, ...rule })];
  const productForm = TestBed.inject(ProductFormService).productForm(categoryProduct, groups, true);
  // The inputs must be there before `ngOnInit`, which reads the edited line and the location.
  Object.assign(view, { categoryProduct, productForm, selectedLocation: new Restaurant({ slug: 'elm' }), ...inputs });
  view.ngOnInit();
  const add = vi.spyOn(productForm, 'addToBag').mockResolvedValue(undefined);
  return { view, add, alert, goTo, options: childrenOf(childrenOf(productForm.productFormGroup)[0]) };
}

it('leads the guest on after an add, once for a double tap', async () => {
  const { view, add, goTo } = open();
  // The first call sets `addToBasketBusy` before it first waits, so the second returns at once. A
  // successful add leaves it set, which stops the third call too.
  await Promise.all([view.addToBag(), view.addToBag()]);
  await view.addToBag(); // and while the next page is on its way
  expect([add.mock.calls, goTo.mock.calls]).toEqual([[[false, 'pdp']], [['/location/elm/menu']]]);
  expect(TestBed.inject(AvailabilityService).lastItemAdded).toBe('Salad');
  TestBed.resetTestingModule();

  const edited = open({}, { basketProduct: new BasketProduct({ id: 5 }) });
  await edited.view.addToBag();
  expect(edited.goTo.mock.calls).toEqual([['/order/my-bag']]);
});

it('leaves a guest in peace who has gone on before the add was answered', async () => {
  const { view, goTo } = open();
  const added = view.addToBag();
  // Closes the view's subscriptions while the add is still pending, so `routeUser` shows a notice
  // instead of navigating.
  view.ngOnDestroy();
  const tell = vi.spyOn(TestBed.inject(PopoverService), 'presentPopover').mockResolvedValue();
  await added;
  expect([goTo.mock.calls.length, tell.mock.calls.length]).toEqual([0, 1]);
});

// Of a list, the first entry gives the message. An empty one falls back to the translation key,
// which comes back as it is because no translations are loaded.
it.each([
  [[{ num: 911, message: 'Salad is sold out.' }], 'Salad is sold out.'],
  [{ error: { message: 'Closed' } }, 'Closed'],
  [{}, 'Error.unable_to_find_product'],
])('says why %j was refused, and is free for another try', async (failure, message) => {
  const { view, add, alert, goTo } = open();
  add.mockRejectedValue(failure);
  await view.addToBag();
  expect([alert.mock.calls[0][1], view.addToBasketBusy, goTo.mock.calls]).toEqual([message, null, []]);
});

it('opens the choices below an option when it is picked, or picked already and can not be given up', async () => {
  const optional = open();
  // Option 21 starts selected and its group needs no choice, so this pick only gives it up; the
  // next one opens the dialog.
  await optional.view.openAdditionalSides(optional.options[0]);
  expect([optional.view.opened, optional.options[0].value.selected]).toEqual([[], false]);
  await optional.view.openAdditionalSides(optional.options[0]);
  expect(optional.view.opened.map(({ value }) => [value.id, value.selected])).toEqual([[21, true]]);
  expect(optional.options[0].value.selected).toBe(false); // the dialog writes it back
  await optional.view.openAdditionalSides(optional.options[1]);
  expect(optional.options[1].value.selected).toBe(true);
  TestBed.resetTestingModule();

  // With one choice required and no other option selected, option 21 has to stay, so the same
  // first pick opens its choices.
  const required = open({ minselects: 1 });
  await required.view.openAdditionalSides(required.options[0]);
  expect(required.view.opened.map(({ value }) => value.selected)).toEqual([true]);
});
