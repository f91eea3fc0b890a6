import type { Page } from '@playwright/test';
import { fromReferenceText, toReferenceText } from '../src/app/core/state/store/reference-text';
import { expect, test } from './fixtures';

const CHILI = { productid: 1_001_027, quantity: 1, choices: [] };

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
  await page.goBack();
  await expect(banner).toBeVisible();

  await sandbox.control('POST', `orders/${order.id}/status`, { status: 'Completed' });
  const { now } = await sandbox.control('POST', 'clock', { advance: 14 * 60 });
  await page.clock.setFixedTime(new Date(now));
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
