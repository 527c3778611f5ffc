import * as v from 'valibot';
import { SocialAuthor, type SocialPost, type SocialProfile } from '@/core/social/records/postRecords';

type Changes<Whole> = {
  [Key in keyof Whole]?: Whole[Key] extends readonly unknown[]
    ? Whole[Key]
    : Whole[Key] extends object | null
      ? Partial<NonNullable<Whole[Key]>> | Extract<Whole[Key], null>
      : Whole[Key];
};

/** A profile for tests. What is given replaces its own. */
export const socialProfile = (changes: Partial<SocialProfile> = {}): SocialProfile => ({
  id: 'a1'.repeat(12),
  displayName: 'Ada Lund',
  username: 'ada',
  walletAddress: `0x${'ad'.repeat(20)}`,
  avatarUrl: '',
  viewerRelationship: { isSelf: false, isFollowing: false },
  verifiedPolymarketAddresses: [],
  guild: null,
  bio: '',
  followerCount: 12,
  followingCount: 3,
  copyTraderAddress: '',
  stats: { publicTrades: 4, tailCount: 2 },
  linkedAccounts: {},
  ...changes,
});

const author = v.parse(SocialAuthor, socialProfile());

/** A public post for tests: Ada bought YES for $250 at 40¢. Records inside it take the given fields over their own. */
export function socialPost(changes: Changes<SocialPost> = {}): SocialPost {
  const post: SocialPost = {
    id: 'b2'.repeat(12),
    createdAt: '2026-03-01T12:00:00.000Z',
    executedAt: '2026-03-01T11:59:00.000Z',
    postType: 'trade',
    thesisType: undefined,
    product: 'prediction',
    visibility: 'public',
    commentary: null,
    author,
    tradeRef: {
      action: 'BUY',
      side: 'YES',
      tokenId: '111',
      noTokenId: '222',
      conditionId: '0xabc',
      marketId: null,
      negRisk: false,
      platform: 'polymarket',
      transactionHash: null,
    },
    tradeCard: {
      price: 0.4,
      outcomeLabel: 'Yes',
      outcomeImageUrl: null,
      side: 'YES',
      sizeVisibility: 'exact',
      exactSizeUsd: 250,
      exactPayoutUsd: 625,
    },
    marketRef: {
      title: 'Will it rain in Oslo?',
      slug: 'rain-in-oslo',
      conditionId: '0xabc',
      platform: 'polymarket',
      category: 'weather',
      imageUrl: null,
      gameId: null,
      status: 'open',
      isResolved: false,
      winningOutcome: null,
      isTradable: true,
      endDate: null,
      resolvedAt: null,
    },
    positionAttachment: null,
    metrics: { tails: 0, comments: 0, shares: 0, reactions: { helpful: 0, challenge: 0 } },
    viewerActions: { hasTailed: false, reaction: null, canEditVisibility: false },
  };
  const merged = Object.entries(changes).map(([key, change]) => {
    const own = post[key as keyof SocialPost];
    const isRecord = typeof change === 'object' && change !== null && typeof own === 'object';
    return [key, isRecord ? { ...own, ...change } : change];
  });
  return { ...post, ...Object.fromEntries(merged) };
}
