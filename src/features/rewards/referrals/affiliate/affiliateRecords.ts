import * as v from 'valibot';
import { DateText, FilledText, validItems } from '@/core/schemas';

/** What the backend says of people who bring friends. Fields that nobody reads stay in the answers. */

export const AffiliateProfile = v.looseObject({
  profile: v.looseObject({ referralCode: v.string(), vanityCode: v.nullish(v.string()) }),
  tier: v.optional(v.looseObject({ name: v.string() })),
});

/** Dollars of commission in each state. */
export const AffiliateSummary = v.looseObject({
  available: v.optional(v.number()),
  pending: v.optional(v.number()),
  lifetime: v.optional(v.number()),
  minPayout: v.optional(v.number()),
  nextBatchDate: v.nullish(v.union([DateText, v.literal('')])),
});
export type AffiliateSummary = v.InferOutput<typeof AffiliateSummary>;

const Commission = v.looseObject({
  id: FilledText,
  amount: v.number(),
  status: v.string(),
  source: v.optional(v.string()),
  userName: v.nullish(v.string()),
  createdAt: DateText,
});

export const AffiliateCommissions = v.looseObject({
  commissions: validItems(Commission),
  pagination: v.looseObject({ page: v.number(), hasMore: v.boolean() }),
});

export const AffiliateProgram = v.looseObject({
  tiers: validItems(v.looseObject({ name: v.string(), rate: v.number(), minReferrals: v.number() })),
  /** The share of the rate that each level of friends and their friends earns. */
  levels: v.array(v.number()),
  minPayout: v.number(),
  /** The share of their fees that friends get back. */
  kickbackRate: v.number(),
});

/** A friend who trades. Amounts are dollars. */
const CreatorReferral = v.looseObject({
  userName: v.nullish(v.string()),
  tradeCount: v.number(),
  volume: v.number(),
  commissionEarned: v.number(),
});
export type CreatorReferral = v.InferOutput<typeof CreatorReferral>;

export const AffiliateReferrals = v.looseObject({ referrals: validItems(CreatorReferral) });

export const AffiliateReferralStats = v.looseObject({ total: v.number() });

const Payout = v.looseObject({
  id: FilledText,
  amount: v.number(),
  status: v.string(),
  createdAt: DateText,
});
export type AffiliatePayout = v.InferOutput<typeof Payout>;

export const AffiliatePayouts = v.looseObject({ payouts: validItems(Payout) });

export const AffiliateLeaderboard = v.looseObject({
  leaderboard: validItems(v.looseObject({ rank: v.number(), userName: v.string(), earned: v.number() })),
});

export const AffiliateCampaigns = v.looseObject({
  campaigns: validItems(v.looseObject({ id: FilledText, title: FilledText })),
});
