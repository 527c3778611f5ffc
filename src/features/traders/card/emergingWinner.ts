import { t } from '@/ui/language';
import type { EmergingWinnerTrader } from '../insights/traderRecords';
import type { WalletPerformance } from '../performance/walletPerformance';
import { formatPercentFromDecimal, formatUsdWithSign } from '../traderFormat';
import { type Tone, toneOf } from './cardStyles';
import { getCapitalMultipleInfo, getEvPerTradeInfo, getHistoricalEdgeInfo } from './edgeInfo';

/** A figure that a caller puts in the place of the card's own. */
export interface FigureOverride {
  label: string;
  value: string;
  tone: Tone;
}

export interface MetricsOverride {
  evTrade?: FigureOverride & { hideInfo?: boolean };
  /** Without a value the card's own stays. */
  allTimePnl?: Omit<FigureOverride, 'value'> & { value?: string };
  trades?: Omit<FigureOverride, 'value'> & { value?: string };
}

const addUnrealizedPnl = (positions: readonly { unrealizedPnl?: number }[] = []): number =>
  positions.reduce((sum, { unrealizedPnl = 0 }) => sum + unrealizedPnl, 0);

/** What closed positions brought, and how the open ones stand. Unknown while the first is. */
export function getAllTimePnl(wallet: WalletPerformance | undefined): number | undefined {
  if (wallet?.netProfitUsd === undefined) return undefined;
  const { summary, activePositions } = wallet.intelligence ?? {};
  return wallet.netProfitUsd + (summary?.totalUnrealizedPnl ?? addUnrealizedPnl(activePositions));
}

export const getTradeCount = (
  { tradeCount }: EmergingWinnerTrader,
  wallet: WalletPerformance | undefined,
): number | undefined => tradeCount ?? wallet?.tradesTracked ?? wallet?.totalResolvedTrades;

/** How much better a trader is than chance: by what became of their money, or else by the mean of their trades. */
export function getEdge({ evPerTrade }: EmergingWinnerTrader, wallet: WalletPerformance | undefined) {
  const multiple = wallet?.capitalProfile?.multiplier;
  if (multiple !== undefined) {
    return {
      label: t('trader.info.capitalMultiple.title', 'Capital Multiple'),
      value: `${multiple.toFixed(2)}x`,
      tone: toneOf(multiple - 1),
      info: getCapitalMultipleInfo,
    };
  }
  return {
    label: t('trader.info.historicalEdge.title', 'Historical Edge'),
    value: formatUsdWithSign(evPerTrade),
    tone: toneOf(evPerTrade),
    info: getHistoricalEdgeInfo,
  };
}

/** The figures in the card's last row. */
export function getMetrics(
  trader: EmergingWinnerTrader,
  wallet: WalletPerformance | undefined,
  { evTrade, allTimePnl, trades }: MetricsOverride = {},
) {
  const made = getAllTimePnl(wallet);
  const { winRate, evPerTrade } = trader;
  return {
    winRate: {
      label: t('trader.metric.winRate', 'Win Rate'),
      value: formatPercentFromDecimal(winRate === undefined ? undefined : winRate / 100),
    },
    evTrade: {
      label: evTrade?.label ?? t('trader.metric.evPerTrade', 'EV/Trade'),
      value: evTrade?.value ?? formatUsdWithSign(evPerTrade),
      tone: evTrade?.tone ?? toneOf(evPerTrade),
      info: evTrade?.hideInfo ? undefined : getEvPerTradeInfo,
    },
    allTimePnl: {
      label: allTimePnl?.label ?? t('trader.metric.allTimeResult', 'All-Time P/L'),
      value: allTimePnl?.value ?? formatUsdWithSign(made),
      tone: allTimePnl?.tone ?? (made === undefined ? undefined : made >= 0 ? 'positive' : 'negative'),
    },
    trades: {
      label: trades?.label ?? t('trader.metric.trades', 'Trades'),
      value: trades?.value ?? String(getTradeCount(trader, wallet) ?? '--'),
      tone: trades?.tone,
    },
  } as const;
}
