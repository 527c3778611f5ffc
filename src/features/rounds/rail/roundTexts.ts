import { isFiniteNumber } from '@/core/records';
import type { UpOrDownMarket, UpOrDownOutcome } from '@/core/rounds/round';
import { formatDateAs, formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';
import { getSideMark } from '../round/bar/tradeTexts';

/** Rounds are named by New York time, wherever the phone is. */
const NEW_YORK = 'America/New_York';

/** "14:05", or "Dec 26" for a round of a day. */
export function formatRoundTime({ candleStartTime, candleInterval }: UpOrDownMarket): string {
  if (candleStartTime === undefined) return '—';
  const start = candleStartTime * 1000;
  return candleInterval === 'daily'
    ? formatDateAs(start, { month: 'short', day: 'numeric', timeZone: NEW_YORK })
    : formatDateAs(start, {
        hour: '2-digit',
        minute: '2-digit',
        hourCycle: 'h23',
        timeZone: NEW_YORK,
      });
}

/** "14:05 ET": the charts beside it keep the phone's own time. */
export const nameRoundTime = (round: UpOrDownMarket): string =>
  round.candleStartTime === undefined || round.candleInterval === 'daily'
    ? formatRoundTime(round)
    : `${formatRoundTime(round)} ET`;

const OUTCOME_GLYPHS = { UP: '↑', DOWN: '↓', SPLIT: '½' } as const;
export const getOutcomeGlyph = (outcome: UpOrDownOutcome | undefined): string =>
  outcome ? OUTCOME_GLYPHS[outcome] : '·';

/** "$64,250.5" */
export function formatAssetPrice(price: number | undefined): string {
  if (!isFiniteNumber(price)) return '—';
  return `$${formatNumber(price, { maximumFractionDigits: price < 1 ? 4 : 2 })}`;
}

/** "$64.3K" */
export function formatShortAssetPrice(price: number | undefined): string {
  if (!isFiniteNumber(price) || Math.abs(price) < 1000) return formatAssetPrice(price);
  return `$${(price / 1000).toFixed(Math.abs(price) >= 10_000 ? 1 : 2)}K`;
}

/** "4:05", "1:04:05" */
export function formatTimer(seconds: number): string {
  const hours = Math.floor(seconds / 3600);
  const padded = (part: number) => String(part).padStart(2, '0');
  const minutes = Math.floor((seconds % 3600) / 60);
  return `${hours > 0 ? `${hours}:${padded(minutes)}` : minutes}:${padded(Math.floor(seconds % 60))}`;
}

/** What stands behind a round's time on the rail. */
export function getRailStatus({ lifecycle }: UpOrDownMarket, isLive: boolean): string {
  if (isLive) return ` · ${t('upOrDown.round.live', 'Live')}`;
  if (lifecycle === 'AWAITING_RESOLUTION') return ` · ${t('upOrDown.round.awaiting', 'Awaiting resolution')}`;
  return lifecycle === 'LOCKED' ? ` · ${t('upOrDown.round.locked', 'Locked')}` : '';
}

/** How a round on the rail is read out. */
export function describeRailRound(round: UpOrDownMarket, isLive: boolean): string {
  const time = formatRoundTime(round);
  return t('upOrDown.rail.spoken', '{{time}} Eastern Time, {{status}}', {
    time,
    status: getSpokenStatus(round, isLive),
  });
}

function getSpokenStatus({ lifecycle, isResolved }: UpOrDownMarket, isLive: boolean): string {
  if (isLive) return t('upOrDown.round.live', 'Live');
  if (lifecycle) return describeLifecycle(lifecycle);
  return isResolved ? t('upOrDown.round.resolved', 'Resolved') : t('upOrDown.round.round', 'Round');
}

function describeLifecycle(lifecycle: string): string {
  switch (lifecycle) {
    case 'UPCOMING':
      return t('upOrDown.lifecycle.upcoming', 'upcoming');
    case 'OPEN':
      return t('upOrDown.lifecycle.open', 'open');
    case 'LOCKED':
      return t('upOrDown.lifecycle.locked', 'locked');
    case 'AWAITING_RESOLUTION':
      return t('upOrDown.lifecycle.awaiting', 'awaiting resolution');
    case 'RESOLVED':
      return t('upOrDown.lifecycle.resolved', 'resolved');
    case 'CANCELLED':
      return t('upOrDown.lifecycle.cancelled', 'cancelled');
    default:
      return lifecycle.toLowerCase().replaceAll('_', ' ');
  }
}

function getSpokenOutcome(outcome: UpOrDownOutcome | undefined): string {
  if (!outcome) return t('upOrDown.lifecycle.awaiting', 'awaiting resolution');
  return outcome === 'SPLIT' ? t('upOrDown.outcome.split', 'SPLIT') : getSideMark(outcome);
}

/** How a past round is read out. */
export function describePastRound(round: UpOrDownMarket, outcome: UpOrDownOutcome | undefined): string {
  return t('upOrDown.past.spoken', '{{time}} Eastern Time: {{outcome}}', {
    time: formatRoundTime(round),
    outcome: getSpokenOutcome(outcome),
  });
}
