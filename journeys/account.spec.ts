/*
 * Drives a browser through a guest's dealings with an account: signing up, signing in and out,
 * resetting a password and editing the profile. The helpers at the top find fields and dialogs by
 * accessible name and hold the two steps that more than one journey needs, filling the login form
 * and choosing a store. What the page can't show or cause by itself goes through
 * `sandbox.control`, which reads orders and the outbox and sets faults on a path. Within a test
 * the steps build on the state that earlier ones left, so their order matters.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './fixtures';

/**
 * Without `exact`, a name given as a string also matches longer names that contain it, whatever
 * their case.
 */
const textbox = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
/** With what stands in it: the part that has the role only frames that. */
const dialogOf = (page: Page, name: string) =>
  page.locator('ion-modal').filter({ has: page.getByRole('dialog', { name }) });

/**
 * Expects the login form to be on the page already and doesn't wait for an outcome. Callers assert
 * what should follow, so the same helper serves a wrong password and a right one.
 */
async function signIn(page: Page, email: string, password: string): Promise<void> {
  await textbox(page, 'Email').fill(email);
  // A password input has no textbox role, so `textbox` can't find it and the label has to.
  await page.getByLabel(/^Password/).fill(password);
  await page.getByRole('button', { name: 'Log In', exact: true }).click();
}

/**
 * Works in a dialog that the caller has opened. The search text is fixed and the first suggestion
 * is taken, so `name` has to be a store that is listed for that place, as Linden Grove and Harbor
 * Street are.
 */
async function pickFavoriteStore(page: Page, name: string): Promise<void> {
  const finder = dialogOf(page, 'Add Favorite Location');
  await finder.getByRole('combobox').fill('Juniper');
  await finder.getByRole('option').first().click();
  // The button's own name doesn't tell which store it belongs to, so the group picks the store
  // first.
  const store = finder.getByRole('group', { name: `Location: ${name}`, exact: true });
  await store.getByRole('button', { name: 'Select Location' }).click();
  // Keeps the caller's next step from acting while the dialog still covers the page.
  await expect(finder).toBeHidden();
}

test('a guest signs up, and signs in later without losing the bag', async ({ page, look }) => {
  await page.goto('/account/login');
  await page.getByRole('link', { name: 'Sign up!' }).click();
  const signUp = page.getByRole('button', { name: 'Complete Sign Up' });
  // Sent while the form is still empty, so that the message and the jump of the focus to the first
  // field can be checked.
  await signUp.press('Enter');
  await expect(page.getByText('First Name is required.')).toBeVisible();
  await expect(textbox(page, 'First Name')).toBeFocused();
  await look('sign-up');

  await textbox(page, 'First Name').fill('Nora');
  await textbox(page, 'Last Name').fill('Lind');
  await textbox(page, 'Email').fill('taken@example.com');
  await textbox(page, 'Phone').pressSequentially('6145550199');
  // The anchor keeps "Confirm Password" from matching as well, which would make the locator
  // ambiguous.
  await page.getByLabel(/^Password/).fill('Fresh-Pass1');
  await page.getByLabel(/^Confirm Password/).fill('Fresh-Pass1');
  await signUp.click();
  await expect(page.getByText('Email has already been taken.').first()).toBeVisible();
  await page.getByRole('button', { name: 'Ok', exact: true }).click();
  // The email alone is typed again, so the other fields have to keep their values through the
  // refusal for the second attempt to succeed.
  await textbox(page, 'Email').fill('nora@example.com');
  await signUp.click();

  const profile = dialogOf(page, 'Complete Your Profile');
  const birthday = profile.getByRole('textbox', { name: 'Birthday' });
  // Typed key by key without separators: 05171990 has to turn into 05/17/1990, so the page itself
  // puts in the slashes.
  await birthday.pressSequentially('05171990');
  await expect(birthday).toHaveValue('05/17/1990');
  await profile.getByRole('button', { name: 'Add Your Favorite Location' }).click();
  await pickFavoriteStore(page, 'Linden Grove');
  await look('profile');
  await profile.getByRole('button', { name: 'Complete Your Profile' }).click();
  await expect(page).toHaveURL('/menu');

  // A full load, so the birthday has to come from what was saved and not from the state of the
  // closed dialog.
  await page.goto('/account/settings');
  await expect(page.getByText('05/17/1990')).toBeVisible();
  await page.getByRole('button', { name: 'Log Out' }).click();
  await page.getByRole('button', { name: 'Yes', exact: true }).click();
  await expect(page).not.toHaveURL('/account/settings');

  // The bag is begun while signed out. Logging in from it has to lead back to it with the lemonade
  // still inside, even after a failed attempt in between.
  await page.goto('/location/linden-grove/menu/drinks/lemonade');
  await page.getByRole('button', { name: /^Add To Bag/ }).click();
  await expect(page).toHaveURL('/location/linden-grove/menu');
  await page.goto('/order/my-bag');
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await page.getByRole('link', { name: 'Log in, navigates to the log in page' }).click();
  await signIn(page, 'nora@example.com', 'Wrong-Pass1');
  await expect(page.getByText('Invalid email or password.')).toBeVisible();
  await signIn(page, 'nora@example.com', 'Fresh-Pass1');
  await expect(page).toHaveURL('/order/my-bag');
  await expect(page.getByText('Lemonade').first()).toBeVisible();
});

// Signs out in one tab while another shows the same guest's order. Both have to leave it, and
// neither Back, a new load nor a fresh tab may bring it up again. Then a second guest signs in, to
// show that nothing of the first is left over.
test('nothing of a guest who signs out meets the next one, in this tab or another', async ({
  page,
  context,
  sandbox,
}) => {
  const tab = (name: string) => page.getByRole('link', { name, exact: true }).last();
  await page.setViewportSize({ width: 390, height: 844 });
  await page.goto('/account/login');
  await signIn(page, 'dana.rivers@example.com', 'Sandbox-Pass1');
  await expect(page).toHaveURL('/menu');
  const [order] = await sandbox.control<{ id: string }[]>('GET', 'orders');
  const address = `/order/recent/order-details/${order.id}`;
  // Pages of one context share their cookies and local storage, so this tab needs no login of its
  // own.
  const other = await context.newPage();
  // `page` goes on from the order to Home and the rewards, which lays down the history that the
  // two `goBack` calls walk through later.
  for (const each of [other, page]) {
    await each.goto(address);
    await expect(each.getByText('Order Total').first()).toBeVisible();
  }
  await tab('Home').click();
  await page.getByRole('tab', { name: 'Rewards' }).click();
  await expect(page.getByText('Two Dollars Off')).toBeVisible();

  // With the answer to the logout held back, the tabs have to clear themselves without waiting for
  // it.
  await sandbox.control('POST', 'faults', { path: '/api/profiles/logout', delay: 20_000 });
  await tab('Profile').click();
  await page.getByRole('button', { name: 'Log Out' }).click();
  await page.getByRole('button', { name: 'Yes', exact: true }).click();
  for (const each of [page, other]) {
    await expect(each).toHaveURL('/menu');
    await expect(each.locator('body').getByText(/Order Total|Two Dollars Off|Hi, Dana/)).toHaveCount(0); // not even in a hidden page
  }
  await page.goBack(); // the rewards, which ask for a guest
  await expect(page).toHaveURL('/menu');
  await page.goBack(); // the order
  await expect(page).toHaveURL('/menu');
  // One tab that has shown the order before, and one that starts without any state of its own.
  for (const each of [other, await context.newPage()]) {
    await each.goto(address); // as after Back to a page that has to be loaded again, or from the browser's history
    await expect(each).toHaveURL('/menu');
  }

  // No offers arrive for the second guest, so the reward of the first could appear only as a
  // leftover.
  await sandbox.control('POST', 'faults', { path: '/api/punchh/api2/mobile/offers', status: 503, times: null });
  await tab('Scan').click();
  await page.getByRole('main').getByRole('link', { name: 'Log In' }).click();
  await signIn(page, 'new.guest@example.com', 'Sandbox-Pass1');
  await expect(page).toHaveURL('/menu');
  await tab('Home').click();
  await page.getByRole('tab', { name: 'Rewards' }).click();
  // Has to come before the count below, because a page that has drawn nothing yet would also have
  // no rewards on it.
  await expect(page.getByRole('heading', { name: 'Hi, Sam!' })).toBeVisible();
  await expect(page.locator('body').getByText('Two Dollars Off')).toHaveCount(0);
});

test('a guest has forgotten the password', async ({ page, sandbox, look }) => {
  const email = 'dana.rivers@example.com';
  await page.goto('/account/login');
  await page.getByRole('button', { name: 'Forgot password?' }).click();
  const dialog = dialogOf(page, 'Forgot your Password?');
  const address = dialog.getByRole('textbox', { name: 'Email' });
  await address.fill('nobody@example.com');
  await address.press('Enter');
  await expect(dialog.getByText('We could not find an account with that email.')).toBeVisible();
  await address.fill(email);
  await address.press('Enter');
  await expect(dialog.getByText(/^Thank you. You'll receive an email/)).toBeVisible();

  // The first entry has to be Dana's mail. One sent to the unknown address ahead of it would fail
  // the check on `to`.
  const [mail] = await sandbox.control<{ to: string; link: string }[]>('GET', 'outbox');
  expect(mail.to).toBe(email);
  await page.goto(mail.link);
  await page.getByLabel(/^New Password/).fill('Other-Pass1');
  await page.getByLabel(/^Confirm New Password/).fill('Other-Pass1');
  // The whole address is compared, query included, so a token left in it would fail here.
  await expect(page).toHaveURL('/account/forgot-password'); // the link's token is a secret
  await look('new');
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.getByText('Your password has been updated.')).toBeVisible();
  await page.getByRole('main').getByRole('link', { name: 'Log In' }).click();
  // Shows that the new password reached the account, which the message alone doesn't prove.
  await signIn(page, email, 'Other-Pass1');
  await expect(page.getByRole('button', { name: 'Account menu for Dana' })).toBeVisible();
});

// The `signIn` fixture hides the helper of the same name in this test and takes no credentials
// here.
test('a guest changes phone number, mail wishes and favourite restaurant', async ({ page, signIn, look }) => {
  await signIn();
  await page.goto('/account/settings');
  const edit = page.getByRole('button', { name: 'Edit contact information' });
  await edit.click();
  // A draft that is closed without saving. The form is saved later for the phone number, so a
  // draft that survived could slip in with it; "Dana Rivers" at the end shows that it didn't.
  await textbox(page, 'Last Name').fill('Forgotten');
  await page.getByRole('button', { name: 'Close contact information editor' }).click();
  await expect(edit).toBeFocused();
  await page.getByText('Send me emails about future promotions').click();
  await expect(page.getByText('Your profile has been updated.')).toBeVisible();

  await edit.click();
  // `pressSequentially` adds to what the field holds, so the old number has to go first.
  await textbox(page, 'Phone Number').fill('');
  await textbox(page, 'Phone Number').pressSequentially('6145550188');
  await page.getByRole('button', { name: 'Save Contact Info' }).click();
  await page.getByRole('button', { name: 'Close contact information editor' }).click();
  await expect(page.getByText('(614) 555-0188')).toBeVisible();

  await page.getByRole('button', { name: 'Edit favorite location' }).click();
  await pickFavoriteStore(page, 'Harbor Street');
  await expect(page.getByRole('heading', { name: 'Harbor Street' })).toBeVisible();
  // Drops what the page holds in memory, so that the checks after it see what was saved.
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Harbor Street' })).toBeVisible();
  await expect(page.getByText('Dana Rivers')).toBeVisible();
  // The single click above switched the mails off, so this guest starts out with them on.
  await expect(page.getByLabel('Send me emails about future promotions')).not.toBeChecked();
  await look('settings');

  await page.goto('/account/reward-history');
  await expect(page.getByRole('heading', { name: 'Reward Redeemed' }).first()).toBeVisible();
  await look('history');
});
