import * as v from 'valibot';
import {
  AnyText,
  anyItems,
  Figure,
  FigureOrZero,
  FilledText,
  Flag,
  IdText,
  KnownFigure,
  maybe,
  orNull,
} from '@/core/schemas';
import { formatSocialSizeBucket, redactTradeCard, type TradeSize } from './tradeSize';

const MaybeText = orNull(v.string());
const MaybeBucket = maybe(v.string());
/** Null while nobody knows: a missing count is not 0. */
const Count = orNull(KnownFigure);
/** A counter that shows only once there is something to count. */
const Side = v.picklist(['YES', 'NO']);

/** The clan of a person, as badges show it. */
export const GuildBadgeSummary = v.object({
  id: IdText,
  tag: AnyText,
  // A look that this version does not know must not hide the clan.
  icon: v.fallback(v.picklist(['moon', 'bolt', 'flame', 'compass', 'wolf', 'star']), 'star'),
  color: v.fallback(v.picklist(['purple', 'lime', 'blue', 'pink', 'orange']), 'purple'),
});
export type GuildBadgeSummary = v.InferOutput<typeof GuildBadgeSummary>;

const ViewerRelationship = v.fallback(v.object({ isSelf: Flag, isFollowing: Flag }), {
  isSelf: false,
  isFollowing: false,
});

const authorEntries = {
  id: IdText,
  displayName: AnyText,
  /** Without the "@". */
  username: AnyText,
  walletAddress: AnyText,
  avatarUrl: AnyText,
  viewerRelationship: ViewerRelationship,
  /** Polymarket wallets that are proven to be theirs. */
  verifiedPolymarketAddresses: anyItems(v.string()),
  guild: orNull(GuildBadgeSummary),
};

/** Who wrote a post. */
export const SocialAuthor = v.object(authorEntries);
export type SocialAuthor = v.InferOutput<typeof SocialAuthor>;

const Handle = maybe(FilledText);

export const SocialProfile = v.object({
  ...authorEntries,
  bio: AnyText,
  followerCount: Count,
  followingCount: Count,
  /** The address that copy trading follows. */
  copyTraderAddress: AnyText,
  stats: v.fallback(v.object({ publicTrades: Count, tailCount: Count }), {
    publicTrades: null,
    tailCount: null,
  }),
  /** Handles that the person has linked. */
  linkedAccounts: v.fallback(v.object({ x: Handle, discord: Handle, telegram: Handle }), {}),
});
export type SocialProfile = v.InferOutput<typeof SocialProfile>;

/** The trade behind a post, with what it takes to buy the same. */
const SocialTradeRef = v.object({
  action: v.picklist(['BUY', 'SELL']),
  side: orNull(Side),
  /** The token of the YES side, whichever side was traded. */
  tokenId: AnyText,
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
  sizeVisibility: AnyText,
  exactSizeUsd: Figure,
  sizeBucket: MaybeBucket,
};

/** What a post shows of its trade. */
const SocialTradeCard = v.pipe(
  v.object({
    /** Per share, in one of two units: read it with `readTradeProbability`. */
    price: orNull(KnownFigure),
    outcomeLabel: AnyText,
    outcomeImageUrl: MaybeText,
    side: orNull(Side),
    ...sizeEntries,
    exactPayoutUsd: Figure,
    payoutBucket: MaybeBucket,
  }),
  v.transform(hideAmounts),
);

export const SocialMarketRef = v.object({
  title: AnyText,
  slug: MaybeText,
  conditionId: MaybeText,
  platform: v.fallback(v.string(), 'polymarket'),
  category: MaybeText,
  imageUrl: MaybeText,
  gameId: orNull(IdText),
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

/** What somebody says can be read without the market, too. */
const NO_MARKET = v.parse(SocialMarketRef, {});

export const SocialThesisType = v.picklist(['leaning_yes', 'leaning_no', 'context_only']);
export type SocialThesisType = v.InferOutput<typeof SocialThesisType>;

export type SocialVisibility = 'public' | 'private';
export type SocialReaction = 'helpful' | 'challenge';

/** A trade that somebody made, or what they think of a market. */
export const SocialPost = v.object({
  id: IdText,
  createdAt: AnyText,
  /** When the trade was made. */
  executedAt: MaybeText,
  /** "market_thesis", or any other word for a trade. */
  postType: AnyText,
  thesisType: maybe(SocialThesisType),
  /** "sports", or any other word for a prediction market. */
  product: AnyText,
  // In doubt everybody reads it: nobody should believe hidden what isn't.
  visibility: v.fallback(v.picklist(['public', 'private']), 'public'),
  commentary: MaybeText,
  author: SocialAuthor,
  tradeRef: orNull(SocialTradeRef),
  tradeCard: orNull(SocialTradeCard),
  marketRef: v.fallback(SocialMarketRef, NO_MARKET),
  /** The author's position in the market, where they have attached it to a thesis. */
  positionAttachment: orNull(v.pipe(v.object(sizeEntries), v.transform(hideAmounts))),
  metrics: v.fallback(
    v.object({
      tails: Count,
      comments: FigureOrZero,
      shares: FigureOrZero,
      reactions: v.fallback(v.object({ helpful: FigureOrZero, challenge: FigureOrZero }), {
        helpful: 0,
        challenge: 0,
      }),
    }),
    { tails: null, comments: 0, shares: 0, reactions: { helpful: 0, challenge: 0 } },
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
