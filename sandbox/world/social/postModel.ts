import type { WorldMarket } from '../markets/catalogue/worldModel.ts';

export const THESIS_TYPES = ['leaning_yes', 'leaning_no', 'context_only'] as const;
export type ThesisType = (typeof THESIS_TYPES)[number];
export type Visibility = 'public' | 'private';
/** What others may know of an amount: all of it, its range, or nothing. */
export type SizeVisibility = 'exact' | 'bucket' | 'hidden';

/** The trade that a post tells of, as it stands in the market's list or among the author's fills. */
interface PostedTrade {
  action: 'BUY' | 'SELL';
  shares: number;
  hash: string;
}

/** A post as the backend keeps it. */
export interface Post {
  id: string;
  /** The user id of a member. */
  authorId: string;
  /** What it was made from. Nobody posts about the same thing twice. */
  source: string;
  createdAt: number;
  executedAt: number | null;
  market: WorldMarket;
  /** The outcome that was traded, or towards which the author leans. */
  outcome: 0 | 1;
  /** Of one share of that outcome, when it was traded or written about. */
  price: number;
  /** Without one, the post is a thesis on the market. */
  trade?: PostedTrade;
  thesisType?: ThesisType;
  commentary: string | null;
  visibility: Visibility;
  sizeVisibility: SizeVisibility;
  /** What the author held in the market when writing, where it was attached. */
  positionUsd?: number;
}

/** When it happened, which is what the feed is sorted by. */
export const momentOf = ({ executedAt, createdAt }: Post): number => executedAt ?? createdAt;

const BUCKETS = [
  { name: '<$100', below: 100 },
  { name: '$100-1k', below: 1000 },
  { name: '$1k-10k', below: 10_000 },
  { name: '$10k+', below: Number.POSITIVE_INFINITY },
] as const;

export const bucketOf = (dollars: number): string =>
  (dollars > 0 && BUCKETS.find(({ below }) => dollars < below)?.name) || 'Hidden';

const toCents = (dollars: number) => Number(dollars.toFixed(2));

/** An amount as others may see it: what the author hides never leaves the backend. */
export function shownSize(visibility: SizeVisibility, dollars: number) {
  if (visibility === 'hidden') return { sizeVisibility: visibility };
  return {
    sizeVisibility: visibility,
    sizeBucket: bucketOf(dollars),
    ...(visibility === 'exact' && { exactSizeUsd: toCents(dollars) }),
  };
}

export function shownPayout(visibility: SizeVisibility, dollars: number) {
  if (visibility === 'hidden') return {};
  return {
    payoutBucket: bucketOf(dollars),
    ...(visibility === 'exact' && { exactPayoutUsd: toCents(dollars) }),
  };
}

export const SIZE_BANDS = ['under_100', '100_500', '500_plus'] as const;
type SizeBand = (typeof SIZE_BANDS)[number];

/**
 * Whether the post shows that its size lies in the band. One that only tells a range wider than the band is in none:
 * the filter would say what the author hides.
 */
export function isInBand({ trade, price, sizeVisibility }: Post, band: SizeBand): boolean {
  if (!trade || sizeVisibility === 'hidden') return false;
  const dollars = trade.shares * price;
  if (dollars < 100) return band === 'under_100';
  if (sizeVisibility === 'bucket') return band === '500_plus' && dollars >= 1000;
  return band === (dollars < 500 ? '100_500' : '500_plus');
}
