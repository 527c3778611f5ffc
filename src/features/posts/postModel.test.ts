import * as v from 'valibot';
import {
  getPolymarketTraderDisplayName,
  getSocialProfileName,
  isGeneratedSocialUsername,
  shortWallet,
} from '@/core/social/names';
import { SocialPost } from '@/core/social/records/postRecords';
import {
  formatSocialSizeBucket,
  getVisiblePayout,
  getVisibleTradeSize,
  redactTradeCard,
} from '@/core/social/records/tradeSize';
import {
  buildPredictionBuyPayloadFromSocialPost,
  canCopySocialProfile,
  getCopyTraderAddress,
  getSocialPostOutcomeResult,
  getSocialPostStatusLabel,
  isSocialPostTradable,
  readTradeProbability,
} from './postModel';
import { socialPost, socialProfile } from './postSample.fixture';

const WALLET = `0x${'Ab12'.repeat(10)}`;

test.each([
  [0, 'Hidden'],
  [-5, 'Hidden'],
  [Number.NaN, 'Hidden'],
  ['50', 'Hidden'],
  [99.99, '<$100'],
  [100, '$100-1k'],
  [999.99, '$100-1k'],
  [1000, '$1k-10k'],
  [10_000, '$10k+'],
])('an amount of %p is told as %s', (amount, bucket) => {
  expect(formatSocialSizeBucket(amount)).toBe(bucket);
});

test.each([
  [{ sizeVisibility: 'exact', exactSizeUsd: 1234.567 }, '$1,234.57'],
  [{ sizeVisibility: 'exact', exactSizeUsd: 12.5 }, '$12.5'],
  [{ sizeVisibility: 'exact', exactSizeUsd: 0 }, '$0'],
  [{ sizeVisibility: 'bucket', exactSizeUsd: 50 }, 'Under $100'],
  [{ sizeVisibility: 'bucket', exactSizeUsd: 50, sizeBucket: '$1k-10k' }, '$1k-10k'],
  [{ sizeVisibility: 'bucket', sizeBucket: '< $100' }, 'Under $100'],
  [{ sizeVisibility: 'exact' }, 'Hidden'],
  [{ sizeVisibility: 'bucket' }, 'Hidden'],
])('a size of %j reads %s', (size, text) => {
  expect(getVisibleTradeSize(size)).toBe(text);
});

test('amounts that their owner hides go no further than the reader', () => {
  const { tradeCard } = socialPost({
    tradeCard: { sizeVisibility: 'bucket', exactSizeUsd: 42, exactPayoutUsd: 90 },
  });
  if (!tradeCard) throw new Error('No trade');
  expect(redactTradeCard(tradeCard)).not.toHaveProperty('exactSizeUsd');
  expect(tradeCard).toHaveProperty('exactSizeUsd', 42);

  const post = v.parse(SocialPost, {
    ...socialPost(),
    tradeCard,
    positionAttachment: { sizeVisibility: '', exactSizeUsd: 7000 },
  });
  expect(JSON.stringify(post)).not.toMatch(/exact|7000|42/);
  expect(post.tradeCard && getVisibleTradeSize(post.tradeCard)).toBe('Under $100');
  expect(post.tradeCard && getVisiblePayout(post.tradeCard)).toBe('Hidden');
  expect(post.positionAttachment?.sizeBucket).toBe('$1k-10k');
});

test('a post that says little is read all the same, and offers nothing to buy', () => {
  const { id, createdAt } = socialPost();
  const post = v.parse(SocialPost, {
    id,
    createdAt,
    author: { id: 'a' },
    marketRef: {},
    tradeRef: { side: 'UP' },
  });
  expect(post).toMatchObject({ tradeRef: null, tradeCard: null, metrics: { reactions: { helpful: 0 } } });
  expect(buildPredictionBuyPayloadFromSocialPost(post)).toBeNull();
});

test('people are called by the best name they have', () => {
  expect([shortWallet(null), shortWallet('0x12345678'), shortWallet(WALLET)]).toEqual([
    '',
    '0x12345678',
    '0xAb12...Ab12',
  ]);
  const traderName = (userName?: string) => getPolymarketTraderDisplayName({ userName, proxyWallet: WALLET });
  expect(traderName(' Theo ')).toBe('Theo');
  for (const generated of [undefined, ' ', WALLET, `${WALLET}-1700000000000`]) {
    expect(traderName(generated)).toBe('0xAb12...Ab12');
  }
  const names = [{}, { displayName: '' }, { displayName: '', username: '', walletAddress: WALLET }];
  expect(names.map((changes) => getSocialProfileName(socialProfile(changes)))).toEqual([
    'Ada Lund',
    'ada',
    '0xAb12...Ab12',
  ]);
});

test.each([
  ['nv_a1b2', true],
  [' NV_abc_12 ', true],
  ['nv_', false],
  ['nv_abcdefghijk', false],
  ['nv_ab_cdefg', false],
])('%p was given by the system: %p', (name, isGenerated) => {
  expect(isGeneratedSocialUsername(name)).toBe(isGenerated);
});

test('only somebody with an address and public trades can be copied', () => {
  const copied = socialProfile({ copyTraderAddress: ` ${WALLET} ` });
  expect(getCopyTraderAddress(copied)).toBe(WALLET.toLowerCase());
  expect(canCopySocialProfile(copied)).toBe(true);
  expect(canCopySocialProfile({ ...copied, stats: { publicTrades: 0, tailCount: 9 } })).toBe(false);
  expect(getCopyTraderAddress({ copyTraderAddress: WALLET.slice(0, -1) })).toBeNull();
});

test.each([
  [socialPost(), true],
  [socialPost({ thesisType: 'context_only' }), false],
  [socialPost({ tradeCard: null }), false],
  [socialPost({ marketRef: { status: 'PAUSED' } }), false],
  [socialPost({ marketRef: { status: 'checking', isTradable: undefined } }), true],
  [socialPost({ marketRef: { isTradable: false } }), false],
  [socialPost({ marketRef: { winningOutcome: 'Yes' } }), false],
])('post %# can be tailed: %p', (post, isTradable) => {
  expect(isSocialPostTradable(post)).toBe(isTradable);
});

test.each([
  [{}, 'YES', 'Yes', null],
  [{ winningOutcome: 'Yes' }, 'NO', 'No', 'lost'],
  [{ winningOutcome: ' down ' }, 'NO', 'Down', 'won'],
  [{ winningOutcome: 'Los  Angeles FC' }, 'YES', 'los angeles fc', 'won'],
  [{ winningOutcome: 'Yes' }, null, 'Yes', 'won'],
  [{ winningOutcome: 'Owls' }, 'YES', 'Elks', 'lost'],
  [{ status: 'Settled' }, 'YES', 'Yes', 'resolved'],
] as const)('with %j, %s on "%s" has %s', (marketRef, side, outcomeLabel, result) => {
  const post = socialPost({ marketRef, tradeRef: { side }, tradeCard: { side, outcomeLabel } });
  expect(getSocialPostOutcomeResult(post)).toBe(result);
});

test.each([
  [{ isResolved: true, resolvedAt: '2026-03-05T12:00:00Z' }, 'Resolved Mar 5, 2026'],
  [{ isResolved: true, resolvedAt: 'soon' }, 'Resolved'],
  [{ status: 'checking' }, 'Checking market status…'],
  [{ status: 'status_unavailable' }, 'Market status unavailable'],
  [{ status: 'CLOSED', endDate: '2026-03-05T12:00:00Z' }, 'Market closed'],
  [{ status: 'canceled' }, 'Market cancelled'],
  [{ isTradable: false }, 'Trading unavailable'],
  [{ status: 'halted' }, 'Halted'],
  [{ status: 'Open' }, null],
  [{ endDate: '2026-03-05T12:00:00Z' }, 'Resolves Mar 5, 2026'],
  [{ endDate: 'soon' }, 'Resolves'],
])('a market with %j reads %p', (marketRef, label) => {
  expect(getSocialPostStatusLabel(socialPost({ marketRef }))).toBe(label);
});

test.each([
  [55, 0.55, 1.82],
  [63, 0.63, 1.59],
  [150, 1, 1],
  [0, 0, 0],
  [-1, 0, 0],
  [Number.POSITIVE_INFINITY, 0, 0],
])('a price of %p is a chance of %p', (price, probability, odds) => {
  expect(readTradeProbability(price)).toBe(probability);
  const payload = buildPredictionBuyPayloadFromSocialPost(socialPost({ tradeCard: { price } }));
  expect(payload?.outcome).toMatchObject({ probability, price: odds });
  expect(payload?.socialSource?.entryPrice).toBe(probability);
});

test('nobody has paid the price that a thesis shows', () => {
  const thesis = socialPost({ postType: 'market_thesis', thesisType: 'leaning_yes' });
  expect(buildPredictionBuyPayloadFromSocialPost(thesis)).toMatchObject({
    side: 'YES',
    socialSource: undefined,
  });
});

test('a market’s id is handed on as a number only if it is one', () => {
  const idsOf = (marketId: number | string) => {
    const payload = buildPredictionBuyPayloadFromSocialPost(socialPost({ tradeRef: { marketId } }));
    return [payload?.marketId, payload?.outcome.marketId];
  };
  expect([idsOf(123), idsOf('m1')]).toEqual([
    [123, '123'],
    [undefined, 'm1'],
  ]);
});

test('what was sold, or has no token, can’t be tailed', () => {
  expect(buildPredictionBuyPayloadFromSocialPost(socialPost({ tradeRef: { action: 'SELL' } }))).toBeNull();
  const withoutToken = socialPost({ tradeRef: { side: 'NO', noTokenId: null } });
  expect(buildPredictionBuyPayloadFromSocialPost(withoutToken)).toBeNull();
});
