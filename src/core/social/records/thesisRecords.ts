import * as v from 'valibot';
import { AnyText, FilledText, IdText, KnownFigure, orNull } from '@/core/schemas';
import { SocialThesisType, type SocialVisibility } from './postRecords';

const MaybeText = orNull(v.string());
const MaybeAmount = orNull(KnownFigure);

const ThesisMarket = v.object({
  conditionId: MaybeText,
  title: AnyText,
  slug: MaybeText,
  imageUrl: MaybeText,
});

/** The person's position in that market, which they may attach. */
const ThesisPosition = v.object({
  positionRef: FilledText,
  outcomeLabel: AnyText,
  sizeUsd: MaybeAmount,
});

const contextEntries = {
  market: orNull(ThesisMarket),
  position: orNull(ThesisPosition),
  /** Their thesis on this trade or market, where there is one already. */
  postId: orNull(IdText),
};

export const ExecutionThesisContext = v.object({
  /** "ready", "pending" until the order is confirmed, "already_published" or "unavailable". */
  state: FilledText,
  source: orNull(v.object({ contextId: IdText })),
  /** What the trade itself says. */
  thesis: orNull(
    v.object({
      type: SocialThesisType,
      outcomeLabel: AnyText,
      /** Per share, from 0 to 1. */
      entryPrice: MaybeAmount,
    }),
  ),
  ...contextEntries,
});
export type ExecutionThesisContext = v.InferOutput<typeof ExecutionThesisContext>;

export const MarketThesisContext = v.object({
  /** "ready", "already_published", "blocked" for a market without theses, or "unavailable". */
  state: FilledText,
  ...contextEntries,
});
export type MarketThesisContext = v.InferOutput<typeof MarketThesisContext>;

interface ThesisContent {
  /** Null for none. */
  commentary: string | null;
  visibility: SocialVisibility;
  positionRef?: string;
  /** Nothing is published without the person's word. */
  consent: true;
  /** A repetition under the same key publishes nothing new. */
  idempotencyKey: string;
}

export type SocialThesisPublishRequest = ThesisContent &
  (
    | { source: { kind: 'executed_trade'; contextId: string } }
    | { source: { kind: 'market'; conditionId: string }; thesisType: SocialThesisType }
  );

export const SocialThesisPublishResult = v.object({
  postId: IdText,
  /** False when there was a post on this trade or market already. */
  created: v.boolean(),
});
export type SocialThesisPublishResult = v.InferOutput<typeof SocialThesisPublishResult>;
