/*
 * Moves through menus, drawers and pages, first with the keyboard alone and then by touch on a
 * small screen. It watches what a guest relies on to keep their bearings: where the focus is, what
 * the title says and which address is open. It also meets a page that doesn't exist and a drawer
 * whose script fails to load.
 */
import { expect, test } from './fixtures';

test('a guest moves through the site with the keyboard', async ({ page, look }) => {
  await page.goto('/');
  await expect(page).toHaveTitle(/Menu$/);
  // The button's name tells its state, so finding it "collapsed" again after Escape proves that
  // the menu has closed.
  await page.getByRole('button', { name: /^About, collapsed/ }).press('Enter');
  await expect(page.getByRole('link', { name: 'Careers' }).first()).toBeVisible();
  await look('about');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: /^About, collapsed/ })).toBeVisible();

  const account = page.getByRole('button', { name: 'Log in' });
  await account.press('Enter');
  const drawer = page.getByRole('dialog', { name: 'Menu' });
  await expect(drawer.getByRole('button', { name: 'Close menu' })).toBeFocused();
  // The focus stays within the drawer: going back from its first control leads to its last, and
  // going on from there leads to the first again. Enter therefore presses "Close menu", and the
  // focus returns to the button that opened the drawer.
  await page.keyboard.press('Shift+Tab');
  await expect(drawer.getByRole('button', { name: /^Instagram/ })).toBeFocused();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(account).toBeFocused();

  await page.goto('/no/such/page');
  await expect(page).toHaveTitle(/^Page Not Found/);
  await look('not-found');
  await page.getByRole('button', { name: 'Back to Homepage' }).press('Enter');
  await expect(page).toHaveURL('/menu');
  await page.goBack();
  await page.goForward();
  await expect(page).toHaveTitle(/Menu$/); // not that of the page before
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

  test('a guest finds the way with the thumb', async ({ page, look }) => {
    // Matches a script such as /frame-AB12.js. It is refused before the page opens, so the
    // drawer's first opening fails, and let through before "Try Again", which must then fill the
    // same drawer.
    const drawerScript = /\/frame-\w+\.js$/;
    await page.route(drawerScript, (route) => route.abort());
    await page.goto('/menu');
    await page.getByRole('button', { name: 'Open menu' }).tap();
    const drawer = page.getByRole('dialog', { name: 'Menu' });
    await expect(drawer.getByText('The menu could not be loaded.')).toBeVisible();
    await page.unroute(drawerScript);
    await drawer.getByRole('button', { name: 'Try Again' }).tap();
    await drawer.getByRole('button', { name: /^Catering/ }).tap();
    await expect(drawer.getByRole('link', { name: 'About catering' })).toBeVisible();
    await look('drawer');
    await drawer.getByRole('button', { name: 'Close menu' }).tap();

    await page.getByRole('navigation', { name: 'Sections' }).getByRole('link', { name: 'Home' }).tap();
    await expect(page.getByRole('heading', { name: "Welcome to Tarvo's!" })).toBeVisible();
    await look('dashboard');
    await page.getByRole('link', { name: 'Order', exact: true }).tap();
    await expect(page).toHaveURL('/menu');
  });
});
