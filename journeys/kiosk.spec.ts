/*
 * Plays whole turns at a kiosk, from logging in on the app's own on-screen keyboard to the printed
 * receipt, and checks that the app then starts anew without a trace of the guest. The printer is
 * played by routes on the page, which have to be in place before the app first connects. The
 * helpers build on one another: logging in ends on the menu, where a burger can be added, and
 * checking out ends on the confirmation. What ends the turn is handed to the reset check, which
 * runs it while already waiting for the page to load.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './fixtures';

test.use({ deployment: 'kiosk', hasTouch: true, viewport: { width: 1920, height: 1080 } });
test.describe.configure({ timeout: 120_000 }); // key by key takes its time

const MENU = '/location/linden-grove/menu';

const keyboard = (page: Page) => page.locator('app-kiosk-keyboard');
/**
 * A name given as text has to match in full, while a pattern matches as it is written. Buttons
 * that don't show are dropped, since a tap needs exactly one match.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

/** Stands in for the hardware hub on the kiosk's own machine. Answers the list of what it has printed. */
async function plugInPrinter(page: Page): Promise<string[]> {
  const printed: string[] = [];
  // The app's page has another origin than the hub, so the browser hands over the answer only with
  // this header.
  await page.route('http://localhost:7000/signalr/*', (route) =>
    route.fulfill({ json: { ConnectionToken: 'token' }, headers: { 'access-control-allow-origin': '*' } }),
  );
  // The socket is never connected to a real server, so whatever the app receives on it is sent
  // from here.
  await page.routeWebSocket(/^ws:\/\/localhost:7000\/signalr\/connect/, (socket) => {
    socket.onMessage((message) => {
      // Each call carries a number, a method and its values. The reply repeats the number as text,
      // which ties it to its call.
      const { I: number, M: method, A: values } = JSON.parse(String(message));
      // Keeps one line for each call, with every run of tags shrunk to a single bar: PrintHtml
      // with the values "Posiflex7600" and "<p><b>Total: 2.01</b></p>" becomes "PrintHtml
      // Posiflex7600 |Total: 2.01|".
      printed.push([method, ...values].join(' ').replace(/(<[^>]+>)+/g, '|'));
      socket.send(JSON.stringify({ I: String(number) }));
    });
    // Sent as soon as the socket opens, without waiting for a message from the app.
    socket.send(JSON.stringify({ S: 1, M: [] }));
  });
  // The caller gets the very list that later calls are added to, so it is still empty here and has
  // to be looked at again after printing.
  return printed;
}

/** With the keyboard on the screen, and its shift key where a letter isn't shown. */
async function type(field: Locator, text: string): Promise<void> {
  const key = (name: string) => keyboard(field.page()).locator(`[data-key="${name}"]`).first();
  await field.tap();
  await expect(keyboard(field.page())).toBeVisible();
  for (const [index, letter] of [...text].entries()) {
    await field.page().evaluate(() => new Promise(requestAnimationFrame)); // keys change with field and letter
    // In "Sandbox-Pass1" the capital S isn't on the keys at first, so shift is tapped before it.
    // The same test brings the small letters back if they have gone.
    if (!(await key(letter).isVisible())) await key('{shift}').tap();
    await key(letter).tap();
    // Checks after each key, so a lost or doubled letter fails at once: after two letters of
    // "SAVE5" the field has to hold "SA".
    await expect(field).toHaveValue(text.slice(0, index + 1));
  }
}

async function logIn(page: Page): Promise<void> {
  await button(page, 'Log in').tap();
  await page.getByRole('link', { name: /^Log in/ }).tap();
  await type(page.getByRole('textbox', { name: 'Email' }), 'dana.rivers@example.com');
  await type(page.getByRole('textbox', { name: 'Password' }), 'Sandbox-Pass1');
  await keyboard(page).getByText('enter').tap();
  await expect(button(page, 'Hi, Dana! Account menu for Dana')).toBeVisible();
  await expect(keyboard(page)).toBeHidden();
  // Goes back to the menu, because the steps that follow a login look for their links there.
  await page.getByRole('link', { name: /^Tarvo's home/ }).tap();
  await expect(page).toHaveURL(MENU);
}

async function swipeUp(page: Page): Promise<void> {
  // Playwright can tap but not swipe, so the touches are sent through the DevTools protocol, which
  // ties this helper to Chromium.
  const screen = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...heights: number[]) =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints: heights.map((y) => ({ x: 200, y })) });
  await touch('touchStart', 1000);
  // The finger goes down at 1000 and moves up in eight steps, from 900 to 200, which scrolls the
  // content down. The touch ends with an empty list of points, as the protocol wants it.
  for (let y = 900; y > 100; y -= 100) await touch('touchMove', y);
  await touch('touchEnd');
}

async function addBurger(page: Page): Promise<void> {
  await page.getByRole('link', { name: /^Order Classic Burger/ }).tap();
  await expect(button(page, /^Add To Bag/)).toBeVisible();
  // One swipe may not go far enough, so swipe and check are repeated together. The short timeout
  // gives up a vain look after half a second and lets the next swipe begin.
  await expect(async () => {
    await swipeUp(page);
    await expect(page.locator('app-custom-nutritional-info')).toBeInViewport({ timeout: 500 });
  }).toPass();
  await button(page, /^Add To Bag/).tap();
  await expect(page.getByText('Added Classic Burger to your bag.')).toBeVisible();
}

async function checkOut(page: Page): Promise<void> {
  await button(page, /Checkout/).tap();
  await button(page, /^Continue/).tap();
  await button(page, /confirm/i).tap();
  await expect(page).toHaveURL('/order/checkout');
  await button(page, /^Place Order/).tap();
  await expect(page.getByText('Thanks, Dana!')).toBeVisible();
}

/** Does what ends a guest's turn, and sees the app begin anew. */
async function expectReset(page: Page, cause: () => Promise<unknown>): Promise<void> {
  // The wait for the load starts before the cause, which may reload the page right away.
  await Promise.all([page.waitForEvent('load'), cause()]);
  await expect(page).toHaveURL(MENU);
  await expect(button(page, 'Log in')).toBeVisible();
  await expect(page.getByRole('link', { name: /^My bag.* 0 item/ })).toBeVisible();
  // Both storages are written out as text and searched for the guest's name in any case, so a
  // leftover under any key is found.
  expect(await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))).not.toMatch(/dana/i);
}

test('a guest orders at the kiosk by touch, takes the receipt, and leaves nothing to the next', async ({ page }) => {
  const printed = await plugInPrinter(page);
  await page.goto('/');
  await expect(page).toHaveURL(MENU);
  await expect(page.getByRole('navigation', { name: 'Main' }).getByRole('listitem')).toHaveText(['Menu']);

  await logIn(page);
  await addBurger(page);
  await page.getByRole('link', { name: /^My bag/ }).tap();
  await type(page.getByRole('textbox', { name: /code/i }), 'SAVE5');
  await keyboard(page).getByText('enter').tap();
  await expect(page.getByText('- $5.00')).toBeVisible();
  await checkOut(page);
  // The receipt comes over the socket in its own time, hence the polling. Comparing the whole list
  // also shows that it was printed just once. The sum works out as 6.49 - 5.00 + 0.52 = 2.01.
  await expect
    .poll(() => printed)
    .toEqual([
      'PrintHtml Posiflex7600 |This is the receipt|Classic Burger: 6.49|No Cutlery: 0.00|SubTotal: 6.49|Discount: -5.00|Tax: 0.52|Total: 2.01|',
    ]);
  await expectReset(page, () => page.clock.fastForward(30_000));
});

test.describe('an upright kiosk', () => {
  test.use({ viewport: { width: 1080, height: 1920 } });

  test('waits for its store, and keeps an order that is repeated there', async ({ page }) => {
    const printed = await plugInPrinter(page);
    // With every API call cut off from the first visit, the app can only send guests to the
    // counter. Once calls get through again, ten seconds on the page's clock bring it to the menu
    // without a reload by the test.
    await page.route('**/api/**', (route) => route.abort());
    await page.goto('/order/finder');
    await expect(page.getByText('Please order at the counter.')).toBeVisible();
    await page.unroute('**/api/**');
    await page.clock.fastForward(10_000);
    await expect(page).toHaveURL(MENU);

    await logIn(page);
    await page.goto('/order/recents');
    const elsewhere = page.locator('app-custom-recent-order-card').filter({ hasText: '77 Harbor Street' });
    // Waiting for this button first proves that the orders are drawn; before that, the next check
    // would pass on an empty page.
    await expect(button(page, 'Cancel Order')).toBeVisible();
    await expect(button(page, 'Modify Order')).toBeHidden();
    await elsewhere.getByRole('button', { name: /Order again/i }).tap();
    await expect(page).toHaveURL('/order/my-bag');
    // The order was made at 77 Harbor Street, but its repetition has to be for the store where
    // this kiosk stands.
    await expect(page.getByRole('complementary').locator('app-order-summary')).toContainText('410 Market Street');
    await checkOut(page);
    await expectReset(page, () => page.getByRole('link', { name: /^Order Now/ }).tap());
    expect(printed).toHaveLength(1);
  });

  test('is reset when a guest has walked away', async ({ page }) => {
    await page.goto('/');
    await logIn(page);
    await addBurger(page);
    // Five minutes and four seconds without a touch, with the guest logged in and a burger in the
    // bag.
    await expectReset(page, () => page.clock.fastForward('05:04'));
  });
});

test.describe('against the sandbox', () => {
  test.use({ deployment: 'sandbox-kiosk' });

  test("the kiosk's keyboard has digits for the postal code, and steps aside for the card frames", async ({ page }) => {
    await page.goto('/');
    await addBurger(page);
    await page.goto('/order/checkout');
    await button(page, /Credit Card/).tap();
    await type(page.getByRole('textbox', { name: 'Zip' }), '43091');
    // The attribute is compared without regard to case, so neither a small nor a capital letter
    // key may be left.
    await expect(keyboard(page).locator('[data-key="q" i]')).toHaveCount(0);
    // The card number lies in a frame. The app's keyboard has to go when that field is tapped, and
    // the focus has to stay in the field.
    const number = page.frameLocator('iframe[title="Card number"]').getByLabel('Card number');
    await number.tap();
    await expect(keyboard(page)).toBeHidden();
    await expect(number).toBeFocused();
  });
});
