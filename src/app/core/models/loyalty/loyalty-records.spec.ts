/*
 * Checks that rewards from different services answer through the same getters, that points rewards
 * state their price, that history values are cleaned and signed, and that a scan code's time on
 * show is limited. The models are built from small literals, with no service involved.
 */
import { LoyaltyHistoryEvent } from './loyalty-history-event';
import { LoyaltyReward } from './loyalty-reward';
import { PunchhCatalogRedeemable } from './punchh-catalog-redeemable';
import { PunchhRedeemable } from './punchh-redeemable';
import { PunchhRedemption } from './punchh-redemption';
import { PunchhReward } from './punchh-reward';
import { SingleScanToken } from './single-scan-token';
import { SessionMStoreOffer } from '../providers/session-m-store-offer';
import { SessionMUserOffer } from '../providers/session-m-user-offer';

describe('rewards', () => {
  // Mixes both kinds of line ending, so that "\r\n" has to become one break and not two.
  const description = 'One\r\nTwo\nThree';

  // Each row expects, in this order: id, name, reference, barcode, membership id, applied. Null
  // stands where the reward has nothing to say; the redemption's numeric 42 comes back as the text
  // "42".
  it.each([
    [
      'basket',
      new LoyaltyReward({ rewardid: 1, label: 'Fries', reference: 'R', membershipid: 5, applied: true, description }),
      [1, 'Fries', 'R', null, 5, true],
    ],
    [
      'redemption',
      new PunchhRedemption({
        redemption_tracking_code: 'T',
        redeemable_name: 'Fries',
        redeemable_id: 42,
        redeemable_description: description,
      }),
      ['T', 'Fries', '42', 'T', null, null],
    ],
    ['reward', new PunchhReward({ reward_id: 7, name: 'Fries', description }), [7, 'Fries', null, null, null, null]],
    [
      'offer',
      new SessionMUserOffer({ id: 9, name: 'Fries', barcode: 'B', description }),
      [9, 'Fries', null, 'B', null, null],
    ],
  ])('of a %s answer the same questions', (_, reward, expected) => {
    const answers = [
      reward.getId(),
      reward.getName(),
      reward.getReference(),
      reward.getBarcode(),
      reward.getMemebershipId(),
      reward.isApplied(),
    ];
    expect(answers).toEqual(expected);
    expect(reward.getDescriptionPretty()).toBe('One<br />Two<br />Three');
  });

  it('for points name their price', () => {
    const redeemable = new PunchhCatalogRedeemable({ redeemable_id: 3, points_required_to_redeem: 500 });
    expect(redeemable.getPriceName()).toBe('500 Glints');
    expect(redeemable).not.toBeInstanceOf(PunchhRedeemable); // their purchases send different fields
    // Unlike the held rewards above, this offer returns its description with the line breaks
    // untouched, and a missing name as null.
    const offer = new SessionMStoreOffer({
      price: 500,
      offer_details: { description, media: [{ uri: '/fries.webp' }] },
    });
    expect([offer.getPriceName(), offer.getDescriptionPretty(), offer.getImageUri(), offer.getName()]).toEqual([
      '500',
      description,
      '/fries.webp',
      null,
    ]);
  });

  // A redemption loses its brackets and gains a minus, while "0" and "Item" count as nothing. The
  // check-in only has "Punches" and "(0)" removed, which leaves the space after +120.
  it.each([
    ['Redemption', '(150)', '-150'],
    ['Redemption', '0', ''],
    ['Redemption', 'Item', ''],
    ['Checkin', '+120 Punches(0)', '+120 '],
  ])('history: %s of "%s" counts "%s"', (event_type, event_value, expected) => {
    expect(new LoyaltyHistoryEvent({ event_type, event_value }).event_value_points).toBe(expected);
  });
});

it('shows a code for the till until shortly before its end, and no longer than four minutes by the device', () => {
  const receivedAt = Date.now();
  const shownFor = (life: number) =>
    new SingleScanToken({ receivedAt, expires_in: receivedAt + life }).usableUntil() - receivedAt;
  // Three minutes less the one-minute margin leaves 120,000. An hour less the margin would be
  // 3,540,000, so the limit of 240,000 applies.
  expect([shownFor(180_000), shownFor(3_600_000)]).toEqual([120_000, 240_000]);
});
