/*
 * Follows orders that begin with a product instead of a restaurant's menu, and items that change
 * once they are in the bag. In the first journey a guest opens a burger on the chain-wide menu,
 * picks a restaurant in a flyout and returns to the same burger, now with a price. In the second a
 * sandwich in the bag becomes a combo, which is then edited in place.
 */
import { expect, test } from './fixtures';
import { addToBag } from './ordering';

test('a guest finds a burger first, then a restaurant for it', async ({ page, sandbox, look }) => {
  const flyoutScript = /\/finder-\w+\.js$/;
  // Set before the first load, so that no early request for the script gets through. The first
  // press of Start Order then fails, and the route is lifted before the second, which has to fetch
  // the script again.
  await page.route(flyoutScript, (route) => route.abort());
  await page.goto('/menu');
  await page.getByRole('link', { name: /^Order Classic Burger/ }).click();
  await expect(page.getByText('Start your order to see available sizes')).toBeVisible();
  await look('product');

  await page.getByRole('button', { name: 'Start Order' }).click();
  await expect(page.getByText('The list of restaurants could not be loaded.')).toBeVisible();
  await page.unroute(flyoutScript);
  await page.getByRole('button', { name: 'Got It' }).click();
  await page.getByRole('button', { name: 'Start Order' }).click();
  const flyout = page.getByRole('dialog', { name: /^Find A Tarvo's/ });
  await flyout.getByRole('combobox').fill('Juniper');
  await flyout.getByRole('option').first().click();
  // Has to be in place before the click that creates the bag, and keeps the busy sign up long
  // enough to be seen.
  await sandbox.control('POST', 'faults', { method: 'POST', path: '/api/olo/baskets/create', delay: 1500 });
  await flyout.getByRole('button', { name: 'Start Order at Linden Grove' }).click();
  await expect(page.locator('default-busy')).toBeVisible(); // the flyout has closed, and the order is yet to begin
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page).toHaveURL('/location/linden-grove/menu/burgers/classic-burger');
  await page.getByRole('navigation', { name: 'breadcrumbs' }).getByRole('link', { name: 'Menu' }).click();
  await page.getByRole('link', { name: /^Order Classic Burger/ }).click();
  await page.getByRole('button', { name: 'Add To Bag - $6.49' }).click();
  await expect(page.getByText('Added Classic Burger to your bag.')).toBeVisible();
});

test('a guest makes a sandwich of their bag a combo, and changes its side', async ({ page, look }) => {
  // Waits until the dialog has closed, so that a second call right after doesn't meet the dialog
  // of the first.
  const choose = async (group: string, option: string) => {
    await page.getByRole('group', { name: group }).getByText(group).last().click();
    const dialog = page.locator('ion-modal'); // its role stands in the shadow tree, beside what it holds
    await dialog.getByText(option, { exact: true }).click();
    await dialog.getByRole('button', { name: 'Add', exact: true }).click();
    await expect(dialog).toBeHidden();
  };
  await page.goto('/location/linden-grove/menu/sandwiches-more/turkey-club');
  await look('offer');
  await page.getByRole('button', { name: 'NO THANKS' }).click();
  // This choice has to carry over into the combo, where the summary is checked for it.
  await page.getByText('Wheat Bun', { exact: true }).click();
  await addToBag(page, 'Turkey Club');

  await page.goto('/order/my-bag');
  await page.getByText('Make it a combo').click();
  await expect(page.locator('#summaryText')).toContainText('Wheat Bun');
  await choose('Choose Your Side', 'French Fries');
  await choose('Choose Your Drink', 'Lemonade');
  await look('combo');
  await page.getByRole('button', { name: /^Add To Bag/ }).click();
  await expect(page).toHaveURL('/order/my-bag');
  await expect(page.getByRole('link', { name: 'Edit Turkey Club Combo' })).toBeVisible();
  await expect(page.getByRole('link', { name: 'Edit Turkey Club', exact: true })).toHaveCount(0); // the combo took its place

  await page.getByRole('link', { name: 'Edit Turkey Club Combo' }).click();
  await expect(page.locator('#summaryText')).toContainText('French Fries');
  await choose('Choose Your Side', 'Onion Rings');
  // The new side is part of the price on the button, and the bag has to show the same $12.29 after
  // the update.
  await page.getByRole('button', { name: 'Update Item - $12.29' }).click();
  await expect(page).toHaveURL('/order/my-bag');
  await expect(page.locator('app-custom-bag').getByText('$12.29').first()).toBeVisible();
});
