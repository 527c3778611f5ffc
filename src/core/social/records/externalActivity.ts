import * as v from 'valibot';
import { FilledText, Flag, IdText, KnownFigure, knownItems, orNull } from '@/core/schemas';

const MaybeText = orNull(v.string());
const MaybeAmount = orNull(KnownFigure);

/** A public trade of an outside wallet that the viewer follows. */
export const ExternalPolymarketActivity = v.object({
  id: IdText,
  occurredAt: MaybeText,
  transactionHash: MaybeText,
  walletAddress: FilledText,
  market: v.fallback(
    v.object({ title: MaybeText, slug: MaybeText, conditionId: MaybeText, imageUrl: MaybeText }),
    { title: null, slug: null, conditionId: null, imageUrl: null },
  ),
  outcome: v.fallback(v.object({ label: MaybeText, tokenId: MaybeText }), { label: null, tokenId: null }),
  trade: v.object({
    /** "BUY", or any other word for a sale. */
    side: FilledText,
    shares: MaybeAmount,
    /** Per share, from 0 to 1. */
    price: MaybeAmount,
  }),
});
export type ExternalPolymarketActivity = v.InferOutput<typeof ExternalPolymarketActivity>;

export interface ExternalActivityQuery {
  limit?: number;
  perWalletLimit?: number;
}

export const ExternalPolymarketActivities = v.object({
  activities: knownItems(ExternalPolymarketActivity),
  /** Some wallets could not be refreshed. */
  partial: Flag,
});
export type ExternalPolymarketActivities = v.InferOutput<typeof ExternalPolymarketActivities>;
