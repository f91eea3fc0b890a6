/*
 * Runs TipService against a running sandbox and checks the tip in its stored basket record, from
 * the default through a chosen percentage to a typed amount. The steps build on one another: each
 * adds food to the same basket, and the reload at the end restores what they left.
 */
import { openApp } from '../../../testing/facade-providers';
import { RunningSandbox } from '../../../testing/running-sandbox';
import { TestBed } from '@angular/core/testing';
import { DeliveryAddress } from '../../core/models/places/delivery-address';
import { TipService } from './tip-service';

const CHILI = { productid: 1_001_027, quantity: 1, choices: [] };
const HOME = new DeliveryAddress({
  streetaddress: '12 Elm Street',
  city: 'Linden Grove',
  state: 'OH',
  zipcode: '43091',
});

let sandbox: RunningSandbox;
beforeAll(async () => (sandbox = await RunningSandbox.start()));
afterAll(() => sandbox.stop());

it('tips by default, follows the subtotal with a percentage, and keeps a typed amount, even after a reload', async () => {
  await sandbox.reset();
  const { actions, selectors } = openApp();
  const tipService = TestBed.inject(TipService);
  await actions.getLocation(1001);
  await actions.makeDispatch(Object.assign(HOME, { latitude: 40.06, longitude: -82.94, phonenumber: '6145550199' }));
  const { id } = selectors.snapshot.basket!;
  // The service sends a tip only after the basket has changed, so this polls for up to five
  // seconds. Percentages are worked out from the record's own subtotal, and the check above zero
  // keeps an empty basket from passing.
  const expectTip = (share: number | null, amount?: number) =>
    vi.waitFor(async () => {
      const { subtotal, tip } = await sandbox.record('basket', id!);
      expect(tip).toBe(share === null ? amount : tipService.percentage(share, subtotal));
      expect(tip).toBeGreaterThan(0);
    }, 5000);

  await actions.addToBasket([CHILI]);
  await expectTip(15);
  await tipService.setTipIndex(1, false);
  await actions.addToBasket([CHILI]);
  await expectTip(18);

  // Rounded to 4.13 and sent without an index, so a new subtotal has no percentage to recalculate.
  await tipService.setValue('4.126', false);
  await actions.addToBasket([CHILI]);
  await expectTip(null, 4.13);

  const reloaded = openApp(); // the bag looks empty until it is read
  // Injected for its constructor, which sets up the watching that could alter a restored tip.
  TestBed.inject(TipService);
  await reloaded.actions.refreshBasket();
  expect(reloaded.selectors.snapshot.basket!.tip).toBe(4.13);
  await expectTip(null, 4.13);
});
