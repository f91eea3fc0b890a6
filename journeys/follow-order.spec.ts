import type { Page } from '@playwright/test';
import { fromReferenceText, toReferenceText } from '../src/app/core/state/store/reference-text';
import { expect, test } from './fixtures';

const CHILI = { productid: 1_001_027, quantity: 1, choices: [] };

test('a guest calls an order off and has the same again', async ({ page, signIn, look }) => {
  await signIn();
  await page.goto('/order/recents');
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
  const { id: basket } = await sandbox.api('POST', 'olo/baskets/create', { vendorid: 1001 });
  await sandbox.api('POST', `olo/baskets/${basket}/products/batch`, { products: [CHILI] });
  await sandbox.api('PUT', `olo/baskets/${basket}/deliverymode`, { deliverymode: 'dinein' });
  const { total } = await sandbox.api('PUT', `olo/baskets/${basket}/timewanted`, { ismanualfire: true });
  const card = { billingmethod: 'creditcardtoken', token: 'pm_ok_visa_1111', amount: total };
  const order = await sandbox.api('POST', `pci/submit/${basket}`, { billingaccounts: [card] });

  await page.goto(`/order/confirmation?selectedorder=${order.id}`);
  await page.getByRole('button', { name: 'Dismiss' }).click();
  await page.getByRole('button', { name: "I'm On The Way" }).click();
  await page.reload();
  await page.getByRole('button', { name: "I'm here" }).click();
  await page.getByRole('button', { name: "Yes, I'm Here" }).click();
  await expect(page.getByRole('heading', { name: 'Ready in 5-8 Minutes' })).toBeVisible();
  await expect(page.locator('[aria-busy]')).toHaveCount(0);
  await look('kitchen');
  expect((await sandbox.api('GET', `olo/orders/${order.id}`)).status).toBe('In Progress');
});

test('a guest sees in the banner how an order is doing', async ({ page, sandbox, signIn, look }) => {
  const { authToken, profiles } = await signIn();
  const ask = (method: string, path: string, body?: object) => sandbox.api(method, path, body, authToken.token);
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

  await sandbox.control('POST', `orders/${order.id}/status`, { status: 'Completed' });
  const { now } = await sandbox.control('POST', 'clock', { advance: 14 * 60 });
  await page.clock.setSystemTime(new Date(now));
  await page.clock.fastForward(10_000);
  await expect(banner).toBeHidden();
});

/** Leaves the order in the browser's storage, as the confirmation page does. */
async function followOrder(page: Page, order: Record<string, string>): Promise<void> {
  const state = fromReferenceText(await page.evaluate(() => localStorage.getItem('reduxStore')!));
  state.localAppState.activeOrders = JSON.stringify({ [order['orderId']]: order });
  await page.evaluate((text) => localStorage.setItem('reduxStore', text), toReferenceText(state));
  await page.reload();
}
