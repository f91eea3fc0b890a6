/*
 * Follows orders after they are placed: one is cancelled and repeated, two dine-in orders wait for
 * the guest before the kitchen starts, and a banner shows the progress of the last. Orders come
 * about either through the pages or straight through the sandbox's API. Time passes on two clocks,
 * the sandbox's and the page's, which have to be moved together for statuses and page timers to
 * agree. Results are read from the page and, where the page alone would prove too little, from the
 * sandbox's orders and recorded requests.
 */
import type { Page } from '@playwright/test';
import type { BasketRecord } from '../sandbox/records.ts';
import { fromReferenceText, toReferenceText } from '../src/app/core/state/store/reference-text';
import { expect, test } from './fixtures';
import { fillBag } from './ordering';

/** A basket or an order, as far as these journeys read it. */
type Ordered = BasketRecord & { status: string };

const CHILI = { productid: 1_001_027, quantity: 1, choices: [] };
/**
 * Asks the sandbox which requests it has recorded, with a wildcard where the order's id stands.
 * The length of the answer is the number of times the kitchen was told to start.
 */
const FIRED = 'requests?method=POST&path=/api/olo/orders/byid/*/manualfire';
/**
 * The guest's stops in the tablet test, visited in the order in which they stand here.
 */
const HOME = { latitude: 40.02, longitude: -82.99 };
const HARBOR_STREET = { latitude: 40.0352, longitude: -82.9581 };
const LINDEN_GROVE = { latitude: 40.061, longitude: -82.935 };

test('a guest calls an order off and has the same again', async ({ page, signIn, look }) => {
  await signIn();
  await page.goto('/order/recents');
  // A locator is looked up anew at each use, so this one constant reads "Scheduled" now and
  // "Canceled" after the guest has returned to the list.
  const latest = page.getByRole('group', { name: 'Recent order at Linden Grove' }).first();
  await expect(latest).toContainText('Scheduled');
  await latest.getByRole('button', { name: 'View order details' }).click();
  await expect(page.getByRole('heading', { name: "You're all set" })).toBeVisible();
  await expect(page.locator('[aria-busy]')).toHaveCount(0);
  await look('order');

  await page.getByRole('button', { name: 'Cancel Order' }).click();
  await page.getByRole('button', { name: 'Yes, please cancel' }).click();
  await expect(page.getByRole('heading', { name: "Your order's canceled" })).toBeVisible();
  await page.getByRole('link', { name: 'Recent Orders.' }).click();
  await expect(latest).toContainText('Canceled');
  await latest.getByRole('button', { name: 'Order Again' }).click();
  await expect(page).toHaveURL('/order/my-bag');
  await expect(page.getByRole('heading', { name: 'Double Burger' }).first()).toBeVisible();
});

test('a dine-in guest has the kitchen start when they arrive', async ({ page, sandbox, look }) => {
  await page.setViewportSize({ width: 390, height: 844 });
  const { id: basket } = await sandbox.api<Ordered>('POST', 'olo/baskets/create', { vendorid: 1001 });
  await sandbox.api('POST', `olo/baskets/${basket}/products/batch`, { products: [CHILI] });
  await sandbox.api('PUT', `olo/baskets/${basket}/deliverymode`, { deliverymode: 'dinein' });
  // The total comes from the answer to the last change of the basket, so that the card pays for
  // the basket as it is submitted.
  const { total } = await sandbox.api<Ordered>('PUT', `olo/baskets/${basket}/timewanted`, { ismanualfire: true });
  const card = { billingmethod: 'creditcardtoken', token: 'pm_ok_visa_1111', amount: total };
  const order = await sandbox.api<Ordered>('POST', `pci/submit/${basket}`, { billingaccounts: [card] });

  await page.goto(`/order/confirmation?selectedorder=${order.id}`);
  await page.getByRole('button', { name: 'Dismiss' }).click();
  await page.getByRole('button', { name: "I'm On The Way" }).click();
  await page.reload();
  await page.getByRole('button', { name: "I'm here" }).click();
  await page.getByRole('button', { name: "Yes, I'm Here" }).click();
  await expect(page.getByRole('heading', { name: 'Ready in 5-8 Minutes' })).toBeVisible();
  await expect(page.locator('[aria-busy]')).toHaveCount(0);
  await look('kitchen');
  // The heading shows only what the page believes; the sandbox's own order tells whether the start
  // has reached the kitchen.
  expect((await sandbox.api<Ordered>('GET', `olo/orders/${order.id}`)).status).toBe('In Progress');
});

test('a guest with a tablet pays for a table, travels there, and follows the order until it is over', async ({
  page,
  context,
  sandbox,
  signIn,
  look,
}) => {
  test.slow();
  // This limit holds for actions and waits on the page, while expect keeps a timeout of its own.
  page.setDefaultTimeout(20_000);
  const step = page.locator('[aria-current="step"]');
  const banner = page.getByRole('region', { name: 'Dine-In Order Status' });
  // Moves both clocks by the same span. The sandbox goes first and answers with its new time; the
  // page is set to that time less the span and then run forward, so that its timers fall due on
  // the way and both clocks end level. If pass(30) is answered with 12:00:30, the page is put at
  // 12:00:00 and run to 12:00:30. Setting the time alone would fire no timers.
  const pass = async (seconds: number) => {
    const { now } = await sandbox.control<{ now: string }>('POST', 'clock', { advance: seconds });
    await page.clock.setSystemTime(Date.parse(now) - seconds * 1000); // the page's clock has run on meanwhile
    await page.clock.fastForward(seconds * 1000);
  };
  /** The open page looks for the guest every half minute. */
  const travelTo = async (place: { latitude: number; longitude: number }) => {
    await context.setGeolocation(place);
    // The wait for the answer starts before the clock moves, because the request goes out while
    // the clock runs forward and its answer could otherwise be missed.
    await Promise.all([page.waitForResponse('**/radar/v1/track'), pass(30)]);
  };
  await page.setViewportSize({ width: 820, height: 1180 });
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation(HOME);
  await signIn();

  await fillBag(page);
  await page.goto('/order/my-bag');
  await page.getByRole('button', { name: 'Checkout' }).click();
  await page.locator('label', { hasText: 'Dine-In' }).click();
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.getByRole('checkbox', { name: 'Visa (ending in 1111)' })).toBeChecked();
  // Playwright refuses to click when several elements match, so the button is narrowed down to the
  // one that shows.
  await page
    .getByRole('button', { name: /^Place Order/ })
    .filter({ visible: true })
    .click();
  await expect(page.getByText('Thanks, Dana!')).toBeVisible();
  await expect(step).toHaveText('Received');
  await expect(page.locator('[aria-busy]:visible')).toHaveCount(0);
  await look('waiting');
  await page.getByRole('button', { name: "I'm On The Way" }).click();

  await travelTo(HARBOR_STREET); // another restaurant of the chain
  await expect(page.getByRole('button', { name: "I'm here" })).toBeVisible();
  // Makes tracking fail with a 503. The wait below is content with an answer of any status, so the
  // guest travels on only after an answer has come, and the rest of the test shows that the order
  // is still followed.
  await sandbox.control('POST', 'faults', { method: 'POST', path: '/radar/v1/track', status: 503 });
  await Promise.all([page.waitForResponse('**/radar/v1/track'), page.goto('/menu')]);
  await travelTo(LINDEN_GROVE);
  // Neither the stop at the other restaurant nor the tracking answer at Linden Grove has started
  // the kitchen at this point. The count goes from 0 to 1 once the guest opens the details.
  expect(await sandbox.control('GET', FIRED)).toHaveLength(0);

  await banner.getByRole('button', { name: 'View Details' }).click();
  await expect(step).toHaveText('Prepping');
  expect(await sandbox.control('GET', FIRED)).toHaveLength(1);
  // Four minutes leave the order in preparation and two more make it ready, so the change has to
  // fall after the fourth minute and no later than the sixth.
  await pass(4 * 60);
  await expect(step).toHaveText('Prepping');
  await pass(2 * 60);
  await expect(step).toHaveText('Ready');

  await page.goBack();
  await expect(banner).toBeVisible();
  await pass(15 * 60);
  await expect(banner).toBeHidden();
  // The address names no order here, yet the finished one is still shown. Having looked at it must
  // not bring the banner back on the menu.
  await page.goto('/order/confirmation');
  await expect(page.getByText('Thanks, Dana!')).toBeVisible();
  await expect(page.locator('[aria-busy]')).toHaveCount(0);
  await page.goto('/menu');
  // An element that has not been drawn yet counts as hidden too. Waiting for the greeting first
  // makes the check on the banner mean something.
  await expect(page.getByText('Hi, Dana!').first()).toBeAttached();
  await expect(banner).toBeHidden();
});

test('a guest sees in the banner how an order is doing', async ({ page, sandbox, signIn, look }) => {
  const { authToken, profiles } = await signIn();
  // Sends the guest's token with every call, so that the order is made as the guest who is signed
  // in on the page.
  const ask = (method: string, path: string, body?: object) =>
    sandbox.api<Ordered>(method, path, body, authToken.token);
  await page.goto('/menu');
  await expect(page.getByText('Hi, Dana!').first()).toBeVisible();
  const banner = page.getByRole('region', { name: 'Carryout Order Status' });
  await expect(banner).toBeHidden();

  const { id: basket } = await ask('POST', 'olo/baskets/create', { vendorid: 1001 });
  await ask('POST', `olo/baskets/${basket}/products/batch`, { products: [CHILI] });
  const { total } = await ask('GET', `olo/baskets/${basket}`);
  const card = { billingmethod: 'creditcardtoken', token: 'pm_ok_visa_1111', amount: total };
  const order = await ask('POST', `pci/submit/${basket}`, { billingaccounts: [card] });
  await followOrder(page, {
    orderId: order.id,
    deliveryMode: order.deliverymode,
    timeMode: order.timemode,
    status: order.status,
    authId: profiles.punchh.loyaltyId,
  });
  await expect(banner).toBeVisible();
  await look('menu');

  await banner.getByRole('button', { name: 'View Details' }).click();
  await expect(page).toHaveURL(`/order/confirmation?selectedorder=${order.id}`);
  await expect(banner).toBeHidden();
  await expect(page.getByRole('heading', { name: 'order right away!' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Chili Bowl' })).toBeVisible();
  await expect(page.locator('[aria-busy]')).toHaveCount(0);
  await look('confirmation');
  await page.goBack();
  await expect(banner).toBeVisible();

  // The order is completed before time moves on. The page then takes over the sandbox's time, 960
  // seconds later, without running any timers, and the ten seconds after that let the timers that
  // are due notice the change.
  await sandbox.control('POST', `orders/${order.id}/status`, { status: 'Completed' });
  const { now } = await sandbox.control<{ now: string }>('POST', 'clock', { advance: 16 * 60 });
  await page.clock.setSystemTime(new Date(now));
  await page.clock.fastForward(10_000);
  await expect(banner).toBeHidden();
});

/** Leaves the order in the browser's storage, as the confirmation page does. */
async function followOrder(page: Page, order: Record<string, string>): Promise<void> {
  // Remembered before leaving, so that the page ends where the caller had it, with the app loaded
  // anew from the changed storage.
  const address = page.url();
  await page.goto('/assets/i18n/en.json'); // a running app would write its own state over ours
  const kept = await page.evaluate(() => localStorage.getItem('reduxStore')!);
  // The stored text has a form of its own, so it is read and written with the app's own pair of
  // functions. The app must have saved its state before this, or there is nothing to read.
  const state = fromReferenceText(kept) as { localAppState: { activeOrders?: string } };
  // The orders are a JSON text inside the state, keyed by order id: an order 17 becomes {"17":
  // {"orderId": "17", ...}}. Orders that were there before are replaced, not added to.
  state.localAppState.activeOrders = JSON.stringify({ [order['orderId']]: order });
  await page.evaluate((text) => localStorage.setItem('reduxStore', text), toReferenceText(state));
  await page.goto(address);
}
