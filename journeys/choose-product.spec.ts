/*
 * Drives a browser through ordering food, from a product's page to the bag, and often reads the
 * price on the add button as proof that a choice counted. The fixtures give each test a fresh
 * sandbox and browser context, so no bag carries over from one test to the next. Choices are found
 * by the words a guest sees or a screen reader hears. Later steps open the bag, or read
 * `#summaryText`, to see what was kept, and `look` checks accessibility and saves pictures on the
 * way.
 */
import { expect, test } from './fixtures';
import { addToBag } from './ordering';

/** Toppings in a row by the window's width, so that the steppers' words have room. */
const TOPPINGS_IN_A_ROW = { 320: 2, 390: 3, 768: 4, 1080: 4, 1440: 5 };

test('a guest builds a burger, adds it, and changes it in the bag', async ({ page, look }) => {
  await page.goto('/location/linden-grove/menu');
  await page.getByRole('link', { name: /^Order Classic Burger/ }).click();
  await expect(page.getByRole('heading', { name: 'Classic Burger', level: 1 })).toBeVisible();
  await page.getByText('Wheat Bun', { exact: true }).click();
  await page.getByText('Bacon', { exact: true }).click();
  await look('product');
  // The expectation below fails if this matches more than one element, so a list counts only when
  // it holds both of these toppings.
  const toppings = page.getByRole('list').filter({ hasText: 'Lettuce' }).filter({ hasText: 'Pickles' });
  for (const [width, columns] of Object.entries(TOPPINGS_IN_A_ROW)) {
    await page.setViewportSize({ width: Number(width), height: 800 });
    // The computed value gives one width per column, so counting the parts between spaces counts
    // the columns. At 320 the table says 2, and the pattern then asks for one width and exactly
    // one more, as in `140px 140px`.
    await expect(toppings).toHaveCSS('grid-template-columns', new RegExp(`^\\S+( \\S+){${columns - 1}}$`));
  }
  await page.getByRole('button', { name: 'Add To Bag - $7.99' }).click();
  await expect(page.getByText('Added Classic Burger to your bag.')).toBeVisible();
  await expect(page).toHaveURL('/location/linden-grove/menu');

  await page.goto('/order/my-bag');
  await page.getByRole('link', { name: /edit/i }).first().click();
  await expect(page.getByRole('button', { name: 'Update Item - $7.99' })).toBeVisible();
  await page.getByRole('button', { name: /^Increase Quantity/ }).click();
  // Two at $7.99 make $15.98. The click waits for a button with that price, so the new quantity is
  // in before the item is updated.
  await page.getByRole('button', { name: 'Update Item - $15.98' }).click();
  await expect(page).toHaveURL('/order/my-bag');
});

test('a guest turns a sandwich into a combo, and is led to what is still missing', async ({ page }) => {
  await page.goto('/location/linden-grove/menu/sandwiches-more/turkey-club');
  await expect(page.getByRole('heading', { name: 'Want to make it a combo?' })).toBeFocused();
  await page.getByRole('button', { name: 'NO THANKS' }).click();
  await page.getByText('Wheat Bun', { exact: true }).click();
  await page.getByRole('button', { name: 'Make it a Combo' }).click();
  await expect(page.getByRole('heading', { name: 'Turkey Club Combo', level: 1 })).toBeVisible();
  // The bun was picked before the switch to the combo, so finding it here shows that the choice
  // was carried over.
  await expect(page.locator('#summaryText')).toContainText('Turkey Club Wheat Bun');
  await page.getByRole('button', { name: /^Add To Bag/ }).click();
  await expect(page.getByText('This selection is required.').first()).toBeVisible();
  // Neither side nor drink has been chosen yet. `:focus` is looked up inside the group, so this
  // passes only once focus has moved to something within it.
  await expect(page.getByRole('group', { name: 'Choose Your Side' }).locator(':focus')).toBeVisible();
});

// Follows how many plain Turkey Clubs are in the bag: three at first, two once the Wheat Bun one
// becomes a combo, still two after two combos that have no sandwich left to replace, and one after
// the Brioche Bun one is changed. The buns tell the three apart.
test('a combo replaces the sandwich that the guest came from, once, and no other', async ({ page }) => {
  test.slow();
  const summary = page.locator('#summaryText');
  // Without `exact`, a longer name such as `Edit Turkey Club Combo` would match as well and spoil
  // the counts.
  const edits = page.getByRole('link', { name: 'Edit Turkey Club', exact: true });
  const openSandwich = () => page.goto('/location/linden-grove/menu/sandwiches-more/turkey-club');
  const addCombo = async () => {
    const dialog = page.locator('ion-modal');
    for (const [group, choice] of [
      ['Choose Your Side', 'French Fries'],
      ['Choose Your Drink', 'House Coffee'],
    ]) {
      await page.getByRole('checkbox', { name: group }).press('Space');
      await dialog.getByText(choice, { exact: true }).click();
      await dialog.getByRole('button', { name: 'Add', exact: true }).click();
      // One locator serves the dialogs of both groups, so the first has to be gone before the next
      // is opened; otherwise the next choice could be looked for in the old dialog.
      await expect(dialog).toBeHidden();
    }
    await page.getByRole('button', { name: /^Add To Bag/ }).click();
  };
  for (const bun of ['Lettuce Wrap', 'Wheat Bun', 'Brioche Bun']) {
    await openSandwich();
    await page.getByRole('button', { name: 'NO THANKS' }).click();
    await page.getByText(bun, { exact: true }).click();
    await addToBag(page, 'Turkey Club');
  }

  await page.goto('/order/my-bag');
  // `nth` counts from zero, so this is the second sandwich. The summary then confirms that it is
  // the one with the Wheat Bun before anything is replaced.
  await page.getByText('Make It A Combo').nth(1).click();
  await expect(summary).toContainText('Wheat Bun');
  await addCombo();
  await expect(edits).toHaveCount(2);

  await page.goBack(); // the same page once more
  await addCombo();
  // Waiting for the message lets this combo reach the bag before the next step leaves the page.
  // The count of sandwiches is checked after the third combo, for both at once.
  await expect(page.getByText('Added Turkey Club Combo to your bag.')).toBeVisible();

  await openSandwich(); // for somebody else
  await page.getByRole('button', { name: 'YES, PLEASE!' }).click();
  await addCombo();
  await expect(edits).toHaveCount(2);

  // Lettuce Wrap and Brioche Bun are left, in the order they were added, so index 1 is the Brioche
  // Bun.
  await edits.nth(1).click();
  await page.getByRole('button', { name: 'Make it a Combo' }).click();
  await expect(summary).toContainText('Turkey Club Brioche Bun');
  await addCombo();
  await expect(edits).toHaveCount(1);
  await edits.click();
  await expect(summary).toContainText('Lettuce Wrap');
});

test('a guest makes a combo their own, down to the dressing of its salad', async ({ page, look }) => {
  // Hands back the promise of the expectation, so a caller has to await it for a wrong price to
  // fail the test at that step.
  const total = (price: string) => expect(page.getByRole('button', { name: `Add To Bag - ${price}` })).toBeVisible();
  await page.goto('/location/linden-grove/menu/combo-meals/crispy-chicken-sandwich-combo');
  await page.getByRole('button', { name: /^Increase for Pickles/ }).click();
  await total('$11.29');
  await page.getByRole('button', { name: 'Premium Add-Ons' }).click();
  // Together the three extras add $4.00, from $11.29 to $15.29. With three chosen the group is
  // full, so Fried Egg can no longer be picked.
  for (const extra of ['Bacon', 'Avocado', 'Add Chili']) await page.getByText(extra, { exact: true }).click();
  await expect(page.getByRole('checkbox', { name: /^Fried Egg/ })).toBeDisabled();
  await total('$15.29');

  const dialog = page.locator('ion-modal');
  await page.getByRole('checkbox', { name: 'Choose Your Side' }).press('Space');
  await dialog.getByText('Side Salad').click();
  // A side salad needs a dressing of its own, so the dialog can't be confirmed until one is
  // chosen.
  await expect(dialog.getByRole('button', { name: 'Add', exact: true })).toBeDisabled();
  await dialog.getByText('Vinaigrette').click();
  await look('dressing');
  await dialog.getByRole('button', { name: 'Add', exact: true }).click();
  await expect(dialog).toBeHidden();
  await page.getByRole('checkbox', { name: 'Choose Your Drink' }).press('Space');
  await dialog.getByText('House Coffee').click();
  await dialog.getByRole('button', { name: 'Add', exact: true }).click();
  // A choice within a choice follows it after a space, while the comma parts one group's choice
  // from the next.
  await expect(page.locator('#summaryText')).toContainText('Side Salad Vinaigrette, House Coffee');
  await page.getByRole('button', { name: 'Add To Bag - $15.69' }).click();
  await expect(page.getByText('Added Crispy Chicken Sandwich Combo to your bag.')).toBeVisible();
});

test('a guest shares out the sides of a dinner', async ({ page }) => {
  await page.goto('/location/linden-grove/menu/combo-meals/strips-dinner');
  const summary = page.locator('#summaryText');
  await page.getByText('Ranch', { exact: true }).click();
  await page.getByText('French Fries', { exact: true }).click();
  // A single choice takes the whole allowance of its group: three sauces and two sides.
  await expect(summary).toContainText('Ranch (3), French Fries (2)');
  for (const choice of ['Honey Mustard', 'Green Beans']) await page.getByText(choice, { exact: true }).click();
  // Each new choice takes one portion from the first, so the sums stay the same: 2 + 1 sauces and
  // 1 + 1 sides. Both sides now differ, which leaves no room for Onion Rings.
  await expect(summary).toContainText('Ranch (2), Honey Mustard, French Fries, Green Beans');
  await expect(page.getByRole('checkbox', { name: /^Onion Rings/ })).toBeDisabled();
  await page.getByRole('button', { name: 'Add To Bag - $11.99' }).click();
  await expect(page.getByText('Added Strips Dinner to your bag.')).toBeVisible();
});

test('a guest takes a strong coffee, and a dessert with a word for the kitchen', async ({ page, sandbox, look }) => {
  const saturday = { store: 1001, at: '20250308 12:10' }; // the cobbler is for the weekend
  // The sandbox and the browser keep separate clocks, which the fixtures have set to a Tuesday.
  // The sandbox moves first and its answer sets the page's clock, before any page is loaded, so
  // that both agree on the day.
  const { now } = await sandbox.control<{ now: string }>('POST', 'clock', saturday);
  await page.clock.setSystemTime(new Date(now));
  await page.goto('/location/linden-grove/menu/drinks/house-coffee');
  await page.getByText('Bold', { exact: true }).click();
  await look('picture-left');
  await page.getByRole('button', { name: 'Add to Order $2.19' }).click();
  await expect(page.getByText('Added House Coffee to your bag.')).toBeVisible();

  await page.goto('/location/linden-grove/menu/desserts/peach-cobbler');
  await page.getByRole('textbox', { name: 'Special Instructions' }).fill('No spoon');
  await look('picture-top');
  await page.getByRole('button', { name: 'Add to Order $4.49' }).click();
  await expect(page.getByText('Added Peach Cobbler to your bag.')).toBeVisible();

  await page.goto('/order/my-bag');
  await expect(page.getByText('Bold', { exact: true }).first()).toBeVisible();
  await expect(page.getByText('No spoon').first()).toBeVisible();
});

test('a guest builds a burger from lists, and finds them open when they change it', async ({ page, look }) => {
  await page.goto('/location/linden-grove/menu/burgers/build-your-own-burger');
  await page.getByRole('button', { name: /^Extra Patties/ }).click();
  await page.getByText('Beef Patty', { exact: true }).click();
  const more = page.getByRole('button', { name: 'Increase quantity for Beef Patty' });
  // The first patty came with the click on its name, so two increases make three, at $2.00 for
  // each step. Three is the limit for the whole group, which is why the Chicken Patty is disabled
  // too.
  for (const price of ['$9.99', '$11.99']) {
    await more.click();
    await expect(page.getByRole('button', { name: `Add To Bag - ${price}` })).toBeVisible();
  }
  await expect(more).toBeDisabled();
  await expect(page.getByRole('checkbox', { name: /^Chicken Patty/ })).toBeDisabled();
  await page.getByRole('textbox', { name: 'Enter who this item is for' }).fill('Ida');
  await addToBag(page, 'Build-Your-Own Burger');

  await page.goto('/order/my-bag');
  await page.getByRole('link', { name: /edit/i }).first().click();
  // Nobody has opened the list on this visit: it has to come up open because it holds a choice.
  await expect(page.getByRole('button', { name: /^Extra Patties/ })).toHaveAttribute('aria-expanded', 'true');
  await expect(page.getByRole('checkbox', { name: /^Beef Patty/ })).toBeChecked();
  await expect(page.getByRole('textbox', { name: 'Enter who this item is for' })).toHaveValue('Ida');
  await look('lists');
});
