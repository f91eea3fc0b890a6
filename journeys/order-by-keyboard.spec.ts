/*
 * Places a whole order with the keyboard only, once on a large screen and once on a very small
 * one. Every step goes to its control by Tab or Shift+Tab from wherever the focus is, so a step
 * that loses the focus or hides it shows up in the next one. After each change of view, the focus
 * is expected on a heading or on the control the guest came from.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './fixtures';
import { fillBag } from './ordering';
import { cardField } from './paying';

/** Presses Tab until the control has the focus; nothing may lie over it there. */
async function tabTo(page: Page, control: Locator): Promise<void> {
  // The direction is settled once, from where the focus is now. In a frame, the document is the
  // frame's own: as long as nothing in it has the focus, its body counts as active, and the answer
  // is Tab.
  const key = (await control.evaluate(comesNext)) ? 'Tab' : 'Shift+Tab';
  // Each round presses the key once and then looks, without a pause between rounds, until the
  // control has the focus.
  await expect(async () => {
    await page.keyboard.press(key);
    expect(await control.evaluate((element) => element.matches(':focus'))).toBe(true);
  }).toPass({ intervals: [0] });
  // Asked repeatedly, since the page may still be scrolling to the control.
  await expect.poll(() => control.evaluate(isUncovered)).toBe(true);
}

function comesNext(element: Element): boolean {
  // Compares places in the document, not on the screen. Like the function below, it is sent to the
  // browser as text, so it can use nothing from this module.
  return !!(document.activeElement!.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING);
}

function isUncovered(element: Element): boolean {
  // Looks at the middle of the element: with left 100 and width 40, that is 120 across. Whatever
  // lies on top there must be the element or something inside it, such as a button's label.
  // Outside the viewport nothing is found, which counts as covered.
  const { left, top, width, height } = element.getBoundingClientRect();
  return element.contains(document.elementFromPoint(left + width / 2, top + height / 2));
}

// Zooming to 400 % leaves a quarter of the room each way: 1280 by 1024 becomes 320 by 256.
for (const [zoom, viewport] of [
  ['100 %', { width: 1280, height: 1024 }],
  ['400 %', { width: 320, height: 256 }],
] as const) {
  test.describe(`at ${zoom} zoom`, () => {
    test.use({ viewport });

    test('a guest orders by keyboard, and always goes on from something that shows', async ({ page }) => {
      test.slow(); // the whole way, Tab by Tab
      const press = async (role: 'button' | 'link', name: string | RegExp) => {
        await tabTo(page, page.getByRole(role, { name }).filter({ visible: true }).first());
        await page.keyboard.press('Enter');
      };
      const type = async (field: Locator, text: string) => {
        await tabTo(page, field);
        await page.keyboard.type(text);
      };
      // A new view has to put the focus on its heading, which is also where the next search by Tab
      // begins.
      const expectStart = (name: string | RegExp) => expect(page.getByRole('heading', { name })).toBeFocused();

      await fillBag(page);
      await press('link', /^Order Classic Burger/);
      await expectStart('Classic Burger');
      await expect(page.getByRole('heading', { name: 'Classic Burger' })).toBeInViewport();
      await press('button', /^Add To Bag/);
      // Adding to the bag leads back to the link through which the product was opened, so the
      // guest goes on from the same place in the menu.
      await expect(page.getByRole('link', { name: /^Order Classic Burger/ })).toBeFocused();

      await press('link', /^My bag/);
      await expectStart(/In your Bag$/i);
      await press('button', 'Decrease quantity for French Fries');
      await expectStart('You sure?');
      await press('button', 'Yes, please remove it');
      await expect(page.getByText('Removed French Fries from your bag.')).toBeAttached();
      await expect(page.getByRole('heading', { name: 'Classic Burger' }).first()).toBeFocused(); // no button: Enter may come twice

      await press('button', 'Checkout');
      await expectStart('Confirm Details');
      await press('button', 'Continue');
      await expectStart(/^When would you like/);
      await press('button', 'Confirm');
      await expectStart('Checkout');
      await type(page.getByLabel('First Name'), 'Ida');
      await type(page.getByLabel('Last Name'), 'Moss');
      await type(page.getByRole('textbox', { name: 'Email' }), 'ida@example.com');
      await type(page.getByLabel('Phone Number'), '6145550123');
      await press('button', 'Credit Card');
      await type(cardField(page, 'Card number'), '4111111111111111');
      await type(cardField(page, 'Expiration date'), '1239');
      await type(cardField(page, 'Security code'), '123');
      await type(page.getByRole('textbox', { name: 'Zip' }), '43091');
      await press('button', /^Place Order/);
      await expectStart(/^You're all set/);
    });
  });
}
