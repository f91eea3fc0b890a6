/*
 * Runs the coupon box against a sandbox server, with the modal controller and the analytics log
 * replaced. One test takes a code through its life: missing, refused, applied, dropped from the
 * basket, applied again, kept by a failed removal and finally removed. Each step starts from the
 * state that the one before left, so their order matters.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { facadeProviders } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { Basket } from '../../core/models/basket/basket';
import { AppStateActions } from '../../core/state/actions/app-state-actions';
import { AppStateSelectors } from '../../core/state/app-state-selectors';
import { CustomAnalyticsService } from '../../shell/services/analytics/custom-analytics-service';
import { CustomPromosRewardsComponent } from './custom-promos-rewards-component';

const CHILI = { productid: 1_001_027, quantity: 3, choices: [] };
const COUPON = '/api/olo/baskets/*/coupon';

let sandbox: RunningSandbox;
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

it('takes one code after a refused one, and shows it until the store has let it go', async () => {
  await sandbox.reset();
  const dialogs = { provide: ModalController, useValue: {} };
  TestBed.configureTestingModule({
    providers: [...facadeProviders, provideRouter([]), provideTranslateService(), dialogs],
  });
  const logEvent = vi.spyOn(TestBed.inject(CustomAnalyticsService), 'logEvent').mockReturnValue();
  const actions = TestBed.inject(AppStateActions);
  const state = () => TestBed.inject(AppStateSelectors).snapshot;
  // The store and a first line are in place before the component is created, because it takes over
  // the current basket when it starts.
  await actions.getLocation(1001);
  await actions.addToBasket([CHILI]);

  const fixture = TestBed.createComponent(CustomPromosRewardsComponent);
  fixture.autoDetectChanges();
  await fixture.whenStable();
  const box: HTMLElement = fixture.nativeElement;
  const field = () => box.querySelector('input')!;
  // Without a code it only presses the button, which is how an applied coupon is removed. Setting
  // the value alone wouldn't reach Angular, so the input event is sent too.
  const press = async (code?: string) => {
    if (code !== undefined) {
      field().value = code;
      field().dispatchEvent(new Event('input'));
    }
    box.querySelector('button')!.click();
    // The click returns before the request has ended; the flag going back to false shows that it
    // has.
    await vi.waitFor(() => expect(fixture.componentInstance.saving).toBe(false));
    await fixture.whenStable();
  };

  await press('');
  expect(box.querySelector('[role=alert]')!.textContent).toContain('Error.please_enter_coupon_code');
  // A missing code is refused in the browser, without a request.
  expect(await sandbox.requests('PUT', COUPON)).toEqual([]);
  await press('NOPE');
  // The refused code stays in the field, to be corrected.
  expect([field().value, field().getAttribute('aria-invalid')]).toEqual(['NOPE', 'true']);

  await press(' save5 ');
  // The field now shows the code as the basket has it, not as it was typed with spaces and small
  // letters.
  expect([field().value, field().disabled, state().basket!.coupondiscount]).toEqual(['SAVE5', true, 5]);
  actions.setBasket(new Basket({ ...state().basket!, coupon: null })); // as a reopened order comes
  await fixture.whenStable();
  expect(field().value).toBe('');
  await press('SAVE5');

  // The fault meets one request only: the first press fails and leaves the coupon in place, the
  // second gets through.
  await sandbox.fault({ method: 'DELETE', path: COUPON, status: 503 });
  await press();
  expect([field().value, state().alertContent?.title]).toEqual(['SAVE5', 'Common.Labels.Alert']);
  await press();
  expect([field().value, field().disabled, state().basket!.coupon]).toEqual(['', false, null]);
  // The coupon has already left the basket by now, so the event has to carry the code from before
  // the removal.
  expect(logEvent.mock.lastCall![0]).toMatchObject({ event: 'discount_remove', discount_id: 'SAVE5' });
});
