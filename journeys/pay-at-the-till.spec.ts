/*
 * Walks a signed-in guest through the scan page, where a QR code carries a payment card, a reward
 * or both to the till. The browser side is driven by role and name, and `sandbox.control` then
 * tells what really happened: which code requests arrived, which codes the guest holds, and what a
 * scan of one yields. Each test signs in before it opens a page. Where time matters, the page's
 * clock is moved by hand, because the codes and the waiting for answers depend on it.
 */
import { type Requests, expect, test } from './fixtures';

/**
 * Asks the sandbox for its record of POSTs to this path. Each entry is one request for a code, so
 * the length of the answer shows how many codes the page has asked for.
 */
const CODES = 'requests?method=POST&path=/api/punchh/api2/mobile/single_scan_tokens';
const VISA = '5f0c2a1e-card-visa';

test('a guest pays and redeems with one code, and keeps a new card for it', async ({ page, sandbox, signIn, look }) => {
  await signIn();
  await page.goto('/account/scan-receipt?punchhRewardId=78');
  await expect(page.getByRole('img', { name: 'Two Dollars Off' })).toBeVisible();
  // `toHaveURL` compares the query too, so this fails while `punchhRewardId` is still in the
  // address. The reward has been applied by then, as the picture above shows.
  await expect(page).toHaveURL('/account/scan-receipt');
  await expect(page.getByRole('img', { name: 'QR code' })).toBeVisible();
  await look('code');
  // The rest pattern checks two things at once: the first request already carries the card and the
  // reward together, and no second one followed. A page that asked for a code with the card alone
  // and then again with the reward would leave an entry in `others`.
  const [wanted, ...others] = await sandbox.control<Requests>('GET', CODES);
  expect(wanted.body).toMatchObject({ transaction_token: VISA, reward_id: 78 });
  expect(others).toEqual([]);

  await page.getByRole('button', { name: 'Remove Selected Reward or Offer' }).click();
  await page.getByRole('button', { name: 'View rewards and offers' }).click();
  await look('rewards');
  await page.getByRole('button', { name: 'Apply Free French Fries' }).click();
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.getByRole('heading', { name: 'Free French Fries' })).toBeVisible();
  // Closing the list of rewards must put the focus on the new reward's own control, so that a
  // guest with a keyboard goes on from there.
  await expect(page.getByRole('button', { name: 'Remove Selected Reward or Offer' })).toBeFocused();

  await page.getByRole('button', { name: 'Change' }).click();
  await look('cards');
  await page.getByRole('button', { name: 'Credit/Debit Card' }).click();
  await expect(page.locator('iframe')).not.toHaveAttribute('inert'); // the form shows when it is ready
  // Locators of the page do not reach into a frame, so the fields of the card form are found
  // through this one.
  const form = page.frameLocator('iframe');
  await form.getByLabel('Name on card').fill('Dana Rivers');
  await form.getByLabel('Card number').fill('5555 5555 5555 4444');
  await form.getByLabel('Expires').fill('12/39');
  await form.getByLabel('Security code').fill('123');
  await form.getByRole('button', { name: 'Add Card' }).click();
  // The new card is chosen without a click, and its label ends in the last four digits of the
  // number typed above. Continue then keeps that choice.
  await expect(page.getByRole('radio', { name: 'Credit Card (****4444) Expires 12/39' })).toBeChecked();
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.locator('#scan-at-checkout').getByText('Expires 12/39')).toBeVisible();

  await expect(page.getByRole('button', { name: 'Change' })).toBeFocused();
  await page.getByRole('switch', { name: 'Scan to Pay' }).press('Space');
  await expect(page.getByRole('switch', { name: 'Scan to Pay' })).not.toBeChecked();
  // The request may leave after the switch has changed, hence the poll, and `at(-1)` reads the
  // newest one. `toEqual` allows no further key, so a `transaction_token` left in the body would
  // fail here, where `toMatchObject` would let it pass. The fries go as `redeemable_id` with a
  // string, while the reward from the link went as `reward_id` with a number.
  await expect
    .poll(async () => (await sandbox.control<Requests>('GET', CODES)).at(-1)?.body)
    .toEqual({ client: expect.any(String), redeemable_id: '55' });
});

test('a guest brings the code to the till and comes back: nothing is spent twice', async ({
  page,
  sandbox,
  signIn,
}) => {
  // Several links can share a name, and `last` settles on one of them. `exact` keeps out longer
  // names that merely contain the word.
  const link = (name: string) => page.getByRole('link', { name, exact: true }).last();
  // Reads the code from the guest's state in the sandbox, since the test does not decode the
  // picture. It gives undefined as long as there is no code, so the first code counts as a change
  // too.
  const newestCode = async () => {
    const dana = 'state/user/dana.rivers@example.com';
    return (await sandbox.control<{ scanCodes: string[] }>('GET', dana)).scanCodes.at(-1);
  };
  // The old code must be read before the step runs. Read afterwards, it could already be the new
  // one, and the poll would wait for a change that never comes. The code is read again at the end,
  // once the picture shows.
  const codeAfter = async (step: () => Promise<unknown>) => {
    const before = await newestCode();
    await step();
    await expect.poll(newestCode).not.toBe(before);
    await expect(page.getByRole('img', { name: 'QR code' })).toBeVisible();
    return newestCode();
  };
  await page.setViewportSize({ width: 390, height: 844 });
  await signIn();
  await codeAfter(() => page.goto('/account/scan-receipt'));

  // The second number is what the reward costs in points. The first round expects 640 - 0 = 640 on
  // the home page and the second 640 - 100 = 540. The sum looks only at its own round, which works
  // because the round before the fries spends nothing.
  for (const [reward, spent] of [
    ['Two Dollars Off', 0],
    ['Free French Fries', 100],
  ] as const) {
    await page.getByRole('button', { name: 'View rewards and offers' }).click();
    await page.getByRole('button', { name: `Apply ${reward}` }).click();
    const code = await codeAfter(() => page.getByRole('button', { name: 'Continue' }).click());
    // Plays the till: one scan must yield both the card to charge and the reward to redeem.
    expect(await sandbox.control('POST', 'scan', { code })).toMatchObject({ card: VISA, reward, points: spent });

    await link('Home').click();
    await expect(page.getByText(`${640 - spent}`, { exact: true })).toBeVisible();
    await page.getByRole('tab', { name: 'Rewards' }).click();
    // Something that is still loading counts as hidden as well. Waiting for the brownie first
    // shows that the list is there, so the missing reward below has really been spent.
    await expect(page.getByRole('group', { name: 'Free Fudge Brownie' }).first()).toBeVisible();
    await expect(page.getByRole('group', { name: 'Two Dollars Off' })).toBeHidden();

    // Both clocks move by ten minutes, the sandbox's in seconds and the page's in milliseconds. If
    // only one moved, the two sides would disagree about the age of a code.
    await sandbox.control('POST', 'clock', { advance: 600 });
    await page.clock.fastForward(600_000);
    const next = await codeAfter(() => link('Scan').click());
    await expect(page.getByRole('button', { name: 'View rewards and offers' })).toBeVisible();
    // Coming back must not bring the spent reward along: the fresh code still pays with the card,
    // but redeems nothing.
    expect(await sandbox.control('POST', 'scan', { code: next })).toMatchObject({ card: VISA, reward: null });
  }
});

test('a guest redeems at the till and then decides to pay by the app', async ({ page, sandbox, signIn }) => {
  await signIn();
  await page.goto('/account/scan-receipt');
  const pay = page.getByRole('switch', { name: 'Scan to Pay' });
  // Waits for the reward's heading and the picture, so that a caller may read the newest code
  // straight afterwards.
  const apply = async (reward: string) => {
    await page.getByRole('button', { name: 'View rewards and offers' }).click();
    await page.getByRole('button', { name: `Apply ${reward}` }).click();
    await page.getByRole('button', { name: 'Continue' }).click();
    await expect(page.getByRole('heading', { name: reward })).toBeVisible();
    await expect(page.getByRole('img', { name: 'QR code' })).toBeVisible();
  };
  // Turns payment off. Every round below starts in this state, and its last key press restores it,
  // also for the lemonade after the loop.
  await pay.press('Space');
  for (const reward of ['Two Dollars Off', 'Free French Fries']) {
    await expect(pay).not.toBeChecked();
    await apply(reward);
    const { scanCodes } = await sandbox.control<{ scanCodes: string[] }>('GET', 'state/user/dana.rivers@example.com');
    expect(await sandbox.control('POST', 'scan', { code: scanCodes.at(-1) })).toMatchObject({ card: null, reward });

    // Payment is turned on after the till has taken the reward, so the page has to drop the reward
    // and show a code for paying alone.
    await pay.press('Space');
    await expect(page.getByRole('heading', { name: reward })).toBeHidden();
    await expect(pay).toBeChecked();
    await expect(page.getByRole('img', { name: 'QR code' })).toBeVisible();
    await pay.press('Space');
  }

  await apply('Free Lemonade');
  // The answer is held back for 120 seconds, but the page's clock moves only 15. The code that
  // appears must therefore come from a page that stopped waiting for the balance.
  const hanging = { method: 'GET', path: '/api/punchh/api2/mobile/users/balance', delay: 120_000 };
  await sandbox.control('POST', 'faults', hanging);
  await pay.press('Space');
  // The old picture has to go first, or the check after the jump could be met by the code from
  // before.
  await expect(page.getByRole('img', { name: 'QR code' })).toBeHidden();
  await page.clock.fastForward(15_000);
  await expect(page.getByRole('img', { name: 'QR code' })).toBeVisible();

  await page.getByRole('button', { name: 'Remove Selected Reward or Offer' }).click();
  await apply('Birthday Treat');
  await sandbox.control('POST', 'faults', { path: '/api/punchh/**', delay: 120_000, times: null });
  await pay.press('Space');
  await page.clock.fastForward(15_000);
  await expect(page.getByText('OOPS! Something went wrong')).toBeVisible(); // not after 15 seconds for each request
});

test('a guest collects the points of a receipt, once', async ({ page, signIn }) => {
  await signIn();
  await page.goto('/account/scan-receipt');
  await page.getByRole('button', { name: 'Earn Points on a Past Order' }).click();
  await expect(page.getByRole('heading', { name: 'Earn after you eat' })).toBeFocused();
  const barcode = page.getByRole('textbox', { name: 'Enter barcode number' });
  // Spaces do not count: this is 12 digits, one short, and the number in the loop has 13.
  await barcode.fill('000 000 000 012');
  await expect(page.getByText('Barcode number must be exactly 13 digits.')).toBeVisible();
  // The same receipt is sent twice. The first round earns its 120 points and the second is
  // refused. Both dialogs leave the field empty, so each round types the number afresh.
  for (const [answer, close] of [
    [/^Success! 120 points/, 'Close'],
    ['Oops!', 'TRY AGAIN'],
  ] as const) {
    await barcode.fill('000 000 000 0120');
    await page.getByRole('button', { name: 'Submit' }).click();
    await expect(page.getByRole('heading', { name: answer })).toBeVisible();
    await page.locator('#alertModal').getByRole('button', { name: close, exact: true }).click();
    await expect(barcode).toHaveValue('');
  }
});

test('a guest buys a reward with points, shows its code at the till, and clears the news', async ({
  page,
  sandbox,
  signIn,
  look,
}) => {
  await page.setViewportSize({ width: 390, height: 844 });
  await signIn();
  await page.goto('/my-rewards');
  const fries = page.locator('app-custom-purchasable-reward-card', { hasText: 'Free French Fries' });
  await fries.getByRole('button', { name: 'View Details' }).click();
  await expect(page.getByText('Free French Fries costs 100 points.')).toBeVisible();
  await page.getByRole('button', { name: 'Yes, Use My Points' }).click();
  await page.getByRole('button', { name: 'Redeem In-Restaurant' }).click();
  await expect(page.getByRole('img', { name: 'QR code for redeeming reward in restaurant' })).toBeVisible();
  await look('bought');
  await page.getByRole('button', { name: 'Close dialog' }).click();
  // The guest's 640 points less the 100 for the fries.
  await expect(page.getByText('540')).toBeVisible();
  expect(await sandbox.control('GET', CODES)).toEqual([]); // the code of the purchase, not a second one

  await page.getByRole('link', { name: "What's Hot" }).last().click();
  const news = page.getByRole('article').filter({ hasText: 'Double points tomorrow' });
  await expect(news).toBeVisible();
  await look('news');
  await news.getByRole('button', { name: 'Dismiss' }).click();
  await page.locator('#alertModal').getByRole('button', { name: 'Dismiss', exact: true }).click();
  await expect(news).toBeHidden();
  // Loading the page anew shows that the dismissal is kept beyond the page's memory. Another
  // article must be visible before the absence of this one means anything.
  await page.reload();
  await expect(page.getByRole('article').first()).toBeVisible();
  await expect(news).toBeHidden();

  await page.getByRole('link', { name: 'Scan' }).last().click();
  await page.getByRole('button', { name: 'Change' }).click();
  await expect(page.getByRole('heading', { name: 'Select Your Payment Method' })).toBeFocused();
  // One step back closes the choice of cards and also leaves the scan page, so opening that choice
  // must not add an entry to the history.
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Select Your Payment Method' })).toBeHidden();
  await expect(page).toHaveURL('/whats-hot');
});
