import { isRecord } from '@/core/records';
import { inEnglish, type Translate, translate } from '@/core/translate';

export const tellPredictionSelfExclusion = (t: Translate): string =>
  t(
    'trade.selfExcluded',
    'Polymarket trading is turned off in this app. You can still manage existing positions and withdraw your funds.',
  );

export const PREDICTION_SELF_EXCLUSION_MESSAGE = tellPredictionSelfExclusion(inEnglish);

export class PredictionSelfExcludedError extends Error {
  override name = 'PredictionSelfExcludedError';
  readonly code = 'SELF_EXCLUDED';
  constructor() {
    super(tellPredictionSelfExclusion(translate));
  }
}

/** Whether the person has turned off opening positions for themselves. They can still sell, collect and withdraw. */
export function isPredictionSelfExcluded(user: object | null | undefined): boolean {
  const restriction = isRecord(user) ? user.tradingRestriction : undefined;
  return (
    isRecord(restriction) && restriction.scope === 'polymarket' && restriction.reason === 'self_exclusion'
  );
}

export function assertPredictionPurchaseAllowed(user: object | null | undefined): void {
  if (isPredictionSelfExcluded(user)) throw new PredictionSelfExcludedError();
}
