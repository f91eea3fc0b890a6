/*
 * Checks rewriteDollarSigns() on one reward that holds plain texts, protected keys, nested
 * records, a date and a reference to itself.
 */
import { LoyaltyReward } from '../../core/models/loyalty/loyalty-reward';
import { settingsStore } from '../../core/settings/settings-store';
import { rewriteDollarSigns } from './store-currency-texts';

it('names Canadian dollars once, and leaves addresses, codes and the given record alone', () => {
  settingsStore.canadianCurrencySymbol = 'CA$';
  const expirationdate = new Date(0);
  const reward = new LoyaltyReward({
    label: '$5 off, was $9',
    reference: 'a$b',
    imageurl: '/$.png',
    ...{ texts: ['$1', { slug: '$', note: '$2' }], metadata: [{ value: '$3' }] },
    expirationdate,
  });
  // A record that contains itself would recurse without end if finished copies weren't looked up.
  Object.assign(reward, { self: reward });

  // Rewritten twice on purpose: the second pass must not turn "CA$5" into "CACA$5".
  const copy = rewriteDollarSigns(rewriteDollarSigns([reward]))[0];
  expect(copy.getName()).toBe('CA$5 off, was CA$9');
  expect(copy).toMatchObject({
    reference: 'a$b',
    imageurl: '/$.png',
    texts: ['CA$1', { slug: '$', note: 'CA$2' }],
    metadata: [{ value: '$3' }],
  });
  expect(copy.expirationdate).toEqual(expirationdate);
  expect(copy).toHaveProperty('self', copy);
  expect(reward.label).toBe('$5 off, was $9');
});
