import type { Page } from '@playwright/test';

/** The body of the request that places an order. */
export interface Submission {
  billingaccounts: { billingmethod: string; amount: number; cardnumber?: string }[];
}

export const placeOrder = (page: Page) => page.getByRole('button', { name: /^Place Order/ }).filter({ visible: true });

/** A field of the payment service, in a frame of its own. */
export const cardField = (page: Page, name: string) => page.frameLocator(`iframe[title="${name}"]`).getByLabel(name);

export async function typeContact(page: Page): Promise<void> {
  await page.getByLabel('First Name').fill('Ida');
  await page.getByLabel('Last Name').fill('Moss');
  await page.getByRole('textbox', { name: 'Email' }).fill('ida@example.com');
  await page.getByLabel('Phone Number').pressSequentially('6145550123');
}

/** Into the fields of the checkout script or the card proxy, as the builds that ship show them. */
export async function typeCard(page: Page, number: string): Promise<void> {
  await cardField(page, 'Card number').fill(number);
  await page.getByLabel('Enter expiration date').fill('12/39');
  await cardField(page, 'Security code').fill('123');
  await page.getByRole('textbox', { name: 'Zip' }).fill('43091');
}

/** Into the card elements of the sandbox's build, where the expiration has a frame too. */
export async function typeCardElements(page: Page, number: string): Promise<void> {
  await cardField(page, 'Card number').fill(number);
  await cardField(page, 'Expiration date').fill('12/39');
  await cardField(page, 'Security code').fill('123');
  await page.getByRole('textbox', { name: 'Zip' }).fill('43091');
}
