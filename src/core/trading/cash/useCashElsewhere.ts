import { formatUsd } from '@/core/figures';
import type { PredictionCash } from '@/core/predictions/accounts/positionsAndCash';
import { parseNumeric } from '@/core/records';
import { translate } from '@/core/translate';
import { usePredictionCashBalance } from './usePredictionCashBalance';

/**
 * "$40.00 more on Hyperliquid". The dock shows what both pockets hold together: wherever only the cash on Polymarket
 * counts, this says where the rest is. A linked account has no second pocket.
 */
export function useCashElsewhere(isManaged = true): string | undefined {
  const { data, isError } = usePredictionCashBalance(isManaged, false);
  return isManaged && !isError ? nameCashElsewhere(data) : undefined;
}

/** The same for whoever reads the cash anyway. */
export function nameCashElsewhere(cash: PredictionCash | undefined): string | undefined {
  const pocket = cash?.pockets.find((one) => one.pocket === 'hyperliquid_owner_usdc');
  const rest = parseNumeric(pocket?.availableUsd) ?? 0;
  if (rest < 0.01) return undefined;
  return translate('trade.cash.elsewhere', '{{rest}} more on {{place}}', {
    rest: formatUsd(rest),
    place: 'Hyperliquid',
  });
}
