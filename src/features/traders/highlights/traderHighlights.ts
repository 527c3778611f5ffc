import * as v from 'valibot';
import { AnyText, IdText, KnownFigure, knownItems, maybe, orNull, plainObject } from '@/core/schemas';

const Name = maybe(v.string());
const Amount = orNull(KnownFigure);

const TraderHighlight = v.looseObject({
  id: IdText,
  title: AnyText,
  icon: orNull(v.string()),
  outcome: AnyText,
  realizedPnlUsd: KnownFigure,
  costBasisUsd: Amount,
  /** Per share, from 0 to 1. */
  avgEntryPrice: Amount,
  eventSlug: Name,
  marketSlug: Name,
  conditionId: Name,
});

/** One closed position of a trader that went very well or very badly. */
export type TraderHighlight = v.InferOutput<typeof TraderHighlight>;

const Calls = maybe(knownItems(TraderHighlight));

export const TraderHighlights = plainObject({ best: Calls, worst: Calls });
export type TraderHighlights = v.InferOutput<typeof TraderHighlights>;
