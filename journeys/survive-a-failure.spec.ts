/*
 * Orders French fries while one chosen request goes wrong, and expects exactly one correct order
 * at the end. A table pairs requests with mishaps, and each pair becomes a test that sets the
 * fault, then repeats doWhatTheScreenSays until the thanks appear. That helper remembers nothing
 * between calls: it looks at the screen, takes one step and leaves the rest to the next round. The
 * tests after the table cover declined cards, changed totals and slow answers with steps of their
 * own.
 */
import type { Locator, Page } from '@playwright/test';
import { type Requests, expect, test } from './fixtures';
import { fillBag } from './ordering';
import { placeOrder, typeCard, typeContact } from './paying';

/** What may happen to a request, as the control "faults" takes it. */
const MISHAPS = {
  '500': { status: 500, num: 999, message: 'Internal server error.' },
  '401': { status: 401, num: 101, message: 'Please sign in.' },
  'a dropped line': { drop: true },
  'a lost answer': { drop: true, after: true },
  'a gateway that gave up waiting': { status: 504, after: true },
};
/**
 * Ties the rows to the names above, so a misspelt mishap does not compile.
 */
type Mishap = keyof typeof MISHAPS;

/** Dana is signed in and has a card on file, Ida has no account. `passed` such requests go through before the one that fails. */
const ROWS: [guest: 'Dana' | 'Ida', request: string, mishaps: Mishap[], passed?: number][] = [
  ['Ida', 'GET /api/stores/byslug/*', ['a dropped line']],
  ['Ida', 'GET /api/olo/restaurants/1001/menu', ['500']],
  ['Ida', 'POST /api/olo/baskets/create', ['500', 'a lost answer']],
  ['Dana', 'POST /api/olo/baskets/create', ['401']],
  ['Ida', 'GET /api/olo/baskets/*', ['500']],
  ['Ida', 'GET /api/olo/products/*/modifiers', ['500']],
  ['Dana', 'POST /api/olo/baskets/*/products/batch', ['500', '401', 'a dropped line', 'a lost answer']],
  ['Ida', 'POST /api/olo/baskets/*/products/batch', ['a lost answer'], 1], // the bag's own line, "No Cutlery"
  ['Ida', 'DELETE /api/olo/baskets/*/timewanted', ['500', 'a lost answer']],
  ['Ida', 'POST /api/olo/baskets/*/validate', ['401', 'a dropped line']],
  ['Dana', 'GET /api/olo/baskets/*/billingschemes', ['500']],
  ['Dana', 'POST /api/pci/submit/*', ['500', '401', 'a lost answer']],
  ['Ida', 'POST /pay/checkout', ['500', 'a dropped line', 'a lost answer', 'a gateway that gave up waiting']],
  ['Dana', 'GET /api/profiles', ['401'], 1], // the points are read again after paying
  ['Dana', 'POST /api/olo/baskets/create', ['500'], 1], // the next bag
  ['Ida', 'GET /api/olo/orders/*', ['500']],
];

// On the build that ships: there a new card is paid by the checkout script.
test.use({ deployment: 'web', viewport: { width: 390, height: 844 } });

for (const [guest, request, mishaps, passed = 0] of ROWS) {
  for (const mishap of mishaps) {
    // Counts from one for the reader: with `passed` at 1, it is call 2 that fails.
    const which = passed ? `${request} (call ${passed + 1})` : request;
    test(`${guest}'s order survives ${mishap} at ${which}`, async ({ page, sandbox, signIn }) => {
      if (guest === 'Dana') await signIn();
      // Orders placed before this one are counted here and cut off again below.
      const earlier = (await sandbox.control<unknown[]>('GET', 'orders')).length;
      const [method, path] = request.split(' ');
      // Set after the sign-in, so that requests made while signing in neither use up `skip` nor
      // take the hit.
      await sandbox.control('POST', 'faults', { method, path, skip: passed, ...MISHAPS[mishap] });
      let loads = 0;
      page.on('load', () => loads++);

      await page.goto('/location/linden-grove/menu');
      // Comes after the first load, which may take longer.
      page.setDefaultTimeout(2000); // for a step that the screen no longer asks for
      const thanks = page.getByText(`Thanks, ${guest}!`);
      // A step that fails throws, and the whole block runs again 100 ms later. This is how a press
      // on something that has just gone is forgiven.
      await expect(async () => {
        await doWhatTheScreenSays(page);
        // Looks once and doesn't wait. A waiting check would hold up the next step by its full
        // timeout.
        expect(await thanks.isVisible()).toBe(true);
      }).toPass({ intervals: [100], timeout: 50_000 });

      const hits = async () => (await sandbox.control<{ hits: number }[]>('GET', 'faults'))[0].hits;
      // Polled, because some of these requests are made only after the thanks, such as the one for
      // the next bag. It also proves that the fault was met and the test was not passed for
      // nothing.
      await expect.poll(hits, 'the request was never made').toBe(1);
      await expect(page.getByRole('dialog')).toHaveCount(0);
      await expect(filledBag(page)).toBeHidden();
      await expect(thanks).toBeVisible();
      const orders = (await sandbox.control<PlacedOrder[]>('GET', 'orders')).slice(earlier);
      // An array must match in length too, so an order placed twice fails here. That is the risk
      // with a lost answer: the sandbox has the order, but the app doesn't know.
      expect(orders).toMatchObject([{ total: 3.01, owner: guest === 'Dana' ? 'dana.rivers@example.com' : null }]);
      // Lines that cost nothing are left aside. The quantity of 1 then shows that a repeated
      // request didn't add the fries twice.
      const food = orders[0].products.filter(({ totalcost }) => totalcost > 0);
      expect(food).toMatchObject([{ name: 'French Fries', quantity: 1 }]);
      // The one load is the goto above: the app has to recover without reloading the page.
      expect(loads).toBe(1);
    });
  }
}

test('a card is declined, and the answer lost: nothing is ordered', async ({ page, sandbox }) => {
  await fillBag(page);
  await page.goto('/order/checkout');
  await typeContact(page);
  await press(page.getByRole('button', { name: 'Credit Card' }));
  await typeCard(page, '4000 0000 0000 0002');
  const earlier = await sandbox.control<unknown[]>('GET', 'orders');
  // The card is declined first and the answer dropped after, so the app cannot tell this from a
  // payment that went through.
  await sandbox.control('POST', 'faults', { path: '/pay/checkout', ...MISHAPS['a lost answer'] });
  await placeOrder(page).click();
  const doubt = /We could not reach the card service\. .*Your order may have been placed/;
  await expect(page.getByRole('alert').getByText(doubt)).toBeVisible();
  await expect(placeOrder(page)).toBeEnabled();
  expect(await sandbox.control('GET', 'orders')).toHaveLength(earlier.length);
});

test('a delivery costs what the guest has seen, and is confirmed once the line is back', async ({
  page,
  sandbox,
  signIn,
}) => {
  await signIn();
  await fillBag(page);
  const [{ path }] = await sandbox.control<Requests>('GET', 'requests?path=/api/olo/baskets/*/products/batch');
  const home = { streetaddress: '12 Juniper Lane', city: 'Linden Grove', zipcode: '43091' };
  // Swaps the end of the recorded path to reach the same basket, and makes it a delivery without
  // the app's knowledge. The checkout is loaded afterwards and so shows the delivery's total.
  await sandbox.api('PUT', path.replace('/api/', '').replace('products/batch', 'dispatchaddress'), home);
  const earlier = await sandbox.control<unknown[]>('GET', 'orders');
  await page.goto('/order/checkout');
  await expect(placeOrder(page)).toHaveText(/8\.41/);
  // Changed by the press's own first request: a read before it would show the new total in time.
  await page.route('**/dispatchaddress', async (route) => {
    // The new fee is in place before the request goes on to the sandbox, so the total rises by
    // 6.00, from 8.41 to 14.41, during the press.
    await sandbox.control('POST', 'patch', { kind: 'store', id: 1001, set: { deliveryfee: 9.99 } });
    await route.fallback();
  });
  await placeOrder(page).click();
  await expect(page.getByRole('alert').getByText('The amount of your order has changed.')).toBeVisible();
  await expect(placeOrder(page)).toHaveText(/14\.41/);
  // Nothing may be charged while the guest has seen only the old total.
  expect(await sandbox.control('GET', 'requests?path=/api/pci/submit/*')).toEqual([]);

  await sandbox.control('POST', 'faults', { path: '/api/pci/submit/*', ...MISHAPS['a lost answer'] });
  // With `times` null this never runs out: validate stays unreachable until the faults are deleted
  // below.
  await sandbox.control('POST', 'faults', { path: '/api/olo/baskets/*/validate', drop: true, times: null });
  await placeOrder(page).click();
  await expect(page.getByRole('alert').getByText('Your order may have been placed')).toBeVisible({ timeout: 20_000 });
  await sandbox.control('DELETE', 'faults');
  await placeOrder(page).click();
  await expect(page.getByText('Thanks, Dana!')).toBeVisible();
  const orders = await sandbox.control<unknown[]>('GET', 'orders');
  // One order only, although the button was pressed again after the doubt.
  expect(orders.slice(earlier.length)).toMatchObject([{ total: 14.41 }]);
});

test('a paid order shows while all that follows it hangs', async ({ page, sandbox, signIn }) => {
  await signIn();
  await fillBag(page);
  await page.goto('/order/checkout');
  // The checkout must be ready before the delays are set, or they could hold up its own loading.
  await expect(placeOrder(page)).toBeEnabled();
  // A delay of 60 seconds far outlasts the 10 that the thanks are given below, so a screen that
  // waits for one of these answers fails.
  for (const path of ['baskets/create', 'orders/*', 'users/**'].map((one) => `/api/olo/${one}`)) {
    await sandbox.control('POST', 'faults', { path, delay: 60_000, times: null });
  }
  await sandbox.control('POST', 'faults', { path: '/api/profiles', delay: 60_000, times: null });
  await placeOrder(page).click();
  await page.getByText('Thanks, Dana!').click({ trial: true, timeout: 10_000 }); // nothing covers it
});

/**
 * Names only what the code reads by itself; toMatchObject checks the other fields without a type.
 */
interface PlacedOrder {
  products: { totalcost: number }[];
}

/**
 * Asks for a digit from 1 to 9 after the blank, so a bag with 0 items doesn't match while one with
 * 10 does.
 */
const filledBag = (page: Page) => page.getByRole('link', { name: /^My bag.* [1-9] item/ });

/** One step of a guest who wants fries. They answer what they are asked, and press again what didn't work. */
async function doWhatTheScreenSays(page: Page): Promise<void> {
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))); // the address is ahead of the screen
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const dialog = page.getByRole('dialog').last();
  // Dialogs come first, since an open one covers whatever the address would ask for.
  if (await dialog.isVisible()) return press(page.locator('ion-modal').last().locator('.btn--primary'));
  if (await button('Try Again').isVisible()) return press(button('Try Again'));

  const { pathname } = new URL(page.url());
  if (pathname.endsWith('/menu')) {
    const bag = filledBag(page);
    // The fries are ordered only while the bag shows nothing, which keeps a repeated step from
    // adding them again.
    return press((await bag.isVisible()) ? bag : page.getByRole('link', { name: /Order French Fries/ }));
  }
  if (pathname.endsWith('/french-fries')) return press(button(/^Add To Bag/));
  if (pathname === '/order/my-bag') return press(button('Checkout'));
  if (pathname === '/order/checkout') {
    await fillInCheckout(page);
    return press(placeOrder(page));
  }
}

/**
 * Takes the first match in sight, where Playwright would otherwise refuse a locator with several
 * matches. The short timeout hands a failed press back to the retry quickly.
 */
async function press(control: Locator): Promise<void> {
  await control.filter({ visible: true }).first().click({ timeout: 1000 });
}

async function fillInCheckout(page: Page): Promise<void> {
  const zip = page.getByRole('textbox', { name: 'Zip' });
  const isKnown = (await page.getByLabel('First Name').inputValue()) === 'Dana';
  // Every retry comes through here, so a form that is already filled in is left alone. Visibility
  // is asked first because inputValue would wait for a box that isn't there.
  if (isKnown || ((await zip.isVisible()) && (await zip.inputValue()))) return;
  await typeContact(page);
  // An earlier try may have opened the card form and failed before the zip was in; then it is not
  // pressed again.
  if (!(await zip.isVisible())) await press(page.getByRole('button', { name: 'Credit Card' }));
  await typeCard(page, '4111 1111 1111 1111');
}
