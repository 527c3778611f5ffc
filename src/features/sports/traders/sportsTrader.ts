import { formatCompactCurrency } from '@/core/figures';
import { toMilliseconds } from '@/core/markets/texts/timeTexts';
import { toneOf } from '@/features/traders/card/cardStyles';
import type { EmergingWinnerCardProps } from '@/features/traders/card/EmergingWinnerCard';
import { type FigureOverride, getAllTimePnl } from '@/features/traders/card/emergingWinner';
import type { WalletPerformance } from '@/features/traders/performance/walletPerformance';
import { formatPercentValue, formatUsdWithSign } from '@/features/traders/traderFormat';
import type { Translate } from '@/ui/language';

/** A figure that is too small to say anything counts as missing. */
const usable = (value: number | undefined, least = 0): value is number =>
  value !== undefined && !Number.isNaN(value) && Math.abs(value) >= least;

const NEXT_TO_NOTHING = 1e-8;

type SportsTraderCard = Pick<
  EmergingWinnerCardProps,
  | 'trader'
  | 'walletSummary'
  | 'activePositionsCount'
  | 'showConfidence'
  | 'heroPrimaryOverride'
  | 'metricsOverride'
>;

/** A wallet that trades on sports, as its card takes it. What its record leaves out stays unknown. */
export function toSportsTraderCard(wallet: WalletPerformance, t: Translate): SportsTraderCard {
  const { bayesian, intelligence, tradesTracked, totalResolvedTrades, lastTradeAt } = wallet;
  const tradeCount = tradesTracked ?? totalResolvedTrades;
  const hasEdge = usable(bayesian?.evPerTrade, NEXT_TO_NOTHING);
  const made = getAllTimePnl(wallet);
  return {
    trader: {
      walletAddress: wallet.walletAddress,
      skillLevel: bayesian?.skillLevel ?? 'PROMISING',
      confidence: bayesian?.confidence ?? {
        pointEstimate: 0.5,
        lowerBound: 0.5,
        upperBound: 0.5,
        level: 'LOW',
        sampleCount: tradeCount,
      },
      winRate: wallet.winRateShrunk ?? wallet.winRate ?? wallet.winRateRaw,
      tradeCount,
      evPerTrade: bayesian?.evPerTrade,
      sharpeRatio: bayesian?.sharpeRatio,
      totalVolumeUsd: wallet.totalVolumeUsd,
      category: 'sports',
      lastTradeAt:
        lastTradeAt === undefined ? undefined : new Date(toMilliseconds(lastTradeAt)).toISOString(),
    },
    walletSummary: wallet,
    activePositionsCount: intelligence?.summary?.activePositionsCount ?? 0,
    showConfidence: bayesian !== undefined,
    heroPrimaryOverride:
      !hasEdge && usable(made)
        ? {
            label: t('sports.discovery.traders.allTimePnl', 'All-Time P/L'),
            value: formatUsdWithSign(made),
            tone: toneOf(made),
          }
        : undefined,
    metricsOverride: hasEdge ? undefined : { evTrade: { ...replaceEdge(wallet, t), hideInfo: true } },
  };
}

/** The best figure that there is in place of the expected value of a trade. */
function replaceEdge({ bayesian, roi, totalVolumeUsd }: WalletPerformance, t: Translate): FigureOverride {
  const sharpe = bayesian?.sharpeRatio;
  if (usable(sharpe)) {
    return {
      label: t('sports.discovery.traders.avgSharpe', 'Avg Sharpe'),
      value: sharpe.toFixed(2),
      tone: toneOf(sharpe),
    };
  }
  if (usable(roi, NEXT_TO_NOTHING)) {
    return {
      label: t('sports.discovery.traders.roi', 'ROI'),
      value: formatPercentValue(roi),
      tone: toneOf(roi),
    };
  }
  if (usable(totalVolumeUsd, 0.01)) {
    return {
      label: t('sports.discovery.traders.volume', 'Volume'),
      value: formatCompactCurrency(totalVolumeUsd),
      tone: 'neutral',
    };
  }
  return { label: t('sports.discovery.traders.edge', 'Edge'), value: '--', tone: 'neutral' };
}
