/*
 * Leads guests to a restaurant by search, by saved address and through the directory, up to the
 * menu where an order begins. Most steps check what the guest sees, but some look behind it: at
 * the requests the sandbox received, at the browser's storage and at the map's position. The
 * fixtures supply the sandbox and the session, and the phone test adds touch and a narrow window
 * of its own.
 */
import { expect, test } from './fixtures';

test('a guest searches for a restaurant and begins a carry-out order', async ({ page, look }) => {
  await page.goto('/order/finder');
  const search = page.getByRole('combobox');
  await search.fill('Juniper');
  await expect(page.getByRole('option').first()).toContainText('12 Juniper Lane');
  await search.press('ArrowDown');
  await search.press('Enter');
  // `toBeAttached` asks only that the message be in the document, so it may be there for screen
  // readers alone. Focus has to stay in the search box meanwhile.
  await expect(page.getByRole('status').filter({ hasText: /^Restaurants found: \d/ })).toBeAttached();
  await expect(search).toBeFocused();
  const store = page.getByRole('group', { name: 'Location: Linden Grove' });
  await expect(store).toContainText('Miles away');
  await look('stores');

  await store.getByRole('button', { name: /Open location details/ }).click();
  const details = page.getByRole('dialog', { name: /^Location details for 410 Market Street/ });
  await expect(details.getByRole('button', { name: /^Close/ })).toBeFocused();
  await look('details');
  await details.getByRole('button', { name: 'Start Order' }).click();
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page).toHaveURL('/location/linden-grove/menu');
  await expect(page.getByRole('link', { name: /^Order Classic Burger/ })).toBeVisible();
});

test('a guest has an order delivered to a saved address, since nobody delivers to another', async ({
  page,
  signIn,
  sandbox,
  look,
}) => {
  await signIn();
  await page.goto('/order/actions/delivery');
  const begin = page.getByRole('button', {
    name: 'Start order for delivery to 12 Juniper Lane, Linden Grove, OH 43091, Apt 4',
  });
  await expect(begin).toBeVisible();
  await look('addresses');

  await page.getByRole('combobox').fill('1 Silo Road');
  await page.getByRole('option').first().click();
  // `exact` is needed because names otherwise match in part and without regard to case, and `Start
  // order for delivery to…` would match too.
  await page.getByRole('button', { name: 'Start Order', exact: true }).click();
  const refusal = page.getByRole('dialog', { name: 'Unavailable For Delivery' });
  await expect(refusal).toBeVisible();
  await look('too-far');
  await page.getByRole('button', { name: 'Change Address' }).click();
  await expect(refusal).toBeHidden();
  await page.getByRole('button', { name: 'Clear search' }).click();
  await begin.click();
  await expect(page).toHaveURL('/location/linden-grove/menu');
  // The array has to match in length as well, so this proves that exactly one address was sent to
  // the basket: the saved one. The refused `1 Silo Road` never got that far.
  expect(await sandbox.control('GET', 'requests?method=PUT&path=/api/olo/baskets/*/dispatchaddress')).toMatchObject([
    { status: 200, body: { streetaddress: '12 Juniper Lane', building: 'Apt 4' } },
  ]);
});

test('a guest finds a restaurant in the directory, and their bag cannot come along', async ({ page, look }) => {
  await page.goto('/location/linden-grove/menu/drinks/lemonade');
  await page.getByRole('button', { name: /^Add To Bag/ }).click();
  await expect(page).toHaveURL('/location/linden-grove/menu');

  await page.goto('/locations');
  await page.getByRole('textbox', { name: 'Search for a location' }).fill('quarry');
  await expect(page.getByRole('link', { name: 'Linden Grove' })).toHaveCount(0);
  // `evaluate` reads the storage at once and doesn't retry. The expectation before it does wait,
  // so the list has loaded and been filtered by then.
  const copy = await page.evaluate(() => localStorage.getItem('locations'));
  expect(copy).toContain('quarry-road');
  expect(copy).not.toContain('telephone'); // whole records of a large chain don't fit there
  await look('directory');
  await page.getByRole('link', { name: 'Pine Hollow, Quarry Road' }).click();
  await expect(page.getByRole('heading', { name: '2250 Quarry Road' })).toBeVisible();
  await expect(page).toHaveURL('/location/quarry-road');
  await look('store');

  const begin = page.getByRole('button', { name: 'Start Order', exact: true });
  await begin.click();
  await expect(page.getByText(/Quarry Road can't take over your bag.*Lemonade/)).toBeVisible();
  await look('new-bag');
  // Keeping the bag must change nothing, so the same button has to raise the same question again
  // before the guest accepts a new bag.
  await page.getByRole('button', { name: 'Keep My Bag' }).click();
  await begin.click();
  await page.getByRole('button', { name: 'Start a New Bag' }).click();
  await page.getByText('Drive Thru', { exact: true }).click();
  await expect(page.locator('default-busy')).toBeHidden(); // the app waits for the guest, not they for it
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page).toHaveURL('/location/quarry-road/menu');
});

test.describe('on a phone', () => {
  test.use({ hasTouch: true, viewport: { width: 390, height: 844 } });

  test('a guest swipes over the map to the restaurants below it', async ({ page, context }) => {
    await page.goto('/order/finder');
    await page.getByRole('combobox').fill('Juniper');
    await page.getByRole('option').first().click();
    await page.getByRole('button', { name: 'Show Map' }).click();
    const map = page.getByLabel('Interactive map').filter({ visible: true });
    await expect(map.getByRole('button', { name: 'Linden Grove' })).toBeVisible();
    const { y, height } = (await map.boundingBox())!;
    const screen = await context.newCDPSession(page);
    // Sends raw touch events through the DevTools protocol, which only Chromium offers. Each
    // distance is one finger, that many pixels above the middle of the map; `touchEnd` gets none,
    // because no finger is left on the screen.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...distances: number[]) =>
      screen.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: distances.map((distance) => ({ x: 40, y: y + height / 2 - distance })),
      });
    await touch('touchStart', 0);
    // Ten moves of 20 pixels take the finger up by 200. A single jump would be less like a swipe.
    for (let distance = 20; distance <= 200; distance += 20) await touch('touchMove', distance);
    await touch('touchEnd');
    // The map itself has to end more than 100 pixels higher, which shows that the swipe moved what
    // is around the map and not just the view inside it. It polls because scrolling may go on
    // after the finger lifts.
    await expect.poll(async () => (await map.boundingBox())!.y).toBeLessThan(y - 100);
  });
});
