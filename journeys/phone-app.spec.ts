/*
 * Runs the phone build of the app in a browser, with a `Phone` in the place of the native side. A
 * test sets what the plugins answer, acts as the guest, sends native events with `tell`, and reads
 * from `asked` what the app wanted of the phone. The sandbox confirms what reached the server.
 * Answers that the app reads at its start have to be set before the first `page.goto`. The last
 * tests do without the `Phone`: one uses an ordinary browser, and one only compares source files
 * with the packages.
 */
import { readFileSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { type Page, devices } from '@playwright/test';
import { test as base, expect } from './fixtures';
import { ROOT, type System, nativePlugins } from './native-plugins';
import { placeOrder, typeCard, typeContact } from './paying';
import { Phone } from './phone';

/**
 * Playwright sets up a fixture only for a test that names it or needs it through another. A test
 * without `phone` therefore runs with no native bridge at all.
 */
const test = base.extend<{ system: System; phone: Phone }>({
  system: ['android', { option: true }],
  // Follows `system`, so that the browser and the plugins claim to be the same kind of phone.
  userAgent: ({ system }, use) => use(devices[system === 'ios' ? 'iPhone 15' : 'Pixel 7'].userAgent),
  // Connects before the test gets hold of the phone, because the bridge reaches only pages that
  // load afterwards.
  phone: async ({ page, system, sandbox }, use) => {
    const phone = new Phone(page, system, sandbox.address);
    await phone.connect();
    await use(phone);
  },
});

test.use({ deployment: 'phone', viewport: { width: 390, height: 844 }, hasTouch: true });

const FRIES = '/location/linden-grove/menu/sides/french-fries';
/**
 * The same button can also be in the document unseen, and Playwright refuses to click when a
 * locator matches more than one element. Only the visible ones count.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).filter({ visible: true });

/**
 * `way` is the name of the link that ends the onboarding, such as "Log In" or "Continue as Guest".
 */
async function passOnboarding(page: Page, way: string): Promise<void> {
  await page.goto('/');
  await button(page, 'Skip Ahead').click();
  await page.getByRole('link', { name: way }).click();
}

/**
 * Returns only when the address no longer contains "login", so the next step does not interrupt
 * the signing in.
 */
async function logIn(page: Page): Promise<void> {
  await page.getByRole('textbox', { name: 'Email' }).fill('dana.rivers@example.com');
  await page.getByLabel('Password', { exact: true }).fill('Sandbox-Pass1');
  await page.getByLabel('Password', { exact: true }).press('Enter');
  await expect(page).not.toHaveURL(/login/);
}

/**
 * `tell` reaches only listeners that exist already and is silent without one, so a link sent too
 * early would be lost. The poll waits until the app listens. The app then navigates by itself,
 * without the fresh load that `page.goto` would bring.
 */
async function followLink(phone: Phone, path: string): Promise<void> {
  await expect.poll(() => phone.listensTo('App', 'appUrlOpen')).toBe(true);
  await phone.tell('App', 'appUrlOpen', { url: `https://www.tarvos.example${path}` });
}

/** From the menu to the checkout, as a guest who wants to eat at Linden Grove. */
async function chooseDineIn(page: Page): Promise<void> {
  await page.getByRole('link', { name: 'Order', exact: true }).click();
  await page.getByRole('link', { name: /^Order French Fries/ }).click();
  await button(page, 'Start Order').click();
  const flyout = page.getByRole('dialog', { name: /^Find A Tarvo's/ });
  await flyout.getByRole('combobox').fill('Juniper');
  await flyout.getByRole('option').first().click();
  await flyout.getByRole('button', { name: 'Start Order at Linden Grove' }).click();
  // The ways to get the food are offered in a modal, and the search stays inside it because the
  // same words may stand elsewhere on the page.
  await page.locator('ion-modal').getByText('Dine-In', { exact: true }).click();
  await button(page, 'Continue').click();
}

/**
 * Expects the product page of the fries to be open and the guest to be signed in, since it pays
 * with the card on file and types nothing. It ends on the confirmation.
 */
async function orderFries(page: Page): Promise<void> {
  await button(page, /^Add To Bag/).click();
  await page.getByRole('link', { name: /bag/i }).filter({ visible: true }).first().click();
  await button(page, 'Checkout').click();
  await button(page, /^Continue/).click();
  // Also shows that the payment choices have loaded. Without this wait, the count of zero on the
  // next line could hold simply because nothing was there yet.
  await expect(page.getByRole('checkbox', { name: 'Visa (ending in 1111)' })).toBeChecked();
  await expect(button(page, /Apple Pay/)).toHaveCount(0); // no package brings its plugin
  await button(page, /^Place Order/).click();
  await expect(page).toHaveURL('/order/confirmation');
}

test('a new guest of the app orders to dine in, and the kitchen starts when they come near', async ({
  page,
  phone,
  sandbox,
  look,
}) => {
  // Triples the time limit, for this journey runs from the onboarding to the kitchen.
  test.slow();
  await page.goto('/');
  await expect(page.getByRole('heading', { name: 'Be the First to Know' })).toBeVisible();
  await look('onboarding');
  await button(page, /Push/).click();
  await page.getByRole('link', { name: 'Log In' }).click();
  await logIn(page);

  // Both plugins must withhold the location before the app asks for it. "prompt" means that the
  // system could still put the question to the guest.
  phone.answers['Radar.getLocationPermissionsStatus'] = () => ({ status: 'DENIED' });
  phone.answers['Geolocation.checkPermissions'] = () => ({ location: 'prompt' });
  await chooseDineIn(page);
  await button(page, 'Share Precise Location').click();
  // `Geolocation.requestPermissions` has no entry in `answers`, so it succeeds with an empty
  // object and grants nothing. The app then sends the guest to the settings.
  await expect.poll(() => phone.asked('NativeSettings.open')).toMatchObject([{ optionAndroid: 'application_details' }]);
  expect(phone.asked('Geolocation.requestPermissions')).toHaveLength(1); // or an iPhone's settings would have no such entry
  // Plays the guest who allows the location in the settings. The answers change before `resume`,
  // because the app looks at them again when it comes back to the front.
  phone.answers['Radar.getLocationPermissionsStatus'] = () => ({ status: 'GRANTED_BACKGROUND' });
  phone.answers['Geolocation.checkPermissions'] = () => ({ location: 'granted' });
  await phone.resume();

  await expect(page).toHaveURL(FRIES);
  await expect(button(page, /^Add To Bag/)).toBeVisible();
  await look('product');
  await page
    .getByRole('link', { name: /nutrition and allergen/ })
    .first()
    .click();
  // The page about nutrition opens through the Browser plugin, so the app itself stays where it
  // is.
  await expect.poll(() => phone.asked('Browser.open')).toMatchObject([{ url: expect.stringContaining('/nutrition') }]);
  await orderFries(page);
  await expect.poll(() => phone.asked('Radar.startTrip')).toHaveLength(1);
  await expect.poll(() => phone.asked('FirebaseAnalytics.logEvent').map(({ name }) => name)).toContain('purchase');

  // The rejection reaches the app as a failed call. It must then lead the guest to the store's
  // page instead.
  phone.answers['AppReview.requestReview'] = () => Promise.reject(new Error('No review sheet'));
  await button(page, "It's Great!").click();
  await button(page, 'Done').click();
  await expect.poll(() => phone.asked('AppReview.openAppStore')).toHaveLength(1);

  await button(page, "I'm On The Way").click();
  await expect(button(page, "I'm here")).toBeVisible();
  await phone.tell('Radar', 'events', { events: [{ type: 'user.entered_geofence' }] });
  // The sandbox may list other orders too, so one that fits is enough. The status changes some
  // time after the event, hence the poll.
  await expect
    .poll(() => sandbox.control('GET', 'orders'))
    .toContainEqual(expect.objectContaining({ deliverymode: 'dinein', status: 'In Progress' }));
  await expect.poll(() => phone.asked('Radar.completeTrip')).toHaveLength(1);
});

test('a guest without an account finds their dine-in order again when the phone has closed the app', async ({
  page,
  phone,
  sandbox,
}) => {
  test.slow();
  await passOnboarding(page, 'Continue as Guest');
  // The path already names the restaurant, so this guest skips the search for one and chooses
  // dine-in at the checkout.
  await followLink(phone, FRIES);
  await button(page, /^Add To Bag/).click();
  await page.getByRole('link', { name: /bag/i }).filter({ visible: true }).first().click();
  await button(page, 'Checkout').click();
  await page.locator('ion-modal').getByText('Dine-In', { exact: true }).click();
  await button(page, 'Continue').click();
  await typeContact(page);
  await button(page, 'Credit Card').click();
  await typeCard(page, '4111 1111 1111 1111');
  await placeOrder(page).click();
  await expect(page.getByText('Thanks, Ida!')).toBeVisible();
  // Waits until nothing visible is busy, so that the load below does not cut off work the page has
  // yet to finish.
  await expect(page.locator('[aria-busy]:visible')).toHaveCount(0);

  // A fresh load empties the page's memory, as closing the app would. The guest has no account
  // either, so the order can be found again only through something stored on the phone.
  await page.goto('/');
  await page.getByRole('region', { name: 'Dine-In Order Status' }).getByRole('button').click();
  await expect(button(page, "It's Great!")).toBeVisible();
  await page.keyboard.press('Escape'); // the question covers the page
  await button(page, "I'm On The Way").click();
  await expect(button(page, "I'm here")).toBeVisible();
  await phone.tell('Radar', 'events', { events: [{ type: 'user.entered_geofence' }] });
  await expect
    .poll(() => sandbox.control('GET', 'orders'))
    .toContainEqual(expect.objectContaining({ deliverymode: 'dinein', status: 'In Progress' }));
});

test('a challenged phone gets its clearance in the in-app browser', async ({ page, phone, sandbox }) => {
  await passOnboarding(page, 'Continue as Guest');
  await followLink(phone, FRIES);
  const path = '/api/olo/baskets/*/products/batch';
  // Set before the button is pressed, so that the request for the bag meets it. The header is the
  // one by which Cloudflare marks a challenge, which sets this 403 apart from an ordinary refusal.
  await sandbox.control('POST', 'faults', {
    method: 'POST',
    path,
    status: 403,
    headers: { 'cf-mitigated': 'challenge' },
  });
  await button(page, /^Add To Bag/).click();
  await expect.poll(() => phone.asked('InAppBrowser.openInWebView')).toHaveLength(1);
  // The clearance comes back in the fragment of the address. From `cf_clearance=abc` the app has
  // to take "abc" and store it as the cookie that is checked below.
  const url = 'https://www.tarvos.example/hello#cf_clearance=abc&user-agent=Cleared';
  await phone.tell('InAppBrowser', 'browserPageNavigationCompleted', { url });
  // The guest pressed the button once, so the app has repeated the refused request by itself.
  await expect(page.getByText('Added French Fries to your bag.')).toBeVisible();
  expect(phone.asked('InAppBrowser.close')).toHaveLength(1);
  expect(phone.asked('CapacitorCookies.setCookie')[0]).toMatchObject({ key: 'cf_clearance', value: 'abc' });
});

test('a phone without a connection says so in the app’s own words', async ({ page, phone }) => {
  await passOnboarding(page, 'Continue as Guest');
  await followLink(phone, FRIES);
  // The product must have loaded while the connection still worked. Breaking the plugin earlier
  // would test a page that fails to load instead of a failed press.
  await expect(button(page, /^Add To Bag/)).toBeEnabled();
  phone.broken.add('CapacitorHttp');
  await button(page, /^Add To Bag/).click();
  await expect(page.getByText(/^Something went wrong/)).toBeVisible();
  // This is the message with which the `Phone` fails a call. It must not reach the guest.
  await expect(page.getByText('CapacitorHttp is broken')).toHaveCount(0);
});

test('the app opens the link of a password mail, shows a push’s badge, and lights the screen for the till', async ({
  page,
  phone,
}) => {
  await passOnboarding(page, 'Continue as Guest');
  await followLink(phone, '/account/forgot-password?verification_token=abc');
  await expect(page.getByLabel('New Password').first()).toBeVisible();

  await followLink(phone, '/DL/100004');
  await logIn(page);
  // The badge number of the push has to be passed on as the `count` of the Badge plugin.
  await phone.tell('PushNotifications', 'pushNotificationReceived', { badge: 3, data: {} });
  await expect.poll(() => phone.asked('Badge.set')).toEqual([{ count: 3 }]);

  await page.getByRole('link', { name: 'Scan', exact: true }).click();
  await expect.poll(() => phone.asked('ScreenBrightness.setBrightness').at(-1)).toEqual({ brightness: 1 });
  await page.getByRole('link', { name: 'Order', exact: true }).click();
  // 0.4 is what `ScreenBrightness.getBrightness` answers. Leaving the scan page must bring back
  // the brightness from before, not some fixed value.
  await expect.poll(() => phone.asked('ScreenBrightness.setBrightness').at(-1)).toEqual({ brightness: 0.4 });
});

test('an app that is too old asks for its update', async ({ page, phone }) => {
  // `App.getInfo` reports 1.0.0, which is older than 1.1. The usual answer is 1.0.0, the same as
  // the app's version, and lets it start.
  phone.answers['FirebaseRemoteConfig.getString'] = () => ({ value: '1.1' });
  await page.goto('/');
  await expect(page.getByText('App Update Required')).toBeVisible();
});

test.describe('on an iPhone', () => {
  // Changing this one option also changes the browser's user agent and the set of plugins, as both
  // fixtures read it.
  test.use({ system: 'ios' });

  test('a guest signs in with Apple', async ({ page, phone }) => {
    // The identity token has the three parts of a JWT, with the claims in the middle. They name
    // the same user and email as the response around them.
    const claims = Buffer.from(JSON.stringify({ sub: 'apple-1', email: 'ida@example.com' })).toString('base64url');
    const identityToken = `e30.${claims}.signed`;
    const response = { user: 'apple-1', email: 'ida@example.com', givenName: 'Ida', familyName: 'Moss' };
    phone.answers['SignInWithApple.authorize'] = () => ({
      response: { ...response, identityToken, authorizationCode: 'code' },
    });
    await passOnboarding(page, 'Log In');
    await button(page, /with Apple/).click();
    // Asks only that the greeting is in the document, whether or not this layout shows it.
    await expect(page.getByText('Hi, Ida!').first()).toBeAttached();
  });

  test('plugins that fail stop no order', async ({ page, phone }) => {
    // CapacitorHttp stays whole because it carries the app's own requests, and no order could
    // arrive without it. All others fail from the first page on.
    for (const plugin of nativePlugins('ios').keys()) if (plugin !== 'CapacitorHttp') phone.broken.add(plugin);
    await passOnboarding(page, 'Log In');
    await logIn(page);
    await chooseDineIn(page);
    await orderFries(page);
  });
});

test.describe('in an ordinary browser', () => {
  test.use({ deployment: 'sandbox-phone' });

  test('the phone app can be tried from its onboarding to a dine-in order', async ({ page }) => {
    const logged: string[] = [];
    // Listens before the first page loads, so that no early line is missed.
    page.on('console', (line) => logged.push(line.text()));
    await passOnboarding(page, 'Log In');
    await logIn(page);
    await chooseDineIn(page);
    await orderFries(page);
    // Capacitor writes such a line when a plugin has no version for the browser. One about Radar
    // would mean that the app calls it here without a substitute.
    expect(logged.filter((line) => /"Radar\.\w+\(\)" is not implemented/.test(line))).toEqual([]);
  });
});

// Being brought on either system is enough. A name that neither brings must stand in the README
// between backticks.
test('every plugin that the app names comes with a package, or the README says that it is missing', () => {
  const brought = [...nativePlugins('android').keys(), ...nativePlugins('ios').keys()];
  const readme = readFileSync(join(ROOT, 'README.md'), 'utf8');
  // The pattern finds a registration only with a type argument and a name in single quotes, all on
  // one line. One written differently would go unnoticed.
  const named = readdirSync(join(ROOT, 'src/app'), { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts'))
    .flatMap((file) => [...readFileSync(join(ROOT, 'src/app', file), 'utf8').matchAll(/registerPlugin<.*?>\('(\w+)'/g)])
    .map(([, name]) => name);
  // Guards the check below, which would pass on an empty list if the folder or the pattern no
  // longer fitted.
  expect(named).toContain('Radar');
  expect(named.filter((name) => !brought.includes(name) && !readme.includes(`\`${name}\``))).toEqual([]);
});
