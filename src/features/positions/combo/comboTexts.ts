import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatPriceCents, formatShareCount, formatUsd, MISSING } from '@/core/figures';
import { formatComboMultiplier, formatShortDate } from '@/core/positions/positionTexts';
import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';
import type { Translate } from '@/ui/language';
import { formatComboShareCents } from '../actions/comboActions';
import { formatMoment } from './momentText';

export const isLiveCombo = ({ comboStatus }: PredictionPosition): boolean =>
  comboStatus === 'OPEN' || comboStatus === 'PARTIAL';

export interface ComboMetric {
  key: string;
  label: string;
  figure: string;
}

/** What is around the value and the result of a combo: what it cost, and what it can still pay. */
export function getComboMetrics(position: PredictionPosition, hidden: boolean, t: Translate) {
  const { stake, costUnavailable, comboPotentialPayout: payout, comboEntryMultiplier } = position;
  const isLive = isLiveCombo(position);
  const profit = payout === undefined || costUnavailable ? undefined : payout - stake;
  const paid = position.valueUnavailable ? undefined : position.potentialPayout;
  const pays = isLive ? payout : paid;
  const mask = (text: string) => (hidden ? HIDDEN : text);
  const odds = formatComboMultiplier(comboEntryMultiplier);
  const metric = (key: string, label: string, figure: string): ComboMetric => ({ key, label, figure });
  return {
    cost: metric(
      'cost',
      t('prediction.positionRow.metrics.cost', 'Cost'),
      costUnavailable ? MISSING : mask(formatUsd(stake)),
    ),
    outlook: [
      metric(
        'payout',
        isLive
          ? t('prediction.positionRow.metrics.maxPayout', 'Max payout if all win')
          : t('prediction.positionRow.metrics.payout', 'Payout'),
        pays === undefined ? MISSING : mask(formatUsd(pays)),
      ),
      ...(isLive && profit !== undefined
        ? [
            metric(
              'profit',
              t('prediction.positionRow.metrics.maxProfit', 'Max profit'),
              mask(formatUsd(profit)),
            ),
          ]
        : []),
      ...(odds ? [metric('odds', t('prediction.positionRow.metrics.entryOdds', 'Entry odds'), odds)] : []),
    ],
  };
}

/** "20 shares", "Entry 18¢", "Opened Jan 5": as much as is known. */
export function getComboFacts(position: PredictionPosition, hidden: boolean, t: Translate): string[] {
  const { size, avgPrice, comboOpenedAt } = position;
  const opened = formatShortDate(Date.parse(comboOpenedAt ?? ''));
  const resolved = formatShortDate(getResolvedAt(position));
  const shares = hidden ? HIDDEN : formatShareCount(size);
  return [
    size !== undefined &&
      (shares === '1'
        ? t('common.oneShare', '1 share')
        : t('prediction.positionRow.comboSharesOwned', '{{shares}} shares', { shares })),
    avgPrice !== undefined &&
      t('prediction.positionRow.comboEntryPrice', 'Entry {{price}}', { price: formatPriceCents(avgPrice) }),
    opened && t('prediction.positionRow.comboOpenedAt', 'Opened {{date}}', { date: opened }),
    resolved && t('prediction.positionRow.comboResolvedAt', 'Resolved {{date}}', { date: resolved }),
  ].filter((fact) => typeof fact === 'string');
}

/** The first lost pick ends a combo; a won one ends with its last. */
function getResolvedAt(position: PredictionPosition): number | undefined {
  const { comboStatus, comboLegs = [] } = position;
  if (isLiveCombo(position)) return undefined;
  const times = comboLegs
    .filter(({ status }) => status === comboStatus)
    .map(({ resolvedAt }) => Date.parse(resolvedAt ?? ''))
    .filter(Number.isFinite);
  if (times.length === 0) return undefined;
  return comboStatus === 'RESOLVED_LOSS' ? Math.min(...times) : Math.max(...times);
}

export type LegState = 'won' | 'lost' | 'open' | 'pending';

export function getLegState({ status }: ComboPositionLeg): LegState {
  if (status === 'RESOLVED_WIN') return 'won';
  if (status === 'RESOLVED_LOSS') return 'lost';
  return status === 'OPEN' ? 'open' : 'pending';
}

export function getLegStateLabel(state: LegState, t: Translate): string {
  const labels: Record<LegState, string> = {
    won: t('prediction.positionRow.comboStatus.won', 'Won'),
    lost: t('prediction.positionRow.comboStatus.lost', 'Lost'),
    open: t('prediction.positionRow.comboStatus.open', 'Open'),
    pending: t('prediction.positionRow.comboStatus.pending', 'Pending'),
  };
  return labels[state];
}

/** From this price on the market knows the answer, and the venue has yet to say it. */
const AS_GOOD_AS_WON = 0.999;

/** "Closes Jan 5, 2:05 PM", "Market price 43¢" and whatever else is known of a pick. */
export function getLegDetails(leg: ComboPositionLeg, t: Translate): string[] {
  const { status, price, resolvedAt, endDate, meta } = leg;
  const date = formatMoment(resolvedAt ?? endDate);
  const cents = status?.startsWith('RESOLVED') ? undefined : formatComboShareCents(price);
  return [
    date &&
      (resolvedAt
        ? t('prediction.positionRow.comboLegResolvedAt', 'Resolved {{date}}', { date })
        : t('prediction.positionRow.comboLegClosesAt', 'Closes {{date}}', { date })),
    cents && t('prediction.positionRow.comboLegCurrentPrice', 'Market price {{price}}', { price: cents }),
    status === 'OPEN' &&
      price !== undefined &&
      price >= AS_GOOD_AS_WON &&
      t('prediction.positionRow.comboLegAwaitingResult', 'Awaiting official result'),
    meta,
  ].filter((detail) => typeof detail === 'string' && detail !== '') as string[];
}

/** Whether the pick names a market that can be opened. */
export const hasLegMarket = (leg: ComboPositionLeg): boolean =>
  Boolean(leg.sportsGameId || leg.eventId || leg.eventSlug || leg.marketSlug || leg.conditionId);
