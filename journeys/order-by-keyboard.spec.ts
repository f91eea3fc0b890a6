import type { Locator, Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { fillBag } from './ordering';
import { typeCardElements, typeContact } from './paying';

/** Comes to a control with the last of many presses of Tab; nothing may lie over it there. */
async function tabTo(page: Page, control: Locator): Promise<void> {
  await control.focus();
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Tab');
  await expect(control).toBeFocused();
  await expect.poll(() => control.evaluate(isUncovered)).toBe(true);
}

function isUncovered(element: Element): boolean {
  const { left, top, width, height } = element.getBoundingClientRect();
  return element.contains(document.elementFromPoint(left + width / 2, top + height / 2));
}

for (const [zoom, viewport] of [
  ['100 %', { width: 1280, height: 1024 }],
  ['400 %', { width: 320, height: 256 }],
] as const) {
  test.describe(`at ${zoom} zoom`, () => {
    test.use({ viewport });

    test('a guest orders by keyboard, and always goes on from something that shows', async ({ page }) => {
      const press = async (role: 'button' | 'link', name: string | RegExp) => {
        await tabTo(page, page.getByRole(role, { name }).filter({ visible: true }).first());
        await page.keyboard.press('Enter');
      };
      const expectStart = (name: string | RegExp) => expect(page.getByRole('heading', { name })).toBeFocused();

      await fillBag(page);
      await press('link', /^Order Classic Burger/);
      await expectStart('Classic Burger');
      await press('button', /^Add To Bag/);
      await expect(page.getByRole('link', { name: /^Order Classic Burger/ })).toBeFocused();

      await press('link', /^My bag/);
      await expectStart(/In your Bag$/i);
      await press('button', 'Decrease quantity for French Fries');
      await expectStart('You sure?');
      await press('button', 'Yes, please remove it');
      await expect(page.getByText('Removed French Fries from your bag.')).toBeAttached();
      await expect(page.getByRole('button', { name: 'Decrease quantity for Classic Burger' })).toBeFocused();

      await press('button', 'Checkout');
      await expectStart('Confirm Details');
      await press('button', 'Continue');
      await expectStart(/^When would you like/);
      await press('button', 'Confirm');
      await expectStart('Checkout');
      await typeContact(page);
      await press('button', 'Credit Card');
      await typeCardElements(page, '4111 1111 1111 1111');
      await press('button', /^Place Order/);
      await expectStart(/^You're all set/);
    });
  });
}
