import { toMilliseconds } from '@/core/markets/texts/timeTexts';
import { isFiniteNumber } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { t } from '@/ui/language';
import type { WalletPerformance } from '../performance/walletPerformance';
import { formatPercentFromDecimal, formatTraderUsd } from '../traderFormat';

/** What the card of a wallet shows. */
const UNKNOWN = '--';

type MaybeNumber = number | null | undefined;

/** "0x1234...abcd". */
export const truncateCardAddress = (address: string): string =>
  address.length <= 12 ? address : `${address.slice(0, 6)}...${address.slice(-4)}`;

/** As it is, without separators. */
const formatCardCount = (count: MaybeNumber): string => (isFiniteNumber(count) ? String(count) : UNKNOWN);

/** With nothing above thousands: "$12.00", "$1500.0K". */
export const formatEvPerTrade = (usd: MaybeNumber): string =>
  isFiniteNumber(usd) && Math.abs(usd) >= 1e6
    ? `${usd < 0 ? '-' : ''}$${(Math.abs(usd) / 1000).toFixed(1)}K`
    : formatTraderUsd(usd);

export const formatSharpe = (ratio: MaybeNumber): string =>
  isFiniteNumber(ratio) ? ratio.toFixed(2) : UNKNOWN;

/** "3d", "5h", "12m", "42s", from milliseconds. */
export function defaultFormatTimeAgo(timestamp: number, now = serverNow()): string {
  const seconds = Math.max(Math.floor((now - timestamp) / 1000), 0);
  const minutes = Math.floor(seconds / 60);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (days > 0) return `${days}d`;
  if (hours > 0) return `${hours}h`;
  return minutes > 0 ? `${minutes}m` : `${seconds}s`;
}

/** How sure the service is of a wallet's scoring. */
export function getConfidenceDotColor(level: string | null | undefined): string {
  if (level === 'HIGH') return '#4CAF50';
  return level === 'MEDIUM' ? '#FFC107' : '#9E9E9E';
}

export interface WalletPerformanceCardViewModel {
  truncatedAddress: string;
  /** Rates are fractions here. */
  winRate: number | null;
  normalizedRoi: number | null;
  recencyScore: number | null;
  marketsTraded: number | null;
  activePositionsCount: number;
  latestTradeTimestamp?: number;
  /** What closed positions brought, and how the open ones stand. Only of use with `hasAllTimePnl`. */
  allTimePnl: number;
  hasAllTimePnl: boolean;
  heroLabel: string;
  heroValue: string;
  heroSecondaryLabel: string;
  heroSecondaryValue: string;
  /** The second figure is a return, which is good or bad. */
  isHeroSecondaryRoi: boolean;
  tradesValue: string;
  chartValues: number[];
}

const asFraction = (percent: number | undefined) => (percent === undefined ? null : percent / 100);

/** Everything that the card of a wallet shows, worked out from its record. */
export function getWalletPerformanceCardViewModel(wallet: WalletPerformance): WalletPerformanceCardViewModel {
  const { summary = {}, activePositions = [], recentWins = [] } = wallet.intelligence ?? {};
  const winRate = asFraction(wallet.winRateShrunk ?? wallet.winRate ?? wallet.winRateRaw);
  const roi = asFraction(wallet.roi);
  const normalizedRoi = !isFiniteNumber(roi) ? null : Math.abs(roi) < 0.0005 ? 0 : roi;
  const marketsTraded = wallet.marketsTraded ?? wallet.totalResolvedTrades ?? null;
  const latestTrade = activePositions[0]?.lastTradeAt ?? recentWins[0]?.redeemedAt;
  const allTimePnl = (wallet.netProfitUsd ?? 0) + (summary.totalUnrealizedPnl ?? 0);
  const hasAllTimePnl = wallet.netProfitUsd !== undefined;
  return {
    truncatedAddress: truncateCardAddress(wallet.walletAddress),
    winRate,
    normalizedRoi,
    recencyScore: wallet.recencyWeightedScore ?? null,
    marketsTraded,
    activePositionsCount: summary.activePositionsCount ?? 0,
    latestTradeTimestamp: latestTrade === undefined ? undefined : toMilliseconds(latestTrade),
    allTimePnl,
    hasAllTimePnl,
    ...describeHero({
      allTimePnl: hasAllTimePnl ? allTimePnl : null,
      positionsValue: summary.activePositionsValue ?? 0,
      winRate,
      roi: normalizedRoi,
    }),
    tradesValue: formatCardCount(wallet.tradesTracked ?? summary.recentWinsCount ?? marketsTraded),
    chartValues: buildChartValues(wallet, roi ?? 0),
  };
}

interface HeroFigures {
  allTimePnl: number | null;
  positionsValue: number;
  winRate: number | null;
  roi: number | null;
}

/** The strongest figure that is known, and one beside it. */
function describeHero({ allTimePnl, positionsValue, winRate, roi }: HeroFigures) {
  const names = getMetricNames();
  const hero = (heroLabel: string, heroValue: string, second?: [label: string, value: string]) => {
    const [heroSecondaryLabel, heroSecondaryValue] = second ?? [names.roi, formatPercentFromDecimal(roi)];
    return { heroLabel, heroValue, heroSecondaryLabel, heroSecondaryValue, isHeroSecondaryRoi: !second };
  };
  const positions = formatTraderUsd(positionsValue);
  if (allTimePnl !== null) {
    const made = [t('trader.metric.allTimePnl', 'All-Time P&L'), formatTraderUsd(allTimePnl)] as const;
    return positionsValue > 0
      ? hero(...made, [t('trader.metric.positions', 'Positions'), positions])
      : hero(...made);
  }
  return positionsValue > 0
    ? hero(t('trader.metric.positionValue', 'Position Value'), positions, [
        names.winRate,
        formatPercentFromDecimal(winRate),
      ])
    : hero(names.winRate, formatPercentFromDecimal(winRate));
}

export const getMetricNames = () => ({
  roi: t('trader.metric.roi', 'ROI'),
  winRate: t('trader.metric.winRate', 'Win Rate'),
});

/** What the latest wins brought together. A wallet with too little history for a line gets one from its rates. */
function buildChartValues({ intelligence, recencyWeightedScore }: WalletPerformance, roi: number): number[] {
  const wins = [...(intelligence?.recentWins ?? [])].sort(
    (one, other) => toMilliseconds(one.redeemedAt ?? 0) - toMilliseconds(other.redeemedAt ?? 0),
  );
  let sum = 0;
  const values = wins.map(({ profitUsd = 0 }) => {
    sum += profitUsd;
    return sum;
  });
  const positionsValue = intelligence?.summary?.activePositionsValue ?? 0;
  if (positionsValue > 0) values.push(sum + 0.25 * positionsValue);
  if (values.length >= 2) return values;
  const score = recencyWeightedScore ?? roi;
  return [-0.12, roi * 0.35, roi * 0.9, score * 0.75, roi * 1.1, score * 0.95, roi * 1.2];
}

/** The colours of the face on the card of a wallet. */
export function getWalletAvatarPalette(label: string | null | undefined) {
  return PALETTES.find(({ id }) => id === label) ?? NEUTRAL;
}

const NEUTRAL = {
  id: 'neutral',
  outerA: '#FFE58A',
  outerB: '#D4A017',
  face: '#FFF0B8',
  stroke: '#E7C24F',
  feature: '#2B2110',
  blush: '#F6D76B',
};
const PALETTES = [
  {
    id: 'winner',
    outerA: '#D9FF63',
    outerB: '#84CC16',
    face: '#E7FF9A',
    stroke: '#C7F136',
    feature: '#18230B',
    blush: '#BEE51D',
  },
  {
    id: 'loser',
    outerA: '#FF8A98',
    outerB: '#DC2626',
    face: '#FFC0C7',
    stroke: '#F87171',
    feature: '#2B0A0F',
    blush: '#FB7185',
  },
];
