import type { ScopedPositionRecord } from '@/core/positions/accountScope';
import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import { getPositionPresentation, type PositionPresentation } from '@/core/positions/presentation';
import { parseNumeric } from '@/core/records';
import { MANAGED_ACCOUNT_ID } from '@/core/trading/linked/linkedAccountStore';

/** An open Polymarket position, as the docks count it and its card shows it. */
export interface PredictionRailPosition {
  id: string;
  platform: 'polymarket';
  /** The account that holds it. */
  predictionAccountId: string;
  marketId: string;
  tokenId: string;
  conditionId?: string;
  /** Of the event, where it has one. */
  slug?: string;
  sportsGameId?: string;
  title: string;
  icon?: string;
  outcomeLabel: string;
  outcomeIndex?: number;
  negativeRisk: boolean;
  size: number;
  availableShares: number;
  curPrice?: number;
  avgPrice?: number;
  stake: number;
  currentValue: number;
  pnl: number;
  /** With these set, the figures above are guesses and must not be shown as facts. */
  costUnavailable: boolean;
  valueUnavailable: boolean;
}

type PositionRow = { readonly [Field in keyof PolymarketPositionRecord]?: unknown } & Partial<
  Pick<ScopedPositionRecord, '__predictionAccount'>
>;

const trimmed = (value: unknown) => (typeof value === 'string' && value.trim()) || undefined;

/** Null for a row that holds nothing, has no token, or whose market is over. */
export function normalizePolymarketPosition(row: PositionRow, index: number): PredictionRailPosition | null {
  const size = parseNumeric(row.size) ?? 0;
  const tokenId = trimmed(row.tokenId);
  if (size <= 0 || !tokenId || row.redeemable || row.closed) return null;

  const curPrice = parseNumeric(row.currentPrice);
  const avgPrice = parseNumeric(row.avgPrice);
  const stake = parseNumeric(row.initialValue) ?? size * (avgPrice ?? 0);
  const value = parseNumeric(row.value);
  const currentValue = value ?? (curPrice === undefined ? stake : size * curPrice);
  const outcomeIndex = typeof row.outcomeIndex === 'number' ? row.outcomeIndex : undefined;
  const outcomeLabel =
    trimmed(row.outcome) ?? (outcomeIndex === undefined ? 'Outcome' : `Outcome ${outcomeIndex + 1}`);
  const conditionId = trimmed(row.conditionId);
  const slug = trimmed(row.eventSlug) ?? trimmed(row.slug);
  return {
    id: `${tokenId}-${outcomeLabel}-${index}`,
    platform: 'polymarket',
    predictionAccountId: row.__predictionAccount?.accountId ?? MANAGED_ACCOUNT_ID,
    marketId: slug ?? conditionId ?? tokenId,
    tokenId,
    conditionId,
    slug,
    sportsGameId: trimmed(row.sportsGameId),
    title: trimmed(row.marketTitle) ?? trimmed(row.eventTitle) ?? trimmed(row.slug) ?? 'Prediction market',
    icon: trimmed(row.imageUrl),
    outcomeLabel,
    outcomeIndex,
    negativeRisk: Boolean(row.isNegRisk),
    size,
    availableShares: size,
    curPrice,
    avgPrice,
    stake,
    currentValue,
    pnl: parseNumeric(row.pnl) ?? currentValue - stake,
    costUnavailable: parseNumeric(row.initialValue) === undefined && avgPrice === undefined,
    valueUnavailable: value === undefined && curPrice === undefined,
  };
}

export function normalizePolymarketPositions(rows: readonly PositionRow[]): PredictionRailPosition[] {
  return rows.flatMap((row, index) => normalizePolymarketPosition(row, index) ?? []);
}

/** The same figures at the live price, or else at the last one known, as every list of positions shows. */
export function getRailFigures(
  position: PredictionRailPosition,
  livePrice: number | null,
): PositionPresentation {
  return getPositionPresentation({ ...position, potentialPayout: position.currentValue }, livePrice);
}
