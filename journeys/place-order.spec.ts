/*
 * Takes a filled bag through the checkout to the confirmation, once as a guest without an account
 * and once signed in. `fillBag` comes first in both, as there is nothing to check out without it.
 * The page shows what the guest sees, and the sandbox's record of submitted orders shows how often
 * and with what payment an order was sent.
 */
import { type Requests, expect, test } from './fixtures';
import { checkOut, fillBag } from './ordering';
import { type Submission, cardField, placeOrder, typeCardElements } from './paying';

/**
 * The star stands for the last part of the path, so submissions are found whatever that part is.
 */
const ORDERS = 'requests?method=POST&path=/api/pci/submit/*';

test('a guest without an account pays by card, after another one was declined', async ({ page, sandbox, look }) => {
  await fillBag(page);
  await page.goto('/order/my-bag');
  await checkOut(page);
  await page.getByLabel('First Name').fill('Ida');
  await page.getByRole('link', { name: 'Your Order' }).click(); // another look at the bag
  await checkOut(page);

  // The name was typed before the detour to the bag and must still be there.
  await expect(page.getByLabel('First Name')).toHaveValue('Ida');
  await page.getByLabel('Last Name').fill('Moss');
  await page.getByRole('textbox', { name: 'Email' }).fill('ida@');
  await page.getByLabel('Phone Number').pressSequentially('6145550123');
  await expect(page.getByText('Email must be valid.')).toBeVisible();
  await page.getByRole('button', { name: 'New Gift Card' }).click(); // only to have a look
  await page.getByRole('button', { name: 'Credit Card' }).click();
  await look('checkout');
  await typeCardElements(page, '4000 0000 0000 0002');
  // The card is complete, so only the unfinished email "ida@" holds the button back.
  await expect(placeOrder(page)).toBeDisabled();
  await page.getByRole('textbox', { name: 'Email' }).fill('ida@example.com');
  await placeOrder(page).press('Enter');
  await expect(page.getByRole('alert').getByText('Your card was declined.')).toBeVisible();
  // After the refusal the focus is on the button again, so a guest with a keyboard can retry.
  await expect(placeOrder(page)).toBeFocused();
  await look('declined');

  // Only the number is typed again. The expiration, the security code and the zip have to survive
  // the refusal.
  await cardField(page, 'Card number').fill('4111 1111 1111 1111');
  await placeOrder(page).click();
  await expect(page).toHaveURL('/order/confirmation');
  await expect(page.getByText('Thanks, Ida!')).toBeVisible();
  // One submission for the declined card and one for the accepted one. A third would mean that an
  // order was sent twice.
  expect(await sandbox.control('GET', ORDERS)).toHaveLength(2);

  // Going back skips the finished checkout and leads to the bag, which must be empty now.
  await page.goBack();
  await expect(page).toHaveURL('/order/my-bag');
  await expect(page.getByText('French Fries')).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL(/linden-grove\/menu/);
});

test('a signed-in guest finds a gift card empty, and pays with the card on file', async ({
  page,
  sandbox,
  signIn,
  look,
}) => {
  await signIn();
  await fillBag(page);
  await page.goto('/order/checkout');
  await expect(page.getByLabel('First Name')).toHaveValue('Dana');
  await expect(page.getByRole('checkbox', { name: 'Visa (ending in 1111)' })).toBeChecked();
  await page.getByRole('button', { name: 'New Gift Card' }).click();
  await page.getByLabel('Gift card number').fill('6006111122220000');
  await page.getByLabel('Gift card pin').fill('1234');
  await page.getByLabel('Gift card pin').press('Enter');
  await expect(page.getByText('This gift card has no money left on it.')).toBeVisible();
  await look('gift-card');
  await page.getByRole('button', { name: 'New Gift Card' }).click();
  await placeOrder(page).click();
  await expect(page.getByText('Thanks, Dana!')).toBeVisible();
  const [{ body }] = await sandbox.control<Requests<Submission>>('GET', ORDERS);
  // An array in `toMatchObject` must have the same length, so the empty gift card may not appear
  // as a second account. The card on file bears the whole 3.01.
  expect(body.billingaccounts).toMatchObject([{ billingmethod: 'billingaccount', amount: 3.01 }]);
});
