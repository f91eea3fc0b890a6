/*
 * Buys four burgers and pays with several cards at once, then compares what the app sent to the
 * sandbox with the split that was expected. Each journey opens the checkout through openCheckout
 * and ticks gift cards. It pays the remainder with a typed card or the wallet, and most then read
 * the recorded submission back through the sandbox's control calls. The wallet's button carries
 * its amount in its title, so the tests can follow the remainder before anything is paid. Settings
 * and faults go to the sandbox ahead of the step they are meant to affect.
 */
import type { Page } from '@playwright/test';
import { type Requests, expect, test } from './fixtures';
import { type Submission, placeOrder, typeCardElements, typeContact } from './paying';

const [$5, $20, $100] = ['0005', '0020', '0100'];
const CHILI = 1_001_027;

/** Four burgers: more than the two small gift cards hold. */
async function openCheckout(page: Page, store = 'linden-grove'): Promise<void> {
  await page.goto(`/location/${store}/menu/burgers/classic-burger`);
  // Three presses take the quantity from one to four; the loop ends when the counter reaches 0.
  for (let more = 3; more; more--) await page.getByRole('button', { name: /^Increase (the )?quantity/i }).click();
  await page.getByRole('button', { name: /^Add To Bag/ }).click();
  // Waits until the bag has the burgers, because the page load that follows would cut off a
  // request still under way.
  await expect(page.getByText(/^Added .* to your bag/)).toBeVisible();
  await page.goto('/order/checkout');
}

/**
 * Checks nothing afterwards, so that a journey can also use it for a card that is refused.
 */
async function applyGiftCard(page: Page, ending: string): Promise<void> {
  await page.getByRole('button', { name: 'New Gift Card' }).click();
  // Twelve fixed digits and the four of the ending, as in 6006111122220020.
  await page.getByLabel('Gift card number').fill(`600611112222${ending}`);
  await page.getByLabel('Gift card pin').fill('1234');
  await page.getByRole('button', { name: 'Apply' }).click();
}

const giftCard = (page: Page, ending: string) => page.getByRole('checkbox', { name: `Ending in ${ending}` });

async function addGiftCards(page: Page, ...endings: string[]): Promise<void> {
  for (const ending of endings) {
    await applyGiftCard(page, ending);
    // The next card is typed only once this one is ticked, which keeps the cards in the order of
    // the arguments.
    await expect(giftCard(page, ending)).toBeChecked();
  }
}

/**
 * Matches only a frame in sight, so a count of 0 also holds while a hidden one stays in the page.
 */
const walletFrame = (page: Page) => page.getByTitle('Pay with your digital wallet').filter({ visible: true });
const wallet = (page: Page) => walletFrame(page).contentFrame().getByRole('button');

/**
 * Sorted as text, so the order in which the app lists the payments doesn't matter. "storedvalue
 * 20" comes before "storedvalue 5" because "2" sorts before "5".
 */
const paid = (body: Submission) =>
  body.billingaccounts.map(({ billingmethod, amount }) => `${billingmethod} ${amount}`).sort();

test('the gift cards in sight pay first, and a new card the rest', async ({ page, sandbox, look }) => {
  await openCheckout(page);
  await typeContact(page);
  await page.getByText('Send me emails').click({ position: { x: 5, y: 5 } });
  await page.getByRole('button', { name: 'Credit Card' }).click();
  await typeCardElements(page, '4111 1111 1111 1111');

  await addGiftCards(page, $20, $5, $100);
  // The last button belongs to the card added last, the one ending in 0100. What stays is 20 + 5 =
  // 25 of 28.04, which leaves 3.04 for the new card.
  await page.getByRole('button', { name: 'Remove' }).last().click();
  await expect(giftCard(page, $100)).toHaveCount(0);
  await expect(page.getByText(`Ending in ${$20}`)).toBeVisible();
  await look('two-gift-cards');

  // Blanks alone count as no name. The blanks around "Ida" below must be gone from the submission
  // too.
  await page.getByLabel('First Name').fill('  ');
  await expect(page.getByText('First name is required.')).toBeVisible();
  await page.getByLabel('First Name').fill(' Ida ');
  await placeOrder(page).click();
  await expect(page.getByText('Thanks, Ida!')).toBeVisible();
  const [{ body }] = await sandbox.control<Requests<Submission>>('GET', 'requests?path=/api/pci/submit/*');
  expect(paid(body)).toEqual(['creditcardtoken 3.04', 'storedvalue 20', 'storedvalue 5']);
  expect(body).toMatchObject({ firstname: 'Ida', guestoptin: false });
});

test('a wallet pays what the ticked gift cards leave, and no card counts twice', async ({
  page,
  sandbox,
  signIn,
  look,
}) => {
  await sandbox.control('POST', 'settings', { wallets: true });
  await signIn();
  await openCheckout(page);
  await page.getByText(`Ending in ${$20}`).click(); // on file
  // The same card as the ticked one on file. applyGiftCard is used directly, since addGiftCards
  // would wait for a tick.
  await applyGiftCard(page, $20);
  await expect(page.getByText('This gift card has already been added.')).toBeVisible();
  await page.getByRole('button', { name: 'New Gift Card' }).click();

  await addGiftCards(page, $5);
  await expect(wallet(page)).toHaveAttribute('title', 'USD 3.04');
  // The three cards together hold more than the 28.04 due, so nothing is left for the wallet and
  // its button goes.
  await addGiftCards(page, $100);
  await expect(walletFrame(page)).toHaveCount(0);
  // Unticks the card again, which brings the wallet back for the 3.04.
  await page.getByText(`Ending in ${$100}`).click();
  await look('wallet');
  await wallet(page).click();
  await expect(page.getByText('Thanks, Dana!')).toBeVisible();
  const [{ body }] = await sandbox.control<Requests<Submission>>('GET', 'requests?path=/api/pci/submit/*');
  // The card on file goes out as a "billingaccount", the typed one as a "storedvalue". 20 + 3.04 +
  // 5 makes the 28.04.
  expect(paid(body)).toEqual(['billingaccount 20', 'digitalwallet 3.04', 'storedvalue 5']);
});

test('at a store that splits no payments, a wallet takes the place of a gift card', async ({ page, sandbox }) => {
  await sandbox.control('POST', 'settings', { wallets: true });
  await openCheckout(page, 'quarry-road');
  await typeContact(page);
  const total = await wallet(page).getAttribute('title');
  await addGiftCards(page, $5);
  // Still the whole total: the gift card takes nothing off it here.
  await expect(wallet(page)).toHaveAttribute('title', total!);
  await wallet(page).click();
  await expect(page.getByText('Thanks, Ida!')).toBeVisible();
  // A payment in one piece goes to the basket's own submit, not to the path that the split ones
  // above use.
  const [{ body }] = await sandbox.control<Requests>('GET', 'requests?path=/api/olo/baskets/*/submit');
  expect(body).toMatchObject({ billingmethod: 'digitalwallet' });
  expect(body).not.toHaveProperty('billingaccounts');
});

test('a wallet is charged only what the guest has approved, and hears how it went', async ({ page, sandbox }) => {
  const submits = () => sandbox.control<Requests>('GET', 'requests?path=/api/olo/baskets/*/submit');
  await sandbox.control('POST', 'settings', { wallets: true });
  await openCheckout(page);
  await typeContact(page);
  await expect(wallet(page)).toHaveAttribute('title', 'USD 28.04');

  // Hits one request only, as a fault's `times` is 1 unless set. The answer is sent in place of
  // the real one, so the basket is not submitted.
  await sandbox.control('POST', 'faults', { method: 'POST', path: '/api/olo/baskets/*/submit', num: 915 });
  await wallet(page).click();
  await expect(page.getByRole('alert').getByText('Your card was declined.')).toBeVisible();
  await expect(wallet(page)).toHaveAttribute('data-outcome', 'fail');

  // The declined submit is on record all the same, and its path holds the id of the basket.
  const [{ path }] = await submits();
  const products = [{ productid: CHILI, quantity: 1, choices: [] }]; // in another window
  await sandbox.api('POST', path.replace('/api/', '').replace('submit', 'products/batch'), { products });
  // The guest has approved 28.04, but the chili has raised the total by 5.93 to 33.97.
  await wallet(page).click();
  await expect(page.getByRole('alert').getByText('The amount of your order has changed.')).toBeVisible();
  await expect(wallet(page)).toHaveAttribute('title', 'USD 33.97');
  // Still only the declined one: the second press stopped before any submit.
  expect(await submits()).toHaveLength(1);

  // Only a delay, with the normal answer after it. It holds back the next bag, which leaves time
  // to read the outcome in the wallet.
  await sandbox.control('POST', 'faults', { method: 'POST', path: '/api/olo/baskets/create', delay: 1500 });
  // Takes hold of the frame itself, because walletFrame stops matching as soon as the frame is
  // hidden.
  const frame = await (await walletFrame(page).elementHandle())!.contentFrame();
  await wallet(page).click();
  await expect(frame!.locator('button')).toHaveAttribute('data-outcome', 'success');
  await expect(page.getByText('Thanks, Ida!')).toBeVisible();
  await expect(page.locator('app-order-receipt').getByText('$33.97')).toBeVisible();
});
