/*
 * Checks the built site's scripts: when they are fetched and how many there are, what a browser
 * that can't parse them shows, and whether the documented policy matches those written into the
 * page. The last test only reads files, so `dist/sandbox` has to be built first.
 */
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from './fixtures';
import { ROOT } from './native-plugins';

test('the script of an order comes in few files, each step before the guest takes it', async ({ page }) => {
  const scripts: string[] = [];
  page.on('request', (request) => request.resourceType() === 'script' && scripts.push(request.url()));
  // Polls, since a file may arrive well after the page is usable. For `product` it looks for an
  // address such as `/product-a1B2c3D4.js`, with eight word characters before the ending.
  const expectFetched = (step: string) =>
    expect.poll(() => scripts, { timeout: 20_000 }).toContainEqual(expect.stringMatching(`/${step}-\\w{8}\\.js`));

  await page.goto('/location/linden-grove/menu');
  await expectFetched('product');
  await page.locator('.c-product-card').first().click();
  await expectFetched('bag');
  await page.getByRole('button', { name: /^Add To Bag/ }).click();
  await expect(page).toHaveURL('/location/linden-grove/menu');
  await page.getByRole('link', { name: /^My bag/ }).click();
  await expect(page.getByRole('button', { name: 'Checkout' })).toBeVisible();
  await expectFetched('checkout');
  expect(scripts.length).toBeLessThanOrEqual(40);
});

test('a browser that cannot read the script says so', async ({ context }) => {
  await context.route(/\/menu$|\.js$/, async (route) => {
    const response = await route.fetch();
    // The youngest syntax in it: older browsers stop there.
    await route.fulfill({ response, body: (await response.text()).replace(/\bstatic\s*\{/g, 'static ?{') });
  });
  // Opened from the context, not taken from the `page` fixture, which would fail the test for the
  // very syntax error provoked here.
  const page = await context.newPage();
  await page.goto('/menu');
  await expect(page.getByRole('alert')).toHaveText(/^This browser is too old/);
  await page.screenshot({ path: 'journeys/pictures/too-old.png' });
});

test('the security policy in the docs admits the scripts that stand in the page itself', () => {
  const read = (path: string) => readFileSync(join(ROOT, path), 'utf8');
  const scripts = read('dist/sandbox/browser/index.html').matchAll(/<script>(.*?)<\/script>/gs);
  // The hash covers the exact text between the tags, spaces and line breaks included. The docs
  // must list the hashes in the page's order, with none left over.
  const hashes = [...scripts].map(([, text]) => createHash('sha256').update(text).digest('base64'));
  expect(read('docs/going-live.md').match(/(?<='sha256-)[^']+/g)).toEqual(hashes);
});
