import { formatSignedPercent, getSign, withHyphen } from '@/core/figures';
import { toMilliseconds } from '@/core/markets/texts/timeTexts';
import { isFiniteNumber } from '@/core/records';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';
import type { AppTheme } from '@/ui/theme/theme';
import { withAlpha } from '@/ui/theme/withAlpha';
import type { WalletPerformance } from './performance/walletPerformance';

/** How a trader's figures are written on cards and pages. What is unknown reads "--". */
const UNKNOWN = '--';

type MaybeNumber = number | null | undefined;

function writeUsd(value: MaybeNumber, plus: string): string {
  if (!isFiniteNumber(value)) return UNKNOWN;
  const size = compact(Math.abs(value));
  return withHyphen(`${getSign(value, size, plus)}$${size}`);
}

function compact(amount: number): string {
  if (amount >= 1e9) return `${(amount / 1e9).toFixed(2)}B`;
  if (amount >= 1e6) return `${(amount / 1e6).toFixed(2)}M`;
  if (amount >= 1e3) return `${(amount / 1e3).toFixed(1)}K`;
  return amount.toFixed(amount >= 1 ? 2 : 4);
}

/** "$1.23M", "-$1.5K", "$0.5000". */
export const formatTraderUsd = (value: MaybeNumber): string => writeUsd(value, '');

/** "+$1.5K". */
export const formatUsdWithSign = (value: MaybeNumber): string => writeUsd(value, '+');

/** A fraction: 0.25 is "25.0%". */
export const formatPercentFromDecimal = (value: MaybeNumber): string =>
  isFiniteNumber(value) ? formatPercentValue(value * 100).replace('+', '') : UNKNOWN;

/** A value that is in percent already: "+12.3%". */
export const formatPercentValue = (value: MaybeNumber): string =>
  withHyphen(formatSignedPercent(value) ?? UNKNOWN);

const grouped = (value: number, maximumFractionDigits: number) =>
  formatNumber(value, { maximumFractionDigits });

/** "1,200,000", in every language. */
export const formatTraderCount = (value: MaybeNumber): string =>
  isFiniteNumber(value) ? grouped(value, 0) : UNKNOWN;

export const formatTokenCount = (value: MaybeNumber): string =>
  isFiniteNumber(value) ? grouped(value, Math.abs(value) >= 1000 ? 0 : 2) : UNKNOWN;

/** A price from 0 to 1 in cents: "42.0c". */
export const formatEntryPrice = (value: MaybeNumber): string =>
  isFiniteNumber(value) ? `${(value * 100).toFixed(1)}c` : UNKNOWN;

export const truncateTraderAddress = (address: string): string =>
  address.length <= 16 ? address : `${address.slice(0, 8)}...${address.slice(-8)}`;

type Trades = Pick<WalletPerformance, 'lastTradeAt' | 'intelligence' | 'recentTrades'>;

/** When a wallet last traded: what its record says, or else the latest of everything in it, in milliseconds. */
export function getLatestTradeTimestamp({
  lastTradeAt,
  intelligence,
  recentTrades,
}: Trades): number | undefined {
  if (lastTradeAt) return lastTradeAt;
  const times = [
    ...(intelligence?.activePositions ?? []).map((position) => position.lastTradeAt),
    ...(intelligence?.recentWins ?? []).map((win) => win.redeemedAt),
    ...(recentTrades ?? []).map((trade) => trade.timestamp),
  ].filter(isFiniteNumber);
  return times.length > 0 ? Math.max(...times.map(toMilliseconds)) : undefined;
}

const WINS_IN_CHART = 12;

/** What the latest wins brought together, one after the other. A single win makes no line. */
export function buildChartSeries({ intelligence }: Pick<WalletPerformance, 'intelligence'>): number[] {
  const wins = [...(intelligence?.recentWins ?? [])]
    .sort((one, other) => toMilliseconds(one.redeemedAt ?? 0) - toMilliseconds(other.redeemedAt ?? 0))
    .slice(-WINS_IN_CHART);
  if (wins.length < 2) return [];
  let sum = 0;
  return wins.map(({ profitUsd = 0 }) => {
    sum += profitUsd;
    return sum;
  });
}

const MOST_CATEGORIES = 5;

/** Where a wallet trades most, with its win rate there in percent. */
export function getTopCategories({ categoryBias = {} }: Pick<WalletPerformance, 'categoryBias'>) {
  return Object.entries(categoryBias)
    .map(([category, { total = 0, winRate = 0 }]) => ({ category, total, winRate: winRate * 100 }))
    .sort((one, other) => other.total - one.total)
    .slice(0, MOST_CATEGORIES);
}

export interface TraderChartPoint {
  unixTime: number;
  value: number;
  open: number;
  high: number;
  low: number;
  close: number;
  volume: number;
}

const chartPoint = (unixTime: number, value: number): TraderChartPoint => ({
  unixTime,
  value,
  open: value,
  high: value,
  low: value,
  close: value,
  volume: 0,
});

/** Of points in a row with the same time, the last one counts. */
export function adaptEquityCurveToChartData(
  points: readonly { t: number; cumPnl: number }[] | null | undefined,
): TraderChartPoint[] {
  const kept = (points ?? []).filter(({ t }, index, all) => all[index + 1]?.t !== t);
  return kept.length < 2 ? [] : kept.map(({ t, cumPnl }) => chartPoint(t, cumPnl));
}

export function adaptPnlCurveToChartData(
  points: readonly { t: number; p: number }[] | null | undefined,
): TraderChartPoint[] {
  return !points || points.length < 2 ? [] : points.map(({ t, p }) => chartPoint(t, p));
}

type TraderMood = 'winner' | 'loser' | 'neutral';

interface TraderLabelBadge {
  text: string;
  variant: 'success' | 'primary' | 'error' | 'warning' | 'neutral';
}

interface TraderIdentity {
  label: TraderMood;
  badge: TraderLabelBadge;
}

export function getTraderLabelBadge(label: string | null | undefined): TraderLabelBadge {
  if (label === 'winner') return { text: t('trader.label.winner', 'Winner'), variant: 'success' };
  if (label === 'loser') return { text: t('trader.label.loser', 'Loser'), variant: 'error' };
  return { text: t('trader.label.neutral', 'Neutral'), variant: 'warning' };
}

interface Standing {
  walletLabel?: string | null;
  skillLevel?: string | null;
  /** "WINNER", "LOSER", "BOT", "MARKET_MAKER" or "INSIDER". */
  traderClass?: string | null;
}

/** In one badge what three services say of a trader. The first rule that fits decides. */
export function resolveTraderIdentity({ walletLabel, skillLevel, traderClass }: Standing): TraderIdentity {
  const identity = (label: TraderMood, text: string, variant: TraderLabelBadge['variant']) => ({
    label,
    badge: { text, variant },
  });
  if (skillLevel === 'PROVEN_WINNER')
    return identity('winner', t('trader.skill.provenWinner', 'Proven Winner'), 'success');
  if (skillLevel === 'EMERGING_WINNER')
    return identity('winner', t('trader.label.emergingWinner', 'Emerging Winner'), 'primary');
  if (traderClass === 'WINNER' || walletLabel === 'winner')
    return identity('winner', t('trader.label.winner', 'Winner'), 'success');
  if (skillLevel === 'NO_EDGE') return identity('loser', t('trader.skill.noEdge', 'No Edge'), 'error');
  if (traderClass === 'LOSER' || walletLabel === 'loser')
    return identity('loser', t('trader.label.loser', 'Loser'), 'error');
  if (skillLevel === 'PROMISING')
    return identity('neutral', t('trader.skill.promising', 'Promising'), 'warning');
  if (traderClass === 'BOT') return identity('neutral', t('trader.label.bot', 'Bot'), 'warning');
  if (traderClass === 'MARKET_MAKER')
    return identity('neutral', t('trader.label.marketMaker', 'Market Maker'), 'warning');
  if (traderClass === 'INSIDER') return identity('neutral', t('trader.label.insider', 'Insider'), 'warning');
  if (walletLabel === 'insufficient_data')
    return identity('neutral', t('trader.skill.insufficientData', 'Insufficient Data'), 'neutral');
  return identity('neutral', t('trader.label.neutral', 'Neutral'), 'warning');
}

interface MoodPalette {
  id: TraderMood;
  outerA: string;
  outerB: string;
  face: string;
  stroke: string;
  feature: string;
  blush: string;
}

/** The colours of a trader's face. */
export function getMoodPalette(
  label: string | null | undefined,
  { colors }: Pick<AppTheme, 'colors'>,
): MoodPalette {
  switch (label) {
    case 'winner':
      return {
        id: 'winner',
        outerA: colors.primary,
        outerB: colors.up,
        face: colors.primarySoft,
        stroke: colors.primary,
        feature: colors.blackText,
        blush: colors.up,
      };
    case 'loser':
      return {
        id: 'loser',
        outerA: colors.down,
        outerB: colors.error,
        face: withAlpha(colors.down, 0x22 / 255),
        stroke: colors.down,
        feature: colors.typography,
        blush: colors.down,
      };
    default:
      return {
        id: 'neutral',
        outerA: colors.warning,
        outerB: colors.primary,
        face: colors.surface2,
        stroke: colors.warning,
        feature: colors.typography,
        blush: colors.warning,
      };
  }
}
