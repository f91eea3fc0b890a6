import { productionSettings as live } from '../src/app/core/settings/production-settings';
import { type Requests, expect, test } from './fixtures';
import { addToBag, checkOut, fillBag } from './ordering';
import { type Submission, cardField, placeOrder, typeCard, typeContact } from './paying';

test.use({ deployment: 'web' });

const STREETS = { version: 8, sources: {}, layers: [{ id: 'land', type: 'background' }] };

test('a guest finds a restaurant on the street map, and pays through the checkout script', async ({
  page,
  sandbox,
  look,
}) => {
  test.slow(); // the whole way, with a map drawn by the processor
  const styleAddress = `${live.radarBaseUrl}/maps/styles/${live.radarMapStyle}`;
  await page.route(styleAddress, (route) =>
    route.fulfill({ json: STREETS, headers: { 'access-control-allow-origin': '*' } }),
  );
  await sandbox.control('POST', 'settings', { wallets: true });

  const styleRequest = page.waitForRequest(styleAddress);
  await page.goto('/order/finder');
  await page.getByRole('combobox').fill('Juniper');
  await page
    .getByRole('option', { name: /12 Juniper Lane/ })
    .first()
    .click();
  await page.getByRole('button', { name: /view map/ }).click();
  expect((await styleRequest).headers()['authorization']).toBe(live.radarKey);
  await expect(page.getByText('© Radar').filter({ visible: true })).toBeVisible();
  await page
    .getByRole('group', { name: 'Location: Linden Grove' })
    .getByRole('button', { name: /^Start Order/i })
    .click();
  await page.getByRole('button', { name: 'Continue' }).click();

  await page.getByRole('link', { name: /^Order French Fries/ }).click();
  await addToBag(page, 'French Fries');
  await page.getByRole('link', { name: /^My bag/ }).click();
  await checkOut(page);

  await typeContact(page);
  await page.getByRole('button', { name: 'Credit Card' }).click();
  await typeCard(page, '4000 0000 0000 0002');
  await placeOrder(page).click();
  await expect(page.getByRole('alert').getByText('Your card was declined.')).toBeVisible();
  await expect(page.getByTitle('Pay with your digital wallet')).toHaveCount(0); // the store takes one, but nothing could open it
  await look('declined');

  await cardField(page, 'Card number').fill('4111 1111 1111 1111');
  await placeOrder(page).click();
  await expect(page.getByText('Thanks, Ida!')).toBeVisible();
  expect(await sandbox.control('GET', 'orders')).toContainEqual(expect.objectContaining({ total: 3.01 }));
  expect(await sandbox.control('GET', 'requests?path=/api/pci/submit/*')).toEqual([]);
});

test('the card proxy takes the card when the checkout script does not come', async ({ page, sandbox, look }) => {
  await page.route(live.oloCheckoutJs!, (route) => route.abort());
  await fillBag(page);
  await page.goto('/order/checkout');
  await typeContact(page);
  await page.getByRole('button', { name: 'Credit Card' }).click();
  await typeCard(page, '4111 1111');
  await placeOrder(page).click();
  await expect(page.getByText('Credit card number is required.')).toBeVisible();
  await look('incomplete');

  await cardField(page, 'Card number').fill('4111 1111 1111 1111');
  await placeOrder(page).click();
  await expect(page.getByText('Thanks, Ida!')).toBeVisible();
  const [{ body }, ...more] = await sandbox.control<Requests<Submission>>('GET', 'requests?path=/api/pci/submit/*');
  expect(more).toEqual([]);
  expect(body.billingaccounts).toMatchObject([{ billingmethod: 'creditcard', amount: 3.01, expiryyear: 2039 }]);
  expect(body.billingaccounts[0].cardnumber).not.toMatch(/^[\d ]+$/); // an alias
});

test.describe('at the catering site’s own address', () => {
  test.use({ deployment: 'catering' });

  test('a guest meets the catering menu', async ({ page }) => {
    await page.goto('/');
    await expect(page.getByRole('heading', { name: 'Explore Our Catering Menu' })).toBeVisible();
    await page.getByRole('link', { name: /Burger Bar for Ten/ }).click();
    await expect(page.getByRole('heading', { name: 'Burger Bar for Ten', level: 1 })).toBeVisible();
  });
});
