/*
 * Takes a bag from its first item to the checkout, for carry-out, delivery and curbside. `add`
 * puts in an item by way of its product page, and `cost` finds the amounts on the bill, which the
 * tests compare as exact text. Those amounts follow from the steps before them, so moving a step
 * changes what has to be expected. Faults slow down a promo code or keep the bag from loading, to
 * check that the page stays where the guest scrolled and that a second attempt works.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

/**
 * `product` is a category and a product as they stand in the address, like
 * "sides/mashed-potatoes". Waiting for the return to the menu lets the caller go elsewhere without
 * cutting off the request for the item.
 */
async function add(page: Page, product: string, store = 'linden-grove'): Promise<void> {
  await page.goto(`/location/${store}/menu/${product}`);
  await page.getByRole('button', { name: /^Add To Bag/ }).click();
  await expect(page).toHaveURL(`/location/${store}/menu`);
}

/** How many suggested products fit beside each other, by the window's width. */
const SUGGESTIONS_IN_VIEW = { 390: 2, 600: 3, 768: 4, 1000: 5, 1024: 3, 1440: 4 };

/** A line of the bill, wherever the page shows it. */
const cost = (page: Page, name: string) =>
  page.locator('app-bill').getByText(name, { exact: true }).locator('xpath=following-sibling::dd');

test('a guest puts the bag in order, and goes on with a code and a later time', async ({ page, look }) => {
  await add(page, 'burgers/classic-burger');
  await add(page, 'sides/mashed-potatoes');
  await page.goto('/order/my-bag');
  await page.getByRole('button', { name: 'Increase Quantity for Classic Burger' }).click();
  // Two burgers at $6.49 make $12.98, and the potatoes add $2.99. Once they are removed below,
  // $12.98 has to remain.
  await expect(cost(page, 'Subtotal')).toHaveText('$15.97');
  await expect(page.getByText('Brioche Bun, Lettuce, Tomato, Onion, Pickles', { exact: true }).first()).toBeVisible();
  await look('bag');
  // Rounds down, so a slide that is cut off at the edge doesn't count: a row of 350 pixels with
  // slides of 150 gives 2. The function runs in the page and can't use variables of the test.
  const inView = (row: Element) => Math.floor(row.clientWidth / row.querySelector('.slides > *')!.clientWidth);
  // The count drops from 5 at a width of 1000 to 3 at 1024, so it can't be worked out from the
  // width alone. Keys of an object come back as strings, hence `Number(width)`.
  for (const [width, count] of Object.entries(SUGGESTIONS_IN_VIEW)) {
    await page.setViewportSize({ width: Number(width), height: 800 });
    expect(await page.locator('app-slide-row').first().evaluate(inView)).toBe(count);
  }

  // Accepts either wording of the button. The locator looks the button up anew at each use, so it
  // still works after the guest has kept the item.
  const fewer = page.getByRole('button', { name: /^(Decrease|Remove).* Mashed Potatoes/ });
  await fewer.click();
  await page.getByRole('button', { name: "No, I'll keep it" }).click();
  await expect(cost(page, 'Subtotal')).toHaveText('$15.97');
  await fewer.click();
  await page.getByRole('button', { name: 'Yes, please remove it' }).click();
  await expect(cost(page, 'Subtotal')).toHaveText('$12.98');

  const code = page.getByLabel('Enter Promo Code');
  await code.fill('NOPE');
  await code.press('Enter');
  // Asks for some description, whatever its words: the error has to be tied to the field and not
  // merely stand near it.
  await expect(code).toHaveAccessibleDescription(/\w/);
  await expect(code).toBeFocused();
  await code.fill('SAVE5');
  await code.press('Enter');
  await expect(cost(page, 'Promo')).toHaveText('- $5.00');
  // A status meant for screen readers may be out of sight, so it's enough that it is in the page.
  await expect(page.getByRole('status').getByText('Promo code SAVE5 applied.')).toBeAttached();
  await expect(page.getByRole('heading', { name: 'Promo Code' })).toBeFocused(); // where a second Enter takes nothing away

  await page.getByRole('button', { name: 'Checkout' }).press('Enter');
  await expect(page.getByRole('heading', { name: 'Confirm Details' })).toBeVisible();
  const usual = page.viewportSize()!;
  await page.setViewportSize({ width: 320, height: 256 }); // zoomed to 400 %
  const store = page.locator('ion-modal').getByRole('button', { name: /^Linden Grove/ });
  await store.scrollIntoViewIfNeeded();
  // A ratio of 1 wants the whole button in view, so a dialog that cuts it off in this low window
  // fails.
  await expect(store).toBeInViewport({ ratio: 1 });
  await page.setViewportSize(usual);
  await page.getByRole('button', { name: /^Continue with/ }).click();
  await page.getByText('Later today').click();
  await page.emulateMedia({ forcedColors: 'active' }); // a contrast theme, which paints no shadows
  // Reads the outline from the element after the radio, which is the one that shows the choice.
  // With shadows gone, the outline has to tell the chosen time from the other.
  const outline = (time: string) =>
    page.getByRole('radio', { name: time }).evaluate((radio) => getComputedStyle(radio.nextElementSibling!).outline);
  expect(await outline('Later today')).not.toBe(await outline('ASAP'));
  await expect(page.locator('app-custom-product-category svg')).toBeHidden(); // the tick for cutlery, which nobody chose
  await page.emulateMedia({ forcedColors: 'none' });
  await page.getByRole('combobox', { name: 'Select a time' }).selectOption('5:30 PM');
  await look('time');
  await page.getByRole('button', { name: 'Confirm pickup time' }).click();
  await expect(page).toHaveURL('/order/checkout');
  await page.goBack();
  // The time has to survive the way to the checkout and back. The list writes it with a space, the
  // link without.
  await expect(page.getByRole('link', { name: '5:30PM' })).toBeVisible();
});

// Runs the same journey twice, once with Enter and PageUp and once with a click and a scroll.
for (const byKey of [false, true]) {
  const guest = byKey ? 'with a keyboard' : 'on a phone';
  test(`a guest ${guest} scrolls on while the store looks at a code, and the page stays there`, async ({
    page,
    sandbox,
  }) => {
    await page.setViewportSize({ width: 390, height: 844 });
    await add(page, 'burgers/classic-burger');
    await page.goto('/order/my-bag');
    const code = page.getByLabel('Enter Promo Code');
    await code.fill('SAVE5');
    // Leaves time to scroll before the answer comes, so it has to be set before the code is sent.
    await sandbox.control('POST', 'faults', { method: 'PUT', path: '/api/olo/baskets/*/coupon', delay: 700 });
    await (byKey ? code.press('Enter') : page.getByRole('button', { name: 'Apply' }).click());
    if (byKey) await page.keyboard.press('PageUp');
    else await page.getByRole('heading', { name: 'In your Bag' }).scrollIntoViewIfNeeded();
    const heading = page.getByRole('heading', { name: 'Promo Code' });
    // The focus marks the moment when the answer has been dealt with. Checking the position before
    // that would prove nothing, because moving the focus is what usually scrolls an element into
    // view.
    await expect(heading).toBeFocused();
    await expect(heading).not.toBeInViewport();
  });
}

test('a guest has the bag delivered, and tips the driver', async ({ page, look }) => {
  await add(page, 'burgers/classic-burger');
  await page.goto('/order/my-bag');
  await page.getByRole('link', { name: 'Carry-Out' }).click();
  await page.getByRole('button', { name: 'Switch to Delivery' }).click();
  // The buttons before and after this question have the same name. Waiting for the text keeps the
  // second press from coming before there is something to confirm.
  await expect(page.getByText('Do you want to switch to delivery?')).toBeVisible();
  await page.getByRole('button', { name: 'Switch to Delivery' }).click();
  await page.getByLabel('Enter your Delivery Address').pressSequentially('12 Juniper');
  await page.getByRole('option', { name: /Linden Grove/ }).click();
  await page.getByRole('button', { name: 'Start Order' }).click();
  await expect(page).toHaveURL(/\/menu/);

  await page.goto('/order/my-bag');
  await expect(page.getByRole('link', { name: '12 Juniper Lane, Linden Grove, OH 43091' })).toBeVisible();
  await page.getByRole('checkbox', { name: '20%' }).click();
  // 20% of $6.49 is $1.298, rounded to $1.30.
  await expect(cost(page, 'Tip')).toHaveText('$1.30');
  await page.getByRole('checkbox', { name: 'Other' }).click();
  await page.getByLabel('Other tip amount').click();
  // The keys go to the field that the click gave the focus. The digits count as cents, so 250
  // becomes $2.50.
  await page.keyboard.type('250'); // in place of the tip that stands there
  await look('tip');
  await page.getByRole('button', { name: 'Apply tip' }).click();
  await expect(cost(page, 'Tip')).toHaveText('$2.50');
  await page.getByRole('button', { name: 'Checkout' }).click(); // the driver knows where and when
  await expect(page).toHaveURL('/order/checkout');
});

test('a guest has the order brought to the car', async ({ page, sandbox, look }) => {
  await page.goto('/location/harbor-street/menu?mode=curbside');
  // A function, so that `expect.poll` can ask again: the change follows the creation of the bag,
  // and a single look could come too early.
  const changes = () => sandbox.control('GET', 'requests?method=PUT&path=/api/olo/baskets/*/deliverymode');
  await expect.poll(changes, 'the new bag goes to the car, too').toHaveLength(1);
  // Names the store, as the default would add the item at Linden Grove and not to the bag begun
  // here.
  await add(page, 'sides/mashed-potatoes', 'harbor-street');
  await page.goto('/order/my-bag');
  await page.getByRole('button', { name: 'Checkout' }).click();
  await page.getByRole('button', { name: /^Continue with/ }).click();
  await page.getByRole('button', { name: 'Confirm pickup time' }).click();
  // Pressed with the car's fields still empty, which has to bring the focus to the first of them.
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByLabel('Vehicle Make')).toBeFocused();
  await look('car');
  await page.getByLabel('Vehicle Make').fill('Wagon');
  await page.getByLabel('Vehicle Color').fill('R2');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Vehicle Color is not valid.')).toBeVisible();
  // The refused value stays in the field, so the guest can correct it.
  await expect(page.getByLabel('Vehicle Color')).toHaveValue('R2');

  await page.getByLabel('Vehicle Color').fill('Green');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page).toHaveURL('/order/checkout');
  // Save was pressed three times, twice without success, yet the bag is validated once.
  expect(await sandbox.control('GET', 'requests?path=/api/olo/baskets/*/validate')).toHaveLength(1);
});

test('a bag that does not come leaves a way on', async ({ page, sandbox }) => {
  await add(page, 'burgers/classic-burger');
  // Both the page and the start of the site ask for it.
  await sandbox.control('POST', 'faults', { method: 'GET', path: '/api/olo/baskets/*', status: 503, times: 2 });
  await page.goto('/order/my-bag');
  // The two failures are used up by now, so this attempt gets the bag.
  await page.getByRole('button', { name: 'Try Again' }).click();
  await expect(page.getByRole('button', { name: 'Checkout' })).toBeVisible();
});
