/*
 * Checks the ways in which a guest reaches food: the chain-wide menu, the menu of one restaurant,
 * the sitemap, the keyboard, a catering address and a phone. The journeys watch the address, the
 * scroll position and the focus while the guest jumps between categories and goes back and forth.
 * The sandbox's log of requests shows that data isn't fetched more often than needed, and its
 * faults show what the guest sees when the store refuses or a menu fails.
 */
import { type Requests, expect, test } from './fixtures';

test('a guest looks through the menu', async ({ page, sandbox, look }) => {
  await page.goto('/');
  await expect(page.getByRole('heading', { name: 'Explore Our Menu' })).toBeVisible();
  await expect(page.getByRole('link', { name: 'Order Classic Burger CAL 540 - 980 now' })).toBeVisible();
  await expect(page).toHaveURL('/menu');
  await expect(page.getByText('$6.49')).toHaveCount(0); // prices differ between restaurants
  // Looks once, without retrying, which is enough because the menu is on the page by now. One
  // request also means that going from `/` to `/menu` didn't load it a second time.
  expect(await sandbox.control('GET', 'requests?path=/api/olo/restaurants/1000/menu')).toHaveLength(1);
  await look('menu');

  const categories = page.getByRole('navigation', { name: 'Menu categories' });
  await categories.getByRole('button', { name: 'Drinks' }).click();
  await expect(page.getByRole('heading', { name: 'Drinks' })).toBeInViewport();
  await expect(categories.getByRole('button', { name: 'Drinks' })).toHaveAttribute('aria-current', 'true');

  await page.getByRole('link', { name: /^Order Lemonade/ }).click();
  await expect(page).toHaveURL('/menu/drinks/lemonade');
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Drinks' })).toBeInViewport(); // where the guest left it

  // Reached by address and not by a click, so the page has to scroll by itself once the menu is
  // there.
  await page.goto('/menu/desserts');
  await expect(page.getByRole('heading', { name: 'Desserts' })).toBeInViewport();
});

test('a guest finds a dessert in the sitemap', async ({ page, look }) => {
  await page.goto('/menu/sitemap');
  await expect(page.getByRole('link', { name: 'Desserts' })).toBeVisible();
  await look('sitemap');
  await page.getByRole('link', { name: 'Fudge Brownie' }).click();
  await expect(page).toHaveURL('/menu/desserts/fudge-brownie');
});

// Enter on a category has to move the focus as well as the view. The next Tab then lands on a
// product of that category instead of the next category button.
test('a guest with a keyboard jumps to a category, and finds their place again', async ({ page }) => {
  await page.goto('/menu');
  const category = (name: string) =>
    page.getByRole('navigation', { name: 'Menu categories' }).getByRole('button', { name });
  await category('Salads & Bowls').press('Enter');
  await expect(page.getByRole('heading', { name: 'Salads & Bowls' })).toBeFocused();
  await page.keyboard.press('Tab');
  const salad = page.getByRole('link', { name: /^Order Garden Salad/ });
  await expect(salad).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL('/menu/salads-bowls/garden-salad');
  await page.goBack();
  await expect(salad).toBeFocused();
  // Forward and Back once more: the remembered place has to survive being used a first time.
  await page.goForward();
  // Makes sure that Forward has taken effect before the next step goes back.
  await expect(salad).toBeHidden();
  await page.goBack();
  await expect(salad).toBeInViewport();

  // The wheel acts where the mouse is, so the pointer goes over the menu first. The large negative
  // distance then scrolls up to the start, where Burgers has to become the current category.
  await salad.hover();
  await page.mouse.wheel(0, -9000);
  await expect(category('Burgers')).toHaveAttribute('aria-current', 'true');
});

test('a guest sees what their restaurant sells', async ({ page, look }) => {
  await page.goto('/location/linden-grove/menu');
  await expect(page.getByRole('link', { name: 'Order Classic Burger CAL 540 - 980 now for $6.49' })).toBeVisible();
  await expect(page.getByRole('link', { name: 'Smokehouse Burger is Currently Unavailable.' })).toBeVisible();
  await expect(page.getByText('410 Market Street, Linden Grove, OH 43091').filter({ visible: true })).toBeVisible();
  await look('menu');

  await page.goto('/menu'); // with a bag, the chain-wide menu leads back
  await expect(page).toHaveURL('/location/linden-grove/menu');

  // The address of a category shows that category alone, without the burgers. Choosing another one
  // from there leads to the store's menu, with the choice kept in `category_slug`.
  await page.goto('/location/linden-grove/menu/sides');
  await expect(page.getByRole('link', { name: /^Order French Fries/ })).toBeVisible();
  await expect(page.getByRole('link', { name: /^Order Classic Burger/ })).toHaveCount(0);
  await page.getByRole('button', { name: 'Desserts' }).click();
  await expect(page.getByRole('heading', { name: 'Desserts' })).toBeInViewport();
  await expect(page).toHaveURL('/location/linden-grove/menu?category_slug=desserts');

  await page.goto('/location/mesa-vista/menu/drinks'); // only delivers
  await expect(page.getByRole('link', { name: 'Lemonade is Currently Unavailable.' })).toBeVisible();
  await page.getByRole('button', { name: 'Catering', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Catering', exact: true })).toBeInViewport();
  await expect(page.getByRole('link', { name: /Vanilla Shake/ })).toHaveCount(0);
});

// Holds back the creation of the bag while the guest already opens a product, then compares the
// log with the exact requests that this should take.
test('a guest chooses before their bag is begun, and nothing is asked for twice', async ({ page, sandbox, signIn }) => {
  await signIn(); // with orders at other stores
  // A placeholder until the promise below puts its `resolve` here, which happens at once, as the
  // function given to a promise runs immediately.
  let begin = () => {};
  const mayBegin = new Promise<void>((resolve) => (begin = resolve));
  // The request hangs until `begin()` is called. One that came after that would pass straight
  // through, as the promise stays resolved.
  await page.route('**/baskets/create', (route) => mayBegin.then(() => route.continue()));
  await page.goto('/location/linden-grove/menu');
  await page.getByRole('link', { name: /^Order French Fries/ }).click();
  await expect(page).toHaveURL(/french-fries$/);
  // Released only once the product page is open, so the choice really comes before the bag.
  begin();
  await page.getByRole('button', { name: /^Add To Bag/ }).click();
  await expect(page.getByText('Added French Fries to your bag.')).toBeVisible();

  const asked = (await sandbox.control<Requests>('GET', 'requests')).map(({ path }) => path);
  // The pattern keeps the paths that end in a menu, the creation or the store's slug and leaves
  // the rest of the log aside. Comparing whole lists checks order and number together, so a
  // repeated request would fail.
  expect(asked.filter((path) => /\/(menu|create|linden-grove)$/.test(path))).toEqual([
    '/api/stores/byslug/linden-grove',
    '/api/olo/restaurants/1001/menu',
    '/api/olo/baskets/create',
    '/api/olo/restaurants/1001/menu', // with the prices of carryout
  ]);
  // This restaurant has already come by its slug, and asking for it by number would fetch it
  // twice.
  expect(asked).not.toContain('/api/stores/1001');
});

test('a link asks for curbside, and the store refuses', async ({ page, sandbox }) => {
  await page.goto('/location/harbor-street/menu');
  await expect(page.locator('app-order-strip').first()).toBeAttached(); // the bag is begun
  // Set after the bag exists, so that the refusal meets the change to curbside and not the first
  // visit.
  await sandbox.control('POST', 'faults', { method: 'PUT', path: '/api/olo/baskets/*/deliverymode', status: 400 });
  await page.goto('/location/harbor-street/menu?mode=curbside');
  await expect(page.getByRole('link', { name: /^Order Classic Burger/ })).toBeVisible();
  // The menu would look the same if curbside had not been asked for at all. The hit proves that
  // the request was made and refused.
  expect(await sandbox.control('GET', 'faults')).toMatchObject([{ hits: 1 }]);
});

test('a catering menu opens by its address', async ({ page, sandbox, look }) => {
  // Swaps the host and keeps the scheme and port. The full address is needed below, because a
  // relative one would lead to the ordinary host.
  const site = sandbox.address.replace('localhost', 'catering.localhost');
  await page.goto(`${site}/location/linden-grove-catering/menu`);
  await expect(page.getByRole('heading', { name: 'Explore Our Catering Menu' })).toBeVisible();
  await expect(page.getByRole('link', { name: /^Order Burger Bar for Ten/ })).toBeVisible();
  await look('menu');
});

// An unknown restaurant gets a message, while a menu that fails on the server gets a button to try
// again.
test('a menu that does not come leaves a way on', async ({ page, sandbox }) => {
  await page.goto('/location/nowhere/menu');
  await expect(page.getByText('We could not find this restaurant.')).toBeVisible();

  await sandbox.control('POST', 'faults', {
    method: 'GET',
    path: '/api/olo/restaurants/1001/menu',
    status: 500,
    times: null,
  });
  await page.goto('/location/linden-grove/menu');
  await expect(page.getByRole('button', { name: 'Try Again' })).toBeVisible();
  // The fault has to go before the button is pressed, or the new attempt could meet it again.
  await sandbox.control('DELETE', 'faults');
  await page.getByRole('button', { name: 'Try Again' }).click();
  await expect(page.getByRole('link', { name: /^Order Classic Burger/ })).toBeVisible();
});

test.describe('on a phone', () => {
  // Holds for this group alone; the journeys above leave `promotions` at its default.
  test.use({ promotions: true, viewport: { width: 390, height: 844 } });

  test('a guest sees one promotion, and then their food', async ({ page }) => {
    await page.goto('/menu');
    const promotion = page.getByText('Points from your first bite');
    await expect(promotion).toBeVisible();
    await page.getByRole('button', { name: /close/i }).click();
    await expect(promotion).toBeHidden();

    await page.goto('/location/linden-grove/menu');
    await expect(page.getByRole('link', { name: /^Order Classic Burger/ })).toBeVisible();
    // Checked after the burger is there, since a promotion that had yet to come up would pass as
    // hidden. Closing it once has to last beyond a new load.
    await expect(promotion).toBeHidden();
  });
});
