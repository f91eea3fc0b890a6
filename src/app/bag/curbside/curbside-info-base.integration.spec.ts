/*
 * Runs the curbside form against a running sandbox store, through one order from empty answers to
 * a closed dialog. The steps build on each other: a submit with a required answer missing, one
 * that the store refuses, one that succeeds, and at last leaving without saving. After each, the
 * dialog's dismissal or the basket shows the outcome.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { customFieldsComplete } from '../../core/flows/guards/curbside-fields-guard';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { CurbsideInfoComponent } from './curbside-info-component';

const HARBOR_STREET = 1002;
const MASHED_POTATOES = 1002032;

let sandbox: RunningSandbox;
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

it('closes as done only when the store has every answer about the car', async () => {
  await sandbox.reset();
  const dismiss = vi.fn().mockResolvedValue(true);
  TestBed.configureTestingModule({
    providers: [...facadeProviders, provideTranslateService(), { provide: ModalController, useValue: { dismiss } }],
  });
  const actions = TestBed.inject(AppStateActions);
  const basket = () => TestBed.inject(AppStateSelectors).snapshot.basket!;
  const held = async () => {
    // Reads the store's own record, not the app's snapshot, and turns empty strings into null so
    // that both kinds of unanswered field compare alike.
    const { customfields } = await sandbox.record('basket', basket().id!);
    return customfields.map(({ value }: { value: string | null }) => value || null);
  };
  await actions.getLocation(HARBOR_STREET);
  await actions.addToBasket([{ productid: MASHED_POTATOES, quantity: 1, choices: [] }]);
  await actions.makeCurbside();

  const fixture = TestBed.createComponent(CurbsideInfoComponent);
  // The first detection runs ngOnInit, which builds the form from the basket, so the curbside
  // basket has to exist by now.
  fixture.detectChanges();
  const dialog = fixture.componentInstance;
  await dialog.submit();
  expect(dialog.getControl(21, dialog.curbsideForm!)).toMatchObject({ dirty: true, errors: { required: true } });
  expect(dismiss).not.toHaveBeenCalled();

  dialog.curbsideForm!.patchValue({ '21Curb': 'Wagon', '22Curb': 'Green' });
  await sandbox.fault({ path: '/api/olo/baskets/*/customfields', status: 503 });
  await dialog.submit();
  expect(dismiss).not.toHaveBeenCalled();
  expect(dialog.refusal).toBeTruthy();
  expect(customFieldsComplete(basket())).toBe(false);

  // The typed answers survived the refusal, so the same form goes out again without another patch.
  await dialog.submit();
  expect(dismiss).toHaveBeenLastCalledWith(true);
  expect(await held()).toEqual(['Wagon', 'Green', null]);
  expect(customFieldsComplete(basket())).toBe(true);

  await dialog.dismissModal(); // one question is still open
  // dismissModal looks at every custom field, required or not, so the third one, still empty, is
  // enough to turn the order back to pickup.
  expect(basket().deliverymode).toBe('pickup');
  expect(dismiss).toHaveBeenLastCalledWith(false);
});
