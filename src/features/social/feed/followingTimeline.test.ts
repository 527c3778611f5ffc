import type { ExternalPolymarketActivity } from '@/core/social/records/externalActivity';
import { socialPost } from '@/features/posts/postSample.fixture';
import {
  isDuplicatePolymarketActivity,
  mergeSocialFollowingTimeline,
  withinLoadedPosts,
} from './followingTimeline';

const WALLET = `0x${'fe'.repeat(20)}`;
const AT = '2026-03-01T11:59:00.000Z';

const after = (ms: number) => new Date(Date.parse(AT) + ms).toISOString();

type Changes = Partial<Omit<ExternalPolymarketActivity, 'trade'>> & {
  trade?: Partial<ExternalPolymarketActivity['trade']>;
};

/** The wallet's record of what the sample post tells. */
const trade = ({ trade: details, ...changes }: Changes = {}): ExternalPolymarketActivity => ({
  id: 'a',
  occurredAt: AT,
  transactionHash: null,
  walletAddress: WALLET.toUpperCase(),
  market: { title: 'Rain?', slug: null, conditionId: ' 0xABC ', imageUrl: null },
  outcome: { label: 'Yes', tokenId: '111' },
  trade: { side: 'BUY', shares: 10, price: 0.4, ...details },
  ...changes,
});

const post = (tradeRef: object = {}, price = 0.4) =>
  socialPost({ tradeRef, tradeCard: { price }, author: { verifiedPolymarketAddresses: [` ${WALLET}`] } });
const HASH = { transactionHash: '0xF1' };

test.each([
  ['the same wallet, market, price and time', post(), trade(), true],
  ['a wallet that nobody has verified', socialPost(), trade(), false],
  ['no wallet', post(), trade({ walletAddress: ' ' }), false],
  ['the last price that is near enough', post(), trade({ trade: { price: 0.4001 } }), true],
  ['a price too far off', post(), trade({ trade: { price: 0.40011 } }), false],
  ['no price', post(), trade({ trade: { price: null } }), false],
  ['a price in cents on the post', post({}, 40), trade(), true],
  ['ten seconds apart', post(), trade({ occurredAt: after(10_000) }), true],
  ['longer apart', post(), trade({ occurredAt: after(10_001) }), false],
  [
    'the same hash, whoever the wallet is',
    socialPost({ tradeRef: HASH }),
    trade({ transactionHash: ' 0xf1 ' }),
    true,
  ],
  ['two hashes', post(HASH), trade({ transactionHash: '0xf2' }), false],
  [
    'one transaction with a purchase and a sale',
    post(HASH),
    trade({ ...HASH, trade: { side: 'SELL' } }),
    false,
  ],
  [
    'the NO side by its own token',
    post({ side: 'NO' }),
    trade({ outcome: { label: 'No', tokenId: '222' } }),
    true,
  ],
  ['the NO side without one', post({ side: 'NO', noTokenId: null }), trade(), true],
])('a post and a public trade with %s', (_name, one, other, expected) => {
  expect(isDuplicatePolymarketActivity(one, other)).toBe(expected);
});

test('the latest comes first, posts before trades of the same moment, and what has no time last', () => {
  const first = socialPost({ id: 'p1', executedAt: AT });
  const thesis = socialPost({ id: 'p2', executedAt: null, createdAt: after(5000) });
  const trades = [
    trade({ id: 'undated', occurredAt: 'soon' }),
    trade({ id: 'b', walletAddress: '0x1' }),
    trade({ id: 'a', walletAddress: '0x1' }),
    trade({ id: 'late', occurredAt: after(9000), walletAddress: '0x1' }),
  ];
  const ids = mergeSocialFollowingTimeline([first, thesis], trades).map(({ id }) => id);
  expect(ids).toEqual([
    'polymarket:late',
    'post:p2',
    'post:p1',
    'polymarket:a',
    'polymarket:b',
    'polymarket:undated',
  ]);
});

test('trades older than the loaded posts wait for the next page', () => {
  const posts = [socialPost({ executedAt: AT })];
  const trades = [trade({ occurredAt: after(1) }), trade(), trade({ occurredAt: after(-1) })];
  expect(withinLoadedPosts(trades, posts, true)).toEqual(trades.slice(0, 2));
  expect(withinLoadedPosts(trades, posts, false)).toEqual(trades);
  expect(withinLoadedPosts(trades, [], true)).toEqual(trades);
});
