import * as v from 'valibot';
import { FilledText, maybe, orNull, validItems } from '@/core/schemas';
import { formatSocialSizeBucket, redactTradeCard, type TradeSize } from './tradeSize';

const Text = v.fallback(v.string(), '');
const MaybeText = orNull(v.string());
const MaybeAmount = maybe(v.number());
const MaybeBucket = maybe(v.string());
const Count = v.fallback(v.number(), 0);
const Flag = v.fallback(v.boolean(), false);
const Side = v.picklist(['YES', 'NO']);

/** The clan of a person, as badges show it. */
export const GuildBadgeSummary = v.object({
  id: FilledText,
  tag: v.string(),
  icon: v.picklist(['moon', 'bolt', 'flame', 'compass', 'wolf', 'star']),
  color: v.picklist(['purple', 'lime', 'blue', 'pink', 'orange']),
});
export type GuildBadgeSummary = v.InferOutput<typeof GuildBadgeSummary>;

const ViewerRelationship = v.fallback(v.object({ isSelf: Flag, isFollowing: Flag }), {
  isSelf: false,
  isFollowing: false,
});

const authorEntries = {
  id: FilledText,
  displayName: Text,
  /** Without the "@". */
  username: Text,
  walletAddress: Text,
  avatarUrl: Text,
  viewerRelationship: ViewerRelationship,
  /** Polymarket wallets that are proven to be theirs. */
  verifiedPolymarketAddresses: v.fallback(validItems(v.string()), []),
  guild: orNull(GuildBadgeSummary),
};

/** Who wrote a post. */
export const SocialAuthor = v.object(authorEntries);
export type SocialAuthor = v.InferOutput<typeof SocialAuthor>;

const Handle = maybe(FilledText);

export const SocialProfile = v.object({
  ...authorEntries,
  bio: Text,
  followerCount: Count,
  followingCount: Count,
  /** The address that copy trading follows. */
  copyTraderAddress: Text,
  stats: v.fallback(v.object({ publicTrades: Count, tailCount: Count }), { publicTrades: 0, tailCount: 0 }),
  /** Handles that the person has linked. */
  linkedAccounts: v.fallback(v.object({ x: Handle, discord: Handle, telegram: Handle }), {}),
});
export type SocialProfile = v.InferOutput<typeof SocialProfile>;

/** The trade behind a post, with what it takes to buy the same. */
const SocialTradeRef = v.object({
  action: v.picklist(['BUY', 'SELL']),
  side: Side,
  /** The token of the YES side, whichever side was traded. */
  tokenId: v.string(),
  noTokenId: MaybeText,
  conditionId: MaybeText,
  marketId: orNull(v.union([v.string(), v.number()])),
  negRisk: Flag,
  platform: v.fallback(v.string(), 'polymarket'),
  transactionHash: MaybeText,
});

/** Amounts that are hidden stop here: neither a screen nor the device's cache ever has them. */
function hideAmounts<Size extends TradeSize>(size: Size): Size {
  if (size.sizeVisibility === 'exact') return size;
  return {
    ...redactTradeCard(size),
    sizeBucket: size.sizeBucket || formatSocialSizeBucket(size.exactSizeUsd),
  };
}

const sizeEntries = {
  /** Amounts may be shown only when it is "exact". */
  sizeVisibility: Text,
  exactSizeUsd: MaybeAmount,
  sizeBucket: MaybeBucket,
};

/** What a post shows of its trade. */
const SocialTradeCard = v.pipe(
  v.object({
    /** Per share, in one of two units: read it with `readTradeProbability`. */
    price: v.number(),
    outcomeLabel: Text,
    outcomeImageUrl: MaybeText,
    side: Side,
    ...sizeEntries,
    exactPayoutUsd: MaybeAmount,
    payoutBucket: MaybeBucket,
  }),
  v.transform(hideAmounts),
);

export const SocialMarketRef = v.object({
  title: Text,
  slug: MaybeText,
  conditionId: MaybeText,
  platform: v.fallback(v.string(), 'polymarket'),
  category: MaybeText,
  imageUrl: MaybeText,
  gameId: MaybeText,
  /** "open", "closed", "paused", "cancelled", "resolved" and others; "checking" and "status_unavailable" are our own. */
  status: MaybeText,
  isResolved: maybe(v.boolean()),
  winningOutcome: MaybeText,
  /** Only false says that it cannot be traded. */
  isTradable: maybe(v.boolean()),
  endDate: MaybeText,
  resolvedAt: MaybeText,
});
export type SocialMarketRef = v.InferOutput<typeof SocialMarketRef>;

export const SocialThesisType = v.picklist(['leaning_yes', 'leaning_no', 'context_only']);
export type SocialThesisType = v.InferOutput<typeof SocialThesisType>;

export type SocialVisibility = 'public' | 'private';
export type SocialReaction = 'helpful' | 'challenge';

/** A trade that somebody made, or what they think of a market. */
export const SocialPost = v.object({
  id: FilledText,
  createdAt: v.string(),
  /** When the trade was made. */
  executedAt: MaybeText,
  /** "market_thesis", or any other word for a trade. */
  postType: Text,
  thesisType: maybe(SocialThesisType),
  /** "sports", or any other word for a prediction market. */
  product: Text,
  // In doubt everybody reads it: nobody should believe hidden what isn't.
  visibility: v.fallback(v.picklist(['public', 'private']), 'public'),
  commentary: MaybeText,
  author: SocialAuthor,
  tradeRef: orNull(SocialTradeRef),
  tradeCard: orNull(SocialTradeCard),
  marketRef: SocialMarketRef,
  /** The author's position in the market, where they have attached it to a thesis. */
  positionAttachment: orNull(v.pipe(v.object(sizeEntries), v.transform(hideAmounts))),
  metrics: v.fallback(
    v.object({
      tails: Count,
      comments: Count,
      shares: Count,
      reactions: v.fallback(v.object({ helpful: Count, challenge: Count }), { helpful: 0, challenge: 0 }),
    }),
    { tails: 0, comments: 0, shares: 0, reactions: { helpful: 0, challenge: 0 } },
  ),
  viewerActions: v.fallback(
    v.object({
      hasTailed: Flag,
      reaction: orNull(v.picklist(['helpful', 'challenge'])),
      canEditVisibility: Flag,
    }),
    { hasTailed: false, reaction: null, canEditVisibility: false },
  ),
});
export type SocialPost = v.InferOutput<typeof SocialPost>;

/** Names the post that an order was inspired by. */
export interface SocialAttribution {
  sourcePostId: string;
  sourceProfileId: string;
  /** What the viewer did with the post: "tail" for buying the same. */
  action: string;
}
