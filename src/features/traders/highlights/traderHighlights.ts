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

type Calls = readonly TraderHighlight[];

const isSameCall = (one: TraderHighlight, other: TraderHighlight): boolean =>
  (one.conditionId ?? one.title) === (other.conditionId ?? other.title) && one.outcome === other.outcome;

/** A call that was sold in part can have gone both well and badly. It stands once, with what it came to. */
export function countCallsOnce(best: Calls, worst: Calls): { best: Calls; worst: Calls } {
  const inBoth = best.flatMap((call) => {
    const rest = worst.find((other) => isSameCall(call, other));
    if (!rest) return [];
    // Whoever has made few calls has the same ones among the best and the worst.
    const isSameRecord = rest.realizedPnlUsd === call.realizedPnlUsd;
    return isSameRecord ? call : { ...call, realizedPnlUsd: call.realizedPnlUsd + rest.realizedPnlUsd };
  });
  if (inBoth.length === 0) return { best, worst };
  const others = (calls: Calls) => calls.filter((call) => !inBoth.some((other) => isSameCall(call, other)));
  const byProfit = (one: TraderHighlight, other: TraderHighlight) =>
    other.realizedPnlUsd - one.realizedPnlUsd;
  return {
    best: [...others(best), ...inBoth.filter((call) => call.realizedPnlUsd > 0)].sort(byProfit),
    worst: [...others(worst), ...inBoth.filter((call) => call.realizedPnlUsd <= 0)].sort(byProfit).reverse(),
  };
}
