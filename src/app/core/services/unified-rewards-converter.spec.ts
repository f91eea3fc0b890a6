/*
 * Sends rewards of several classes through both conversions and checks which id, type, points and
 * date come out.
 */
import { PunchhRedeemable } from '../models/loyalty/punchh-redeemable';
import { PunchhRedemption } from '../models/loyalty/punchh-redemption';
import { PunchhReward } from '../models/loyalty/punchh-reward';
import { SessionMStoreOffer } from '../models/providers/session-m-store-offer';
import { UnifiedRewardsConverter } from './unified-rewards-converter';

const converter = new UnifiedRewardsConverter();

// A redeemed value of 0 comes out as null points while 3 stays 3, so a reward that took no points
// shows none.
it.each([
  [new PunchhReward({ reward_id: 7, expiring_at: '2026-01-02' }), 7, null, '2026-01-02'],
  [new PunchhRedemption({ redemption_tracking_code: 'T', redeemed_value: 0 }), 'T', null, undefined],
  [new PunchhRedemption({ redemption_tracking_code: 'T', redeemed_value: 3 }), 'T', 3, undefined],
])('a held reward keeps its own id and expiry: %#', (reward, id, points, expiry_date) => {
  const unified = converter.convertWalletReward(reward);
  expect(unified).toMatchObject({ id, type: 'punchh_reward', points });
  expect(unified.expiry_date).toBe(expiry_date);
  // Compares by identity: the unified form must carry the very reward it was made from, not a
  // copy.
  expect(unified.originalData).toBe(reward);
});

// The redeemable's numeric id 42 comes out as the string '42', the offer's stays a number; without
// a start date the date is null.
it.each([
  [new PunchhRedeemable({ redeemable_id: 42, points_required_to_redeem: 500 }), '42', null],
  [new SessionMStoreOffer({ id: 42, price: 500, start_date: '2025-01-01' }), 42, '2025-01-01'],
])('a reward of the points store has a price and the day from which it is sold: %#', (reward, id, expiry_date) => {
  const unified = converter.convertPurchasbleReward(reward);
  expect(unified).toMatchObject({ id, type: 'purchasable_reward', points: 500, expiry_date });
});
