/*
 * Sorts one mixed list for two balances and compares the order of the ids.
 */
import type { UnifiedReward } from '../../../core/models/loyalty/unified-reward';
import { offeredRewards } from './offered-rewards';

it('offers what the guest can afford: lasting rewards, then what ends soonest, then by price', () => {
  const reward = (id: string, points: number | null, expiry_date: string | null = null) =>
    ({ id, points, expiry_date }) as UnifiedReward;
  const rewards = [
    reward('too dear', 101),
    reward('dear', 100),
    reward('cheap', 50),
    reward('some day', null, 'soon'),
    reward('in May', null, '2025-05-01T00:00:00Z'),
    reward('in March', null, '2025-03-01T00:00:00Z'),
    reward('lasting', null),
    reward('a present', 0),
  ];
  const offered = (points: number) => offeredRewards(rewards, points).map(({ id }) => id);
  // The first two tie and keep their input order, as sorting is stable. 'soon' is no readable
  // date, so it ranks behind both real ones.
  const free = ['lasting', 'a present', 'in March', 'in May', 'some day'];
  // The limit is inclusive: 100 points buy 'dear', but not the reward for 101.
  expect(offered(100)).toEqual([...free, 'cheap', 'dear']);
  expect(offered(0)).toEqual(free);
});
