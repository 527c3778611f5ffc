import { groupDigits } from '@/core/figures';
import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import { inEnglish, type Translate } from '@/core/translate';

/** What a buy will cost, counted in whole hundred-millionths of a dollar so that no cent is lost on the way. */

type Amount = string | number | null | undefined;

export const DOLLAR = 100_000_000n;
const CENT = 1_000_000n;
const UNKNOWN = '—';

/** Null for anything but a plain amount from zero on with at most 8 decimals. */
export function reviewUnits(value: Amount): bigint | null {
  const text = typeof value === 'number' ? value.toFixed(8) : value;
  const [, whole, fraction = ''] = /^(\d+)(?:\.(\d{1,8}))?$/.exec(text ?? '') ?? [];
  return whole === undefined ? null : BigInt(whole) * DOLLAR + BigInt(fraction.padEnd(8, '0'));
}

/** The same for an amount that something is compared with: there has to be one. */
export function needUnits(value: Amount): bigint {
  const units = reviewUnits(value);
  if (units === null) throw new Error('No amount to compare with');
  return units;
}

/** "$1,234.50", rounded to cents, half up. */
export function reviewMoney(units: bigint): string {
  const cents = (units + CENT / 2n) / CENT;
  return `$${groupDigits(`${cents / 100n}.${String(cents % 100n).padStart(2, '0')}`)}`;
}

export function formatTradeMoney(value: Amount): string {
  const units = reviewUnits(value);
  return units === null ? UNKNOWN : reviewMoney(units);
}

export interface BuyCostRow {
  key: 'total' | 'fee' | 'price-limit';
  label: string;
  value: string;
}

export interface BuyCostSummary {
  feeLabel: string;
  rows: [total: BuyCostRow, fee: BuyCostRow, priceLimit: BuyCostRow];
}

/** `spend` is in review units. `priceLimit` counts only while there is no preparation. */
export function getBuyCostSummary(
  preparation: Pick<PredictionPurchasePreparation, 'terms'> | null | undefined,
  spend: bigint | null,
  priceLimit?: Amount,
  t: Translate = inEnglish,
): BuyCostSummary {
  const terms = preparation?.terms;
  const funding = terms?.funding;
  const venueFee = reviewUnits(terms?.estimatedVenueFeeUsd);
  const fees = sum(venueFee, funding ? reviewUnits(funding.explicitFeesUsd) : 0n);
  // All that is lost between the pockets, of which the named fees are a part.
  const costs = sum(venueFee, funding ? reviewUnits(funding.impactUsd) : 0n);
  const total = sum(spend, costs);
  const limit = reviewUnits(terms ? terms.maximumPrice : priceLimit);
  return {
    feeLabel: t('trade.costs.fees', 'Fees {{amount}}', { amount: costText(fees) }),
    rows: [
      {
        key: 'total',
        label: t('trade.costs.spend', 'Estimated spend'),
        value: total === null ? UNKNOWN : reviewMoney(total),
      },
      { key: 'fee', label: t('trade.costs.total', 'Total costs'), value: costText(costs) },
      {
        key: 'price-limit',
        label: t('trade.costs.protection', 'Price protection'),
        value: limitText(limit, t),
      },
    ],
  };
}

const sum = (one: bigint | null, other: bigint | null) =>
  one === null || other === null ? null : one + other;

function costText(units: bigint | null): string {
  if (units === null) return UNKNOWN;
  return units > 0n && units < CENT ? '< $0.01' : reviewMoney(units);
}

/** Rounded up: the person never pays more than what is written. */
function limitText(units: bigint | null, t: Translate): string {
  if (units === null || units <= 0n || units >= DOLLAR) return UNKNOWN;
  const step = CENT / 100n;
  const price = `${Number((units + step - 1n) / step) / 100}¢`;
  return t('trade.costs.limit', 'Up to {{price}} / share', { price });
}

/** A one-click purchase spends from both pockets; any other order only from the venue's own balance. */
export function purchaseCashLabel(
  availableCash: string | null | undefined,
  venueBalance: Amount,
  isOneClick: boolean,
  isFetching = false,
  t: Translate = inEnglish,
): string {
  const units = reviewUnits(isOneClick ? availableCash : venueBalance);
  if (units !== null || !isOneClick) {
    // Rounded up, it could not be spent.
    const amount = units === null ? UNKNOWN : reviewMoney(units - (units % CENT));
    return t('accountTransfer.available', '{{amount}} available', { amount });
  }
  return isFetching
    ? t('trade.cash.updating', 'Balance updating…')
    : t('accountTransfer.balanceUnknown', 'Balance unavailable');
}
