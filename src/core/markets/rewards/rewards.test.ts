/*
 * Runs the reward readers, the texts about a person's rewards and the order preview on plain
 * objects; no hook is rendered and no client is called. The first test feeds configs in differing
 * shapes through the readers, the next two check wording in English and through a translator, and
 * the last walks one order through its possible states by changing a field or two at a time.
 */
import { previewReward, type RewardedOrder } from './rewardPreview';
import {
  normalizeRewardConfig,
  normalizeRewardsResponse,
  normalizeUserRewardMarketsResponse,
  selectPolymarketRewardConfig,
} from './rewardRecords';
import { describeUserReward, formatRewardEarnings, formatRewardShare } from './userRewardStatus';

test('reward terms are read from every shape they come in', () => {
  // The blank id forces the look into `market`, the spread of 0.045 dollars becomes 4.5 cents, and
  // the rates 2 and '3' from two lists add up to 5. The text 'damaged' is not a record and drops
  // out.
  const flat = {
    condition_id: ' ',
    market: { id: '0xA' },
    rewards_min_size: ' 25 ',
    max_spread: '0.045',
    rewards_config: [{ rate_per_day: 2, asset_address: '0xusd' }, 'damaged'],
    rewards: [{ ratePerDay: '3' }],
  };
  expect(normalizeRewardConfig(flat)).toMatchObject({
    conditionId: '0xA',
    rewardsMinSize: 25,
    rewardsMaxSpreadCents: 4.5,
    totalDailyRate: 5,
    assets: [{ assetAddress: '0xusd', ratePerDay: 2 }, { ratePerDay: 3 }],
  });
  // 'many' is no number, so the nested minimum of 5 is used. The spread of 4.5 is above 1 and
  // stays as it is, and the empty asset leaves the daily rate undefined.
  const nested = {
    conditionId: '0xB',
    min_size: 'many',
    rewards: { min_size: 5, max_spread: 4.5, config: [{}] },
  };
  const read = normalizeRewardsResponse({ markets: [nested, { condition_id: '' }, null] });
  expect(read).toMatchObject([{ conditionId: '0xB', rewardsMinSize: 5, rewardsMaxSpreadCents: 4.5 }]);
  expect(read[0]?.totalDailyRate).toBeUndefined();
  // `toBe` asks for the very same object: the selection hands out the config from the list, not a
  // copy.
  expect(selectPolymarketRewardConfig(read, '0xb')).toBe(read[0]);
  expect([normalizeRewardsResponse('busy'), selectPolymarketRewardConfig(read, '')]).toEqual([[], undefined]);
  expect(normalizeUserRewardMarketsResponse({ markets: { data: [1] }, data: [2] })).toEqual([1]);
});

test("a person's rewards in one market, in words", () => {
  // 0.1 + 0.0234 + 0 makes the $0.1234 below; the empty entry counts as zero.
  const market = { condition_id: '0xAB', earnings: [{ earnings: 0.1 }, { amount: '0.0234' }, {}] };
  expect(describeUserReward('0xab', [null, market], { percentages: { '0xab': '12' } })).toMatchObject({
    label: '$0.1234 today - 12% share',
    tone: 'success',
  });
  // `toEqual` passes over undefined fields, which is why label, market and the two figures are not
  // listed.
  expect(describeUserReward('', [{}], {})).toEqual({
    conditionId: '',
    hasRewardActivity: false,
    detail: 'No live reward share yet',
    tone: 'info',
  });
  // The arrow function matters: a bare `map(formatRewardShare)` would pass the index as the
  // translator.
  expect([12.5, 0.004, 0].map((percent) => formatRewardShare(percent))).toEqual([
    '12.50% share',
    '<0.01% share',
    undefined,
  ]);
  expect([12.3, 0.5].map((amount) => formatRewardEarnings(amount))).toEqual([
    '$12.30 today',
    '$0.5000 today',
  ]);
});

test('rewards are told in the language of the screen', () => {
  // Returns the last part of the key and then the values, so the expected texts show which key was
  // asked for and with what.
  const t = (key: string, _: string, values?: object) =>
    [key.split('.').at(-1), ...Object.values(values ?? {})].join(' ');
  const market = { condition_id: 'a', earning_percentage: 12, earnings: [{ amount: 20 }] };
  expect(describeUserReward('a', [market], {}, t)).toMatchObject({
    label: 'today $20.00 - share 12',
    detail: 'liveShare',
  });
  const config = { conditionId: 'a', rewardsMinSize: 50, totalDailyRate: 25, assets: [], raw: {} };
  expect(previewReward(config, { side: 'BUY', price: 0.5 }, t)).toMatchObject({
    label: 'market',
    detail: 'tooSmall shares 50',
    dailyRateLabel: 'daily $25',
  });
});

// Each row changes the order built below. With a bid of 0.48 and an ask of 0.52 the middle is
// 0.50, so 0.47 lies exactly 3 cents away and still counts, while 0.46 lies 4 away.
test.each<[Partial<RewardedOrder>, string]>([
  [{}, 'potentially_scoring'],
  [{ price: undefined }, 'needs_price'],
  [{ size: 49 }, 'needs_size'],
  [{ price: 0.52 }, 'would_cross'],
  [{ side: 'SELL', price: 0.48 }, 'would_cross'],
  [{ price: 0.47 }, 'potentially_scoring'],
  [{ price: 0.46 }, 'outside_spread'],
])('an order with %j: %s', (change, status) => {
  const config = { conditionId: '0xA', rewardsMinSize: 50, rewardsMaxSpreadCents: 3, assets: [], raw: {} };
  // `change` is spread last, so even an explicit `price: undefined` replaces the 0.49.
  const order = { side: 'BUY', price: 0.49, size: 50, bestBid: 0.48, bestAsk: 0.52, ...change } as const;
  const preview = previewReward(config, order);
  expect(preview).toMatchObject({ isRewardMarket: true, status, minSizeLabel: '50 shares' });
  expect(preview.isPotentiallyScoring).toBe(status === 'potentially_scoring');
  expect(previewReward(undefined, order)).toMatchObject({ isRewardMarket: false, status: 'not_rewarded' });
});
