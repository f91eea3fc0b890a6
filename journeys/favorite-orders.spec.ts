/*
 * Takes a signed-in guest through past orders, favorites and rewards. Both tests call `signIn`
 * before the first `goto`, because it plants the session in the browser's storage by a script that
 * runs as a page loads. The first test keeps one order under a name, orders it again and removes
 * it; the second starts from the rewards page.
 */
import { expect, test } from './fixtures';

test('a guest keeps an order as a favorite and has it again', async ({ page, signIn, look }) => {
  await signIn();
  await page.goto('/order/recents');
  // A locator is looked up anew at each use, so the same one finds this order again after its
  // button has changed from `to favorites` to `from favorites`.
  const delivery = page.getByRole('group', { name: 'Recent order' }).filter({ hasText: 'Onion Rings' });
  await delivery.getByRole('button', { name: 'to favorites' }).click();
  await page.getByRole('textbox').fill('Movie Night');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(delivery.getByRole('button', { name: 'from favorites' })).toBeVisible();
  await look('recents');

  // The arrow key alone has to move focus and bring up the favorites, since no click follows
  // before their content is checked.
  await page.getByRole('tab', { name: 'Recent' }).press('ArrowRight');
  await expect(page.getByRole('tab', { name: 'Favorites' })).toBeFocused();
  const favorite = page.getByRole('group', { name: 'Movie Night', exact: true });
  await expect(favorite).toContainText('Onion Rings');
  await look('favorites');
  await favorite.getByRole('button', { name: 'Order again' }).click();
  await expect(page).toHaveURL('/order/my-bag');
  await expect(page.getByRole('heading', { name: 'Onion Rings' }).first()).toBeVisible();

  await page.goBack();
  await page.getByRole('tab', { name: 'Favorites' }).click();
  await favorite.getByRole('button', { name: 'Remove Movie Night' }).click();
  // `exact` keeps this to the button that confirms; `Remove Movie Night` contains the same word.
  await page.getByRole('button', { name: 'Remove', exact: true }).click();
  await expect(favorite).toBeHidden();
  await page.getByRole('tab', { name: 'Rewards' }).click();
  await expect(page.getByRole('group', { name: 'Free Lemonade' })).toBeVisible();
  await look('rewards');
});

test('a guest asks how points work, and is led to those of a past order', async ({ page, signIn, look }) => {
  await signIn();
  await page.goto('/my-rewards');
  await page.getByRole('button', { name: /^How loyalty points work/ }).click();
  await expect(page.getByRole('dialog', { name: "Get free Tarvo's!" })).toBeVisible();
  await look('points');
  await page.getByRole('button', { name: 'Earn Point on a Past Order' }).click();
  await expect(page.getByRole('heading', { name: 'Earn after you eat' })).toBeFocused();
});
