import { HIDDEN } from '@/core/assets/formatters/hidden';
import { countOf, formatPaidCents, formatShares, formatUsd, MISSING } from '@/core/figures';
import { formatShortDate } from '@/core/positions/positionTexts';
import type { PositionPresentation } from '@/core/positions/presentation';
import { isFiniteNumber } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { getRedemptionKind } from '@/features/positions/redemption/redemptionParams';
import { t } from '@/ui/language';

/** One held side, as its card writes it. */
export interface PositionModel {
  key: string;
  sideLabel: string;
  summary: string;
  value: string;
  pnl?: number;
  ends: string;
  ended: boolean;
  sellLabel?: string;
  onSell?(): void;
}

interface PositionModelInput {
  key: string;
  sideLabel: string;
  /** The same as in every list of positions. */
  figures: PositionPresentation;
  avgPrice?: number;
  /** Each share pays a dollar, so their number is hidden with the balances. */
  isHidden?: boolean;
  closesAt?: string | null;
  now?: number;
  canSell: boolean;
  /** What can be sold is worth this; missing while nobody knows how much that is. */
  saleValue?: number;
  onSell?(): void;
}

/** None when nothing is held. */
export function buildPositionModel({
  key,
  sideLabel,
  figures: { size: shares, value, pnl },
  avgPrice,
  isHidden = false,
  closesAt,
  now = serverNow(),
  canSell,
  saleValue,
  onSell,
}: PositionModelInput): PositionModel | undefined {
  if (shares === undefined || shares <= 0) return undefined;
  const held = isHidden ? HIDDEN : formatShares(shares);
  return {
    key,
    sideLabel,
    summary: isFiniteNumber(avgPrice)
      ? t('prediction.positionRow.ownedAt', {
          count: countOf(held),
          shares: held,
          price: formatPaidCents(avgPrice),
          defaultValue_one: '{{shares}} share · avg {{price}}',
          defaultValue_other: '{{shares}} shares · avg {{price}}',
        })
      : held === '1'
        ? t('common.oneShare', '1 share')
        : t('prediction.positionRow.comboSharesOwned', '{{shares}} shares', { shares: held }),
    value: formatUsd(value),
    pnl,
    ends: formatShortDate(Date.parse(closesAt ?? '')) ?? MISSING,
    ended: Date.parse(closesAt ?? '') <= now,
    ...(canSell && {
      sellLabel:
        saleValue === undefined
          ? t('prediction.positionRow.sell', 'Sell')
          : t('market.position.sellFor', 'Sell · {{amount}}', { amount: formatUsd(saleValue) }),
      onSell,
    }),
  };
}

type Redeemable = { value?: number; size?: number };

export function getRedeemableValue(positions: readonly Redeemable[]): number {
  return positions.reduce(
    (sum, { value, size }) => sum + Math.max(0, isFiniteNumber(value) ? value : size || 0),
    0,
  );
}

/** A lost position pays nothing: it is cleared away, not collected. What an unknown one pays is not promised. */
export function getCollectLabel(positions: readonly Redeemable[], isHidden: boolean): string {
  if (getRedemptionKind(getRedeemableValue(positions.slice(0, 1))) === 'clear') {
    return t('prediction.positionRow.redemption.clear', 'Clear');
  }
  return isHidden || !positions.every(({ value }) => isFiniteNumber(value))
    ? t('prediction.positionRow.redemption.claimShort', 'Collect')
    : t('prediction.positionRow.redemption.claim', 'Collect {{amount}}', {
        amount: formatUsd(getRedeemableValue(positions)),
      });
}
