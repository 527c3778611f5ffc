import { parseNumeric } from '@/core/records';
import type { CoinbaseEligibility } from '@/core/sdk/funding/rampRecords';
import type { Translate } from '@/ui/language';
import { formatCurrencyAmount } from '../rampTexts';

export type { CoinbaseEligibility };

export interface CoinbaseAmountLimitState {
  /** What may be bought. */
  lines: string[];
  /** Why this amount cannot be. */
  blockingMessage?: string;
}

/** Coinbase's limits for one purchase. A limit that it does not name, or names as null, does not exist. */
export function getCoinbaseAmountLimitState(
  eligibility: CoinbaseEligibility | null | undefined,
  amount: number | string | undefined,
  fallbackCurrency: string,
  t: Translate,
): CoinbaseAmountLimitState {
  if (!eligibility) return { lines: [] };
  const { amountLimits, limits, requiredSteps } = eligibility;
  const week = limits.find(({ remaining, limit }) => remaining !== undefined || limit !== undefined);
  const currency = amountLimits?.currency || week?.currency || fallbackCurrency;
  const min = amountLimits?.min;
  const max = amountLimits?.max;
  const remaining = amountLimits?.userRemaining ?? week?.remaining;
  const money = (value: number) => formatCurrencyAmount(value, currency);

  const lines: string[] = [];
  if (min !== undefined || max !== undefined) {
    lines.push(
      t('swap.buy.coinbase.range', 'Coinbase range {{min}} - {{max}}', {
        min: min === undefined ? t('swap.buy.coinbase.noMinimum', 'No minimum') : money(min),
        max: max === undefined ? t('swap.buy.coinbase.noMaximum', 'No maximum') : money(max),
      }),
    );
  }
  if (remaining !== undefined) {
    lines.push(
      t('swap.buy.coinbase.weeklyRemaining', 'Weekly remaining {{amount}}', { amount: money(remaining) }),
    );
  }

  // An amount that is not a number is neither above nor below anything.
  const paid = parseNumeric(amount) ?? Number.NaN;
  const blockingMessage = () => {
    if (min !== undefined && paid < min) {
      return t('swap.buy.coinbase.minimumIs', 'Coinbase minimum is {{amount}}', { amount: money(min) });
    }
    if (max !== undefined && paid > max) {
      return t('swap.buy.coinbase.maximumIs', 'Coinbase maximum is {{amount}}', { amount: money(max) });
    }
    if (remaining !== undefined && paid > remaining) {
      return t(
        'swap.buy.coinbase.weeklyRemainingLimit',
        'Your Coinbase weekly remaining limit is {{amount}}',
        { amount: money(remaining) },
      );
    }
    return requiredSteps.includes('adjust_amount')
      ? t('swap.buy.coinbase.amountOutsideLimits', 'This amount is outside Coinbase limits')
      : undefined;
  };
  return { lines, blockingMessage: blockingMessage() };
}
