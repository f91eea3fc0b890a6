import type { Locator, Page, Route } from '@playwright/test';
import { pathMatches } from '../sandbox/faults.ts';
import { expect, test } from './fixtures';
import { cardField, placeOrder } from './paying';

/** What may happen to a request. Done in the browser, which would quietly repeat one whose connection the server cut. */
const MISHAPS = {
  '500': (route: Route) => route.fulfill({ status: 500, json: { num: 999, message: 'Internal server error.' } }),
  '401': (route: Route) => route.fulfill({ status: 401, json: { num: 101, message: 'Please sign in.' } }),
  'a dropped line': (route: Route) => route.abort(),
  'a lost answer': (route: Route) => route.fetch().then(() => route.abort()),
};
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
  ['Ida', 'POST /api/pci/submit/*', ['a dropped line', 'a lost answer']],
  ['Dana', 'GET /api/profiles', ['401'], 1], // the points are read again after paying
  ['Dana', 'POST /api/olo/baskets/create', ['500'], 1], // the next bag
  ['Ida', 'GET /api/olo/orders/*', ['500']],
];

test.use({ viewport: { width: 390, height: 844 } });

for (const [guest, request, mishaps, passed = 0] of ROWS) {
  for (const mishap of mishaps) {
    const which = passed ? `${request} (call ${passed + 1})` : request;
    test(`${guest}'s order survives ${mishap} at ${which}`, async ({ page, sandbox, signIn }) => {
      if (guest === 'Dana') await signIn();
      const earlier = (await sandbox.control<unknown[]>('GET', 'orders')).length;
      const [method, path] = request.split(' ');
      let calls = 0;
      await page.route(
        (url) => pathMatches(path, url.pathname),
        (route) =>
          route.request().method() === method && calls++ === passed ? MISHAPS[mishap](route) : route.fallback(),
      );
      let loads = 0;
      page.on('load', () => loads++);

      await page.goto('/location/linden-grove/menu');
      const thanks = page.getByText(`Thanks, ${guest}!`);
      await expect(async () => {
        await doWhatTheScreenSays(page);
        expect(await thanks.isVisible()).toBe(true);
      }).toPass({ intervals: [100], timeout: 50_000 });

      await expect.poll(() => calls, 'the request was never made').toBeGreaterThan(passed);
      await expect(page.getByRole('dialog')).toHaveCount(0);
      await expect(filledBag(page)).toBeHidden();
      await expect(thanks).toBeVisible();
      const orders = (await sandbox.control<PlacedOrder[]>('GET', 'orders')).slice(earlier);
      expect(orders).toMatchObject([{ total: 3.01, owner: guest === 'Dana' ? 'dana.rivers@example.com' : null }]);
      const food = orders[0].products.filter(({ totalcost }) => totalcost > 0);
      expect(food).toMatchObject([{ name: 'French Fries', quantity: 1 }]);
      expect(loads).toBe(1);
    });
  }
}

interface PlacedOrder {
  products: { totalcost: number }[];
}

const filledBag = (page: Page) => page.getByRole('link', { name: /^My bag.* [1-9] item/ });

/** One step of a guest who wants fries. They answer what they are asked, and press again what didn't work. */
async function doWhatTheScreenSays(page: Page): Promise<void> {
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))); // the address is ahead of the screen
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const dialog = page.getByRole('dialog').last();
  if (await dialog.isVisible()) return press(page.locator('ion-modal').last().locator('.btn--primary'));
  if (await button('Try Again').isVisible()) return press(button('Try Again'));

  const { pathname } = new URL(page.url());
  if (pathname.endsWith('/menu')) {
    const bag = filledBag(page);
    return press((await bag.isVisible()) ? bag : page.getByRole('link', { name: /Order French Fries/ }));
  }
  if (pathname.endsWith('/french-fries')) return press(button(/^Add To Bag/));
  if (pathname === '/order/my-bag') return press(button('Checkout'));
  if (pathname === '/order/checkout') {
    await fillInCheckout(page);
    return press(placeOrder(page));
  }
}

async function press(control: Locator): Promise<void> {
  await control.filter({ visible: true }).first().click({ timeout: 1000 });
}

async function fillInCheckout(page: Page): Promise<void> {
  const soon = { timeout: 2000 };
  const zip = page.getByRole('textbox', { name: 'Zip' });
  const firstName = await page.getByLabel('First Name').inputValue(soon);
  if (firstName === 'Dana' || ((await zip.isVisible()) && (await zip.inputValue(soon)))) return;
  await page.getByLabel('First Name').fill('Ida', soon);
  await page.getByLabel('Last Name').fill('Moss', soon);
  await page.getByRole('textbox', { name: 'Email' }).fill('ida@example.com', soon);
  await page.getByLabel('Phone Number').fill('6145550123', soon);
  if (!(await zip.isVisible())) await press(page.getByRole('button', { name: 'Credit Card' }));
  const card = { 'Card number': '4111 1111 1111 1111', 'Expiration date': '12/39', 'Security code': '123' };
  for (const [name, value] of Object.entries(card)) {
    await cardField(page, name).fill(value, soon);
  }
  await zip.fill('43091', soon);
}
