import * as v from 'valibot';
import { parseNumeric } from '@/core/records';
import { Figure, maybe, plainObject } from '@/core/schemas';
import { translate } from '@/core/translate';
import type { PredictionPositionAccountScope } from '../accountScope';
import { MaybeFlag, MaybeText } from '../positionRecords';
import type { ComboPositionLeg, PredictionPosition } from '../predictionPosition';
import { isComboPaying, shouldDisplayComboPosition } from '../presentation';
import { type ComboLegRecord, ComboLegs, ComboPagination, getComboTitle } from './comboRecords';

const ListedCombo = plainObject({
  comboPositionId: MaybeText,
  comboConditionId: MaybeText,
  side: MaybeText,
  /**
   * "OPEN" and "PARTIAL" are live: some picks of a partial one have won already. It ends as "RESOLVED_WIN", "RESOLVED_PARTIAL" or
   * "RESOLVED_LOSS".
   */
  status: MaybeText,
  /** Decimal text, so that it stays exact. */
  sharesBalance: maybe(v.union([v.string(), v.number()])),
  avgPrice: Figure,
  /** In dollars. */
  entryCostUsdc: Figure,
  currentValueUsdc: Figure,
  /** The value comes from the odds of the picks: nobody has offered it. */
  valueEstimated: MaybeFlag,
  sellAvailable: MaybeFlag,
  openedAt: MaybeText,
  legsTotal: Figure,
  legs: ComboLegs,
});

type ListedCombo = v.InferOutput<typeof ListedCombo>;

/** "REDEEMABLE" says only that it is over: how it has ended, its picks say. */
function readStatus({ status, legs = [], currentValueUsdc }: ListedCombo): string | undefined {
  if (status !== 'REDEEMABLE') return status;
  const ends = legs.map((leg) => leg.status);
  if (ends.length > 0 && ends.every((end) => end === 'RESOLVED_WIN')) return 'RESOLVED_WIN';
  const isLost = ends.includes('RESOLVED_LOSS') || currentValueUsdc === 0;
  return isLost ? 'RESOLVED_LOSS' : 'RESOLVED_PARTIAL';
}

export const ComboPositionRecord = v.pipe(
  ListedCombo,
  v.transform((combo): ListedCombo => ({ ...combo, status: readStatus(combo) })),
);

/** A combo that an address holds, as the backend lists it. */
export type ComboPositionRecord = v.InferOutput<typeof ComboPositionRecord>;

export const ComboPositionsPage = v.object({
  // What is no record stays as a combo of which nothing is known: left out, it would read as sold.
  positions: v.array(v.fallback(ComboPositionRecord, {})),
  pagination: ComboPagination,
});

/** Rows of the combos that still run or are being paid out. `holder` is the linked account that holds them, if it is one. */
export const mapComboPositions = (
  records: readonly ComboPositionRecord[],
  holder?: PredictionPositionAccountScope,
): PredictionPosition[] =>
  records
    .filter(shouldDisplayComboPosition)
    .map(mapComboPosition)
    // Two accounts can hold the same combo.
    .map((row) =>
      holder ? { ...row, id: `${holder.accountId}:${row.id}`, predictionAccount: holder } : row,
    );

function mapComboPosition(record: ComboPositionRecord, index: number): PredictionPosition {
  const { comboPositionId, comboConditionId, avgPrice, sharesBalance, legs = [], legsTotal } = record;
  const size = parseNumeric(sharesBalance);
  const cost = record.entryCostUsdc ?? (avgPrice && size && size * avgPrice);
  const entryPrice = avgPrice ?? (cost && size && cost / size);
  const isPaying = isComboPaying(record.status);
  // Every share of a won one pays a dollar.
  const value = (record.status === 'RESOLVED_WIN' ? size : undefined) ?? record.currentValueUsdc;
  const stake = cost ?? 0;
  const potentialPayout = value ?? stake;
  const pnl = potentialPayout - stake;
  // A sale names every pick: with some of them, it can only be refused.
  const positionIds = legs.flatMap(({ positionId }) => positionId || []);
  const hasAllPicks = positionIds.length >= Math.max(1, legsTotal ?? legs.length);
  const id = comboPositionId ?? comboConditionId ?? `combo-${index}`;
  return {
    id,
    platform: 'polymarket',
    marketId: comboConditionId ?? id,
    question: getComboTitle(legs),
    outcomeLabel: translate('prediction.combo.badge', 'Combo'),
    stake,
    potentialPayout,
    pnl,
    pnlPercent: stake > 0 ? (pnl / stake) * 100 : 0,
    valueUnavailable: value === undefined,
    costUnavailable: cost === undefined,
    status: isPaying ? 'resolved' : 'open',
    size,
    curPrice: value === undefined || size === undefined ? undefined : value / size,
    avgPrice: entryPrice,
    icon: legs.map(getLegIcon).find(Boolean),
    conditionId: comboConditionId,
    isCombo: true,
    comboPositionId,
    comboSide: record.side?.toUpperCase() === 'NO' ? 'NO' : 'YES',
    comboStatus: record.status,
    comboLegs: legs.map(mapLeg),
    comboLegsTotal: legsTotal ?? legs.length,
    comboLegPositionIds: hasAllPicks ? positionIds : [],
    comboSharesBalance: sharesBalance === undefined ? undefined : String(sharesBalance),
    comboPotentialPayout: isPaying ? value : size,
    comboEntryMultiplier: entryPrice ? 1 / entryPrice : undefined,
    comboSellAvailable: hasAllPicks && !isPaying && (record.sellAvailable ?? false),
    comboValueEstimated: !isPaying && (record.valueEstimated ?? false),
    comboOpenedAt: record.openedAt,
  };
}

const getLegIcon = ({ market }: ComboLegRecord) =>
  market?.iconUrl || market?.imageUrl || market?.event?.eventImage || undefined;

function mapLeg(leg: ComboLegRecord): ComboPositionLeg {
  const { market, status, price, endDate, resolvedAt } = leg;
  return {
    status,
    price,
    endDate,
    resolvedAt,
    // "Lions" says more than "YES".
    outcome: leg.outcome ?? leg.side,
    marketTitle: market?.title,
    eventTitle: market?.event?.eventTitle,
    icon: getLegIcon(leg),
    conditionId: market?.conditionId,
    marketSlug: market?.slug,
    eventSlug: market?.event?.eventSlug,
    eventId: market?.event?.eventId,
    sportsGameId: market?.sportsGameId,
    isSportsMarket: market?.isSportsMarket,
  };
}
