/*
 * Runs the site with its production settings while the sandbox plays the services behind it. One
 * guest goes from the street map to a card payment through the checkout script, another pays
 * through the card proxy when that script fails, and a third carries an order from the personal
 * site over to catering. Routes are laid before the pages that need them are opened. At the end,
 * the sandbox's orders and recorded requests tell what was bought and which way the payment went.
 */
import { productionSettings as live } from '../src/app/core/settings/production-settings';
import { forward } from './deployments';
import { type Requests, expect, test } from './fixtures';
import { addToBag, checkOut, fillBag } from './ordering';
import { type Submission, cardField, placeOrder, typeCard, typeContact } from './paying';

test.use({ deployment: 'web' });

/**
 * A map style with a plain background and no sources, so the map can be drawn without fetching any
 * tiles.
 */
const STREETS = { version: 8, sources: {}, layers: [{ id: 'land', type: 'background' }] };

test('a guest finds a restaurant on the street map, and pays through the checkout script', async ({
  page,
  sandbox,
  look,
}) => {
  test.slow(); // the whole way, with a map drawn by the processor
  const styleAddress = `${live.radarBaseUrl}/maps/styles/${live.radarMapStyle}`;
  await page.route(styleAddress, (route) =>
    route.fulfill({ json: STREETS, headers: { 'access-control-allow-origin': '*' } }),
  );
  // Wallets are switched on before the first page opens, so that their absence at the checkout is
  // due to the browser and not to the store.
  await sandbox.control('POST', 'settings', { wallets: true });

  // Only the waiting starts here. The promise is awaited after the map has been opened, since the
  // style may be asked for at any time in between; the request then has to carry the key.
  const styleRequest = page.waitForRequest(styleAddress);
  await page.goto('/order/finder');
  await page.getByRole('combobox').fill('Juniper');
  await page
    .getByRole('option', { name: /12 Juniper Lane/ })
    .first()
    .click();
  await page.getByRole('button', { name: /view map/ }).click();
  expect((await styleRequest).headers()['authorization']).toBe(live.radarKey);
  await expect(page.getByText('© Radar').filter({ visible: true })).toBeVisible();
  await page
    .getByRole('group', { name: 'Location: Linden Grove' })
    .getByRole('button', { name: /^Start Order/i })
    .click();
  await page.getByRole('button', { name: 'Continue' }).click();

  await page.getByRole('link', { name: /^Order French Fries/ }).click();
  await addToBag(page, 'French Fries');
  await page.getByRole('link', { name: /^My bag/ }).click();
  await checkOut(page);

  await typeContact(page);
  await page.getByRole('button', { name: 'Credit Card' }).click();
  // This number gets the card declined. For the second attempt only the number is replaced, so the
  // contact and the other card fields must have outlived the refusal.
  await typeCard(page, '4000 0000 0000 0002');
  await placeOrder(page).click();
  await expect(page.getByRole('alert').getByText('Your card was declined.')).toBeVisible();
  await expect(page.getByTitle('Pay with your digital wallet')).toHaveCount(0); // the store takes one, but nothing could open it
  await look('declined');

  await cardField(page, 'Card number').fill('4111 1111 1111 1111');
  await placeOrder(page).click();
  await expect(page.getByText('Thanks, Ida!')).toBeVisible();
  expect(await sandbox.control('GET', 'orders')).toContainEqual(expect.objectContaining({ total: 3.01 }));
  // No payment went through the API's own submission, so the order found above was paid through
  // the checkout script. The proxy's way, in the next test, leaves exactly one such request.
  expect(await sandbox.control('GET', 'requests?path=/api/pci/submit/*')).toEqual([]);
});

test('the card proxy takes the card when the checkout script does not come', async ({ page, sandbox, look }) => {
  // A handler that neither answers nor aborts leaves the request hanging, like a server that never
  // replies.
  const neverAnswered = () => undefined;
  await page.route(live.oloCheckoutJs!, neverAnswered);
  // The route added last is asked first, and each of these serves a single request. On the first
  // attempt both scripts are therefore refused. On the second, the checkout script falls through
  // to the handler that never answers, while the proxy's script is no longer stopped here.
  for (const script of [live.oloCheckoutJs!, live.pciProxyJs!]) {
    await page.route(script, (route) => route.abort(), { times: 1 }); // goes first
  }
  await fillBag(page);
  await page.goto('/order/checkout');
  await typeContact(page);
  await page.getByRole('button', { name: 'Credit Card' }).click();
  await expect(page.getByText('The card fields could not be loaded.')).toBeVisible();
  await look('no-fields');
  await page.getByRole('button', { name: 'Try Again' }).click();
  // Carries the page past its wait for the script that hangs, after which the proxy's card fields
  // can be filled in.
  await page.clock.fastForward('00:15');
  // Eight digits are too few for a card number, so the order has to be held back with a message.
  await typeCard(page, '4111 1111');
  await placeOrder(page).click();
  await expect(page.getByText('Credit card number is required.')).toBeVisible();
  await look('incomplete');

  await cardField(page, 'Card number').fill('4111 1111 1111 1111');
  await placeOrder(page).click();
  await expect(page.getByText('Thanks, Ida!')).toBeVisible();
  // Takes the first submission apart and gathers any others, which must not exist: the incomplete
  // attempt may not have sent one.
  const [{ body }, ...more] = await sandbox.control<Requests<Submission>>('GET', 'requests?path=/api/pci/submit/*');
  expect(more).toEqual([]);
  expect(body.billingaccounts).toMatchObject([{ billingmethod: 'creditcard', amount: 3.01, expiryyear: 2039 }]);
  expect(body.billingaccounts[0].cardnumber).not.toMatch(/^[\d ]+$/); // an alias
});

test.describe('at the catering site’s own address', () => {
  test.use({ deployment: 'catering' });

  test('a guest leaves a filled bag for catering, chooses a day for a large order, and pays', async ({
    page,
    context,
    sandbox,
    look,
  }) => {
    test.slow(); // the whole way, on two sites
    const personal = live.mealTimeMenubaseUrl!;
    // Laid on the context and not on the page, so that it also holds for the tab that opens later.
    // Only the front of the address is exchanged: the path after the personal site's address stays
    // and is asked of the sandbox.
    await context.route(`${personal}/**`, (route) =>
      forward(route, route.request().url().replace(personal, sandbox.address)),
    );
    await page.goto(`${personal}/location/linden-grove/menu/sides/french-fries`);
    await addToBag(page, 'French Fries');
    await page.getByRole('button', { name: 'View Catering Menu' }).click();
    // The wait starts before the click, because the tab may open during it. The path expected of
    // that tab is completed with the context's base URL, so the host is checked too.
    const newTab = context.waitForEvent('page');
    await page.getByRole('button', { name: 'Continue to Catering' }).click();
    await expect(await newTab).toHaveURL('/menu');

    await page.goto('/'); // here, where faults are noticed and pictures taken
    await expect(page.getByRole('heading', { name: 'Explore Our Catering Menu' })).toBeVisible();
    await page.getByRole('link', { name: /Burger Bar for Ten/ }).click();
    await page.getByRole('button', { name: 'Start Catering Order' }).click();
    await page.getByRole('dialog').getByRole('combobox').fill('Juniper');
    await page.getByRole('option').first().click();
    await page.getByRole('button', { name: 'Start Order at Linden Grove Catering' }).click();
    await page.getByRole('button', { name: 'Confirm pickup time' }).click(); // today, as offered
    // Three clicks in one go raise the quantity far enough for the notice about preparation time
    // at the checkout.
    await page.getByRole('button', { name: 'Increase Quantity' }).click({ clickCount: 3 });
    await addToBag(page, 'Burger Bar for Ten');

    await page.getByRole('link', { name: /^My bag/ }).click();
    await page.getByRole('button', { name: 'Checkout' }).click();
    await page.getByRole('button', { name: 'Continue' }).click();
    // The pickup time confirmed earlier no longer suits an order of this size, so the guest is
    // asked again: March 4 can't be chosen, and March 6 is taken instead.
    await expect(page.getByText('Your order size requires at least 20 hours to prep.')).toBeVisible();
    await page.getByRole('button', { name: 'March 5, 2025' }).click();
    await expect(page.getByRole('button', { name: /March 4$/ })).toBeDisabled();
    await page.getByRole('button', { name: /March 6$/ }).click();
    await page.getByRole('combobox', { name: 'Select a time' }).selectOption('11:30 AM');
    await look('time');
    await page.getByRole('button', { name: 'Confirm pickup time' }).click();

    await typeContact(page);
    await page.getByRole('button', { name: 'Credit Card' }).click();
    await typeCard(page, '4111 1111 1111 1111');
    await placeOrder(page).click();
    await expect(page.getByText('Ready Mar 6 at 11:30am')).toBeVisible();
    // The same moment as on the page, "Mar 6 at 11:30am", in the form in which the sandbox keeps
    // it.
    const order = { vendorname: 'Linden Grove Catering', readytime: '20250306 11:30', total: 559.78 };
    expect(await sandbox.control('GET', 'orders')).toContainEqual(expect.objectContaining(order));
  });
});
