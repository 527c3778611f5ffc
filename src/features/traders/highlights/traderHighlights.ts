import * as v from 'valibot';
import { plainObject, validItems } from '@/core/schemas';

const Name = v.fallback(v.optional(v.string()), undefined);
const Amount = v.fallback(v.nullable(v.number()), null);

const TraderHighlight = v.looseObject({
  id: v.string(),
  title: v.string(),
  icon: v.fallback(v.nullable(v.string()), null),
  outcome: v.string(),
  realizedPnlUsd: v.number(),
  costBasisUsd: Amount,
  /** Per share, from 0 to 1. */
  avgEntryPrice: Amount,
  eventSlug: Name,
  marketSlug: Name,
  conditionId: Name,
});

/** One closed position of a trader that went very well or very badly. */
export type TraderHighlight = v.InferOutput<typeof TraderHighlight>;

const Calls = v.fallback(v.optional(validItems(TraderHighlight)), undefined);

export const TraderHighlights = plainObject({ best: Calls, worst: Calls });
export type TraderHighlights = v.InferOutput<typeof TraderHighlights>;
