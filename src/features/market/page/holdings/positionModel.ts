import type { PositionPresentation } from '@/features/positions/presentation';
import { getRedemptionKind } from '@/features/positions/redemption/redemptionParams';
import { formatMarketPrice, formatShares, formatUsd, isUsable, MISSING } from '../../texts/priceTexts';
import { formatEtDate } from '../../texts/timeTexts';

/** One held side, as its card writes it. */
export interface PositionModel {
  key: string;
  sideLabel: string;
  summary: string;
  pays: string;
  value: string;
  pnl?: number;
  ends: string;
  ended: boolean;
  sellLabel?: string;
  onSell?(): void;
}

export interface PositionModelInput {
  key: string;
  sideLabel: string;
  /** The same as in every list of positions. */
  figures: PositionPresentation;
  avgPrice?: number;
  closesAt?: string | null;
  now?: number;
  canSell: boolean;
  onSell?(): void;
}

/** None when nothing is held. */
export function buildPositionModel({
  key,
  sideLabel,
  figures: { size: shares, value, pnl },
  avgPrice,
  closesAt,
  now = Date.now(),
  canSell,
  onSell,
}: PositionModelInput): PositionModel | undefined {
  if (shares === undefined || shares <= 0) return undefined;
  const average = isUsable(avgPrice) ? ` · avg ${formatMarketPrice(avgPrice)}` : '';
  return {
    key,
    sideLabel,
    summary: `${formatShares(shares)} shares${average}`,
    pays: `Pays ${formatUsd(shares)} if ${sideLabel}`,
    value: formatUsd(value),
    pnl,
    ends: formatEtDate(closesAt) ?? MISSING,
    ended: Date.parse(closesAt ?? '') <= now,
    ...(canSell && { sellLabel: value === undefined ? 'Sell' : `Sell · ${formatUsd(value)}`, onSell }),
  };
}

type Redeemable = { value?: number; size?: number };

export function getRedeemableValue(positions: readonly Redeemable[]): number {
  return positions.reduce(
    (sum, { value, size }) => sum + Math.max(0, isUsable(value) ? value : size || 0),
    0,
  );
}

/** A lost position pays nothing: it is cleared away, not collected. */
export function getCollectLabel(positions: readonly Redeemable[], isHidden: boolean): string {
  if (getRedemptionKind(getRedeemableValue(positions.slice(0, 1))) === 'clear') return 'Clear';
  return isHidden ? 'Collect' : `Collect ${formatUsd(getRedeemableValue(positions))}`;
}
