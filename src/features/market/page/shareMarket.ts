import { shareMarketSignal } from '@/features/share/present/shareCards';
import { shareLink } from '@/features/share/shareLink';
import type { PredictionDetail } from '../model/usePredictionDetail';

/** Sends the market with its chances, and with what the person holds of it. */
export function shareMarket(detail: PredictionDetail): void {
  const { event, slug, outcomes, contenders, status, primaryMarket } = detail;
  const shown = { ...detail, outcomes: contenders };
  if (!event || !slug) return;
  if (outcomes.length === 0) {
    // The person sees for themselves when nothing could be shared.
    void shareLink(event.title, { type: 'prediction', slug }).catch(() => undefined);
    return;
  }
  void shareMarketSignal({
    slug,
    question: event.title,
    imageUrl: detail.heroImage,
    category: detail.category,
    status,
    closesAt: detail.closesAt,
    resolvedAt: status === 'resolved' ? primaryMarket?.resolvedAt : undefined,
    volume: event.volume,
    isMultiOutcome: detail.isMultiOutcome,
    outcomes: withWholePercents(shown),
    stance: findStance(shown),
  });
}

/** Yes and No add up to 100 % as on the page. Rounded each for itself, 51.5 and 48.5 would not. */
export function withWholePercents({
  outcomes,
  yesOutcome,
}: Pick<PredictionDetail, 'outcomes' | 'yesOutcome'>): PredictionDetail['outcomes'] {
  if (!yesOutcome) return outcomes;
  const yes = Math.round(yesOutcome.probability * 100) / 100;
  return outcomes.map((outcome) => ({ ...outcome, probability: outcome === yesOutcome ? yes : 1 - yes }));
}

/** The first outcome that the person holds. The No of one answer among several says nothing for another. */
export function findStance({
  outcomes,
  hasBinaryYesNo,
  getOutcomePosition,
}: Pick<PredictionDetail, 'outcomes' | 'hasBinaryYesNo' | 'getOutcomePosition'>) {
  for (const outcome of outcomes) {
    const position = getOutcomePosition(outcome);
    const isHeld = position !== undefined && position.shares > 0;
    if (isHeld && (hasBinaryYesNo || position.side === 'YES')) {
      return { outcome: outcome.label, entryPrice: position.avgPrice };
    }
  }
  return undefined;
}
