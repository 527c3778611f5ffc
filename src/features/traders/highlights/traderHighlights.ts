import * as v from 'valibot';
import { maybe, orNull, plainObject, validItems } from '@/core/schemas';

const Name = maybe(v.string());
const Amount = orNull(v.number());

const TraderHighlight = v.looseObject({
  id: v.string(),
  title: v.string(),
  icon: orNull(v.string()),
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

const Calls = maybe(validItems(TraderHighlight));

export const TraderHighlights = plainObject({ best: Calls, worst: Calls });
export type TraderHighlights = v.InferOutput<typeof TraderHighlights>;
