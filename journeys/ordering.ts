import { type Page, expect } from '@playwright/test';

/** Adds the product whose page is open, and waits until the guest is told so. */
export async function addToBag(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: /^Add To Bag/ }).click();
  await expect(page.getByText(`Added ${name} to your bag.`)).toBeVisible();
}

/** The shortest way to a bag with food in it, at Linden Grove. */
export async function fillBag(page: Page): Promise<void> {
  await page.goto('/location/linden-grove/menu/sides/french-fries');
  await addToBag(page, 'French Fries');
}

/** From the bag to the checkout, with the way and the time that are offered first. */
export async function checkOut(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Checkout' }).click();
  await page.getByRole('button', { name: 'Continue' }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page).toHaveURL('/order/checkout');
}
