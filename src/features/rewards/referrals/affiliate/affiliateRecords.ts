import * as v from 'valibot';
import {
  AnyText,
  anyItems,
  DateText,
  Figure,
  FigureOrZero,
  FilledText,
  Flag,
  IdText,
  KnownFigure,
  knownItems,
  maybe,
  orNull,
} from '@/core/schemas';

/** What the backend says of people who bring friends. Fields that nobody reads stay in the answers. */

const Name = maybe(v.string());

export const AffiliateProfile = v.looseObject({
  profile: v.looseObject({ referralCode: AnyText, vanityCode: Name }),
  tier: maybe(v.looseObject({ name: Name })),
});

/** Of what there is none, nothing may be said. */

/** Dollars of commission in each state. */
export const AffiliateSummary = v.looseObject({
  available: FigureOrZero,
  pending: FigureOrZero,
  lifetime: FigureOrZero,
  minPayout: Figure,
  nextBatchDate: maybe(DateText),
});
export type AffiliateSummary = v.InferOutput<typeof AffiliateSummary>;

const Commission = v.looseObject({
  id: IdText,
  amount: KnownFigure,
  status: AnyText,
  source: Name,
  userName: Name,
  createdAt: AnyText,
});

const Pagination = v.fallback(v.looseObject({ page: KnownFigure, hasMore: Flag }), {
  page: 1,
  hasMore: false,
});

export const AffiliateCommissions = v.looseObject({
  commissions: knownItems(Commission),
  pagination: Pagination,
});

export const AffiliateProgram = v.looseObject({
  tiers: anyItems(v.looseObject({ name: FilledText, rate: Figure, minReferrals: Figure })),
  /** The share of the rate that each level of friends and their friends earns, by their order. */
  levels: v.fallback(v.array(orNull(KnownFigure)), []),
  minPayout: Figure,
  /** The share of their fees that friends get back. */
  kickbackRate: Figure,
});

/** A friend who trades. Amounts are dollars. */
const CreatorReferral = v.looseObject({
  userName: Name,
  tradeCount: Figure,
  volume: Figure,
  commissionEarned: Figure,
});
export type CreatorReferral = v.InferOutput<typeof CreatorReferral>;

export const AffiliateReferrals = v.looseObject({
  referrals: knownItems(CreatorReferral),
  pagination: Pagination,
});

export const AffiliateReferralStats = v.looseObject({ total: Figure });

const Payout = v.looseObject({
  // It alone tells whether a claim has arrived.
  id: IdText,
  amount: Figure,
  status: AnyText,
  createdAt: AnyText,
});
export type AffiliatePayout = v.InferOutput<typeof Payout>;

export const AffiliatePayouts = v.looseObject({ payouts: knownItems(Payout) });

export const AffiliateLeaderboard = v.looseObject({
  leaderboard: knownItems(v.looseObject({ rank: KnownFigure, userName: FilledText, earned: Figure })),
});

export const AffiliateCampaigns = v.looseObject({
  campaigns: knownItems(v.looseObject({ id: IdText, title: FilledText })),
});

/** Whether somebody was brought by a friend, and what that gives them. */
export const AffiliateAttribution = v.looseObject({
  isReferred: v.boolean(),
  referrerUsername: orNull(v.string()),
  kickbackRate: Figure,
});
