import { roundToCents } from '@/core/cents';
import { formatUsd } from '@/core/figures';
import { numberOrZero } from '@/core/markets/numbers';
import { t } from '@/ui/language';
import type { TransferRowProps } from '../kit/TransferPieces';
import type { RelayQuote } from './relayRecords';

/** What the bridge takes beside the amount that it was asked to move, in dollars. Most take their fee out of that. */
export function getFeeOnTop({ details, asked }: Pick<RelayQuote, 'details' | 'asked'>): number {
  const { amount, amountUsd } = details.currencyIn;
  const share = asked && amount ? 1 - Number(asked) / Number(amount) : 0;
  const fee = numberOrZero(share * Number(amountUsd ?? 0));
  return roundToCents(fee) > 0 ? fee : 0;
}

/** The rest of a fee, which comes out of the amount. */
export const getFeeWithin = (feeUsd: number, onTopUsd: number): number =>
  Math.max(0, roundToCents(feeUsd - onTopUsd));

/** Its row in a review, which thereby names all that leaves. */
export const listFeeOnTop = (onTopUsd: number): TransferRowProps[] =>
  onTopUsd > 0
    ? [{ label: t('cashOut.row.feeOnTop', 'Sending fee, on top'), value: formatUsd(roundToCents(onTopUsd)) }]
    : [];
