import { act, render, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import * as v from 'valibot';
import { SocialCatalyst } from '@/core/social/records/catalystRecords';
import { ExternalPolymarketActivity } from '@/core/social/records/externalActivity';
import { SocialProfileActivityRow } from '@/features/posts/activity/SocialProfileActivityRow';
import { AuthorRow } from '@/features/posts/card/AuthorRow';
import { socialPost } from '@/features/posts/postSample.fixture';
import { XpEventRow } from '@/features/rewards/hub/XpFeedSection';
import { CatalystCard } from '@/features/social/catalysts/CatalystCard';
import { SocialPolymarketActivityCard } from '@/features/social/feed/page/SocialPolymarketActivityCard';
import { WalletPerformanceCard } from '@/features/traders/card/WalletPerformanceCard';
import { TradeRow } from '@/features/traders/detail/TraderTrades';
import { walletPerformance } from '@/features/traders/performance/wallet.fixture';

// Nobody presses anything here.
jest.mock('@/core/sdk/account/useGuestGuard', () => ({ useGuestGuard: () => ({}) }));

const MINUTE_MS = 60_000;

const wallet = walletPerformance();
const [trade] = wallet.recentTrades ?? [];
if (!trade?.timestamp) throw new Error('The wallet has not traded');
const happenedAt = trade.timestamp;
const time = new Date(happenedAt).toISOString();

const market = { title: 'Will it rain?', slug: null, conditionId: null, imageUrl: null };
const catalyst = v.parse(SocialCatalyst, {
  id: 'rain:1',
  headline: 'Clouds over Oslo',
  summary: null,
  market,
  freshness: { state: 'fresh', observedAt: time },
});
const activity = v.parse(ExternalPolymarketActivity, {
  id: '1',
  occurredAt: time,
  transactionHash: null,
  walletAddress: wallet.walletAddress,
  market,
  trade: { side: 'BUY', shares: 10, price: 0.5 },
});
const post = socialPost({ executedAt: time });
post.author = { ...post.author, viewerRelationship: { isSelf: true, isFollowing: false } };
const event = { id: '1', actionType: 'x_link', reason: undefined, amountXp: 10, occurredAt: time };
const stay = () => undefined;

afterEach(() => jest.useRealTimers());

/** Phones keep what a component has worked out as long as nothing that it was given changes. */
test.each<[string, ReactElement]>([
  ['a post', <AuthorRow key="" post={post} />],
  ['a trade on a profile', <SocialProfileActivityRow key="" post={post} />],
  ['news of a market', <CatalystCard key="" catalyst={catalyst} onHide={stay} onDisable={stay} />],
  ['a followed wallet’s trade', <SocialPolymarketActivityCard key="" activity={activity} />],
  ['a wallet’s last trade', <WalletPerformanceCard key="" wallet={wallet} />],
  ['a trader’s trade', <TradeRow key="" trade={trade} />],
  ['what brought points', <XpEventRow key="" event={event} />],
])('%s grows older while it is on screen', async (_, card) => {
  jest.useFakeTimers({ now: happenedAt + 6 * MINUTE_MS });
  render(card);
  await act(() => jest.advanceTimersByTimeAsync(0));
  expect(screen.getByText(/\b6m\b/)).toBeInTheDocument();
  act(() => jest.advanceTimersByTime(22 * MINUTE_MS));
  expect(screen.getByText(/\b28m\b/)).toBeInTheDocument();
});
