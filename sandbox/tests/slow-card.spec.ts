/*
 * Submits two baskets that hold the same reward, directly against the rules without a server, and
 * lets the second overtake the first while its card is still being charged.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { newBasket } from '../rules/baskets.ts';
import { guestByEmail } from '../rules/guests.ts';
import { submit } from '../rules/submission.ts';
import { basketRecord } from '../rules/totals.ts';
import { World } from '../world.ts';

test('a reward is spent once, though a slow card is still being asked', async () => {
  const world = new World();
  const dana = guestByEmail(world, 'dana.rivers@example.com')!;
  const [slow, quick] = [1, 2].map((id) => {
    const chili = { id, productId: 1_001_027, quantity: 1, choices: [], specialinstructions: null, recipient: null };
    const basket = newBasket(world, 1001, dana.profile.userId, [chili]);
    basket.reward = { id, reference: '78' };
    return basket;
  });
  const { total } = basketRecord(world, slow);
  const pay = (token: string) => ({ billingaccounts: [{ billingmethod: 'creditcardtoken', token, amount: total }] });

  // Not awaited yet, so that the quick basket is submitted in between. The slow one is then
  // refused with the number for a wrong amount, and must be open again afterwards so that the
  // guest can pay anew.
  const late = assert.rejects(submit(world, slow, dana, pay('pm_slow_amex_0005')), { num: 916 });
  await submit(world, quick, dana, pay('pm_ok_visa_1111'));
  await late;
  assert.equal(slow.state, 'open');
});
