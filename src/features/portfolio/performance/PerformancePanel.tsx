import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatSignedPercent, formatSignedUsd } from '@/core/figures';
import { getSignedColor } from '@/features/positions/chips/scoreboardColors';
import type { TraderHighlight } from '@/features/traders/highlights/traderHighlights';
import { BestAndWorstCalls } from '@/features/traders/publicRecord/BestAndWorstCalls';
import { Badge } from '@/ui/badge/Badge';
import { Button } from '@/ui/controls/Button';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { Shimmer } from '@/ui/motion/Shimmer';
import { Text } from '@/ui/text/Text';
import { CalibrationCard } from './CalibrationCard';
import { MIN_CALIBRATION_CALLS } from './calibration';
import type { PerformanceSummary } from './performanceSummary';
import { StatCard } from './StatCard';

export interface PerformancePanelProps {
  summary: PerformanceSummary;
  /** Until every closed call is there: figures over a part of them would be wrong. */
  isLoading: boolean;
  isError: boolean;
  onRetry: () => void;
  best: readonly TraderHighlight[];
  worst: readonly TraderHighlight[];
  /** Given when the best and worst calls could not be read. */
  onRetryCalls?: () => void;
  onOpenCall: (highlight: TraderHighlight) => void;
  /** Without it there is no share control. */
  onShare?: () => void;
  isBalanceHidden: boolean;
}

/** Somebody's record: how their closed calls went, where they beat the odds, and which went best and worst. */
export function PerformancePanel({
  summary,
  isLoading,
  isError,
  onRetry,
  best,
  worst,
  onRetryCalls,
  onOpenCall,
  onShare,
  isBalanceHidden,
}: PerformancePanelProps) {
  const { t } = useTranslation();
  if (isError) {
    return (
      <View style={styles.notice}>
        <LoadFailure
          title={t('portfolio.performance.failed', 'Your record could not load')}
          subtitle={t('portfolio.performance.failedLine', 'Check your connection and try again.')}
          onRetry={onRetry}
          testID="portfolio.performance.error"
        />
      </View>
    );
  }
  if (isLoading) return <LoadingRecord />;
  if (summary.calls === 0) {
    return (
      <View style={styles.notice}>
        <EmptyState
          icon="stats-chart-outline"
          title={t('portfolio.performance.empty', 'Your record starts here')}
          subtitle={t('portfolio.performance.emptyLine', 'Once a call is decided or sold, it counts.')}
          testID="portfolio.performance.empty"
        />
      </View>
    );
  }
  return (
    <View style={styles.panel} testID="portfolio.performance">
      <View style={styles.period}>
        <Text variant="caption" color="secondary" style={styles.count}>
          {t('portfolio.performance.calls', {
            count: summary.calls,
            defaultValue_one: '{{count}} closed call',
            defaultValue_other: '{{count}} closed calls',
          })}
        </Text>
        <Badge text={t('portfolio.performance.allTime', 'All time')} size="sm" />
        {onShare && (
          <Button
            variant="ghost"
            size="small"
            leftIcon={{ name: 'share-outline' }}
            onPress={onShare}
            testID="portfolio.performance.share"
          >
            {t('portfolio.performance.share', 'Share')}
          </Button>
        )}
      </View>
      <Record summary={summary} isBalanceHidden={isBalanceHidden} />
      {summary.buckets.length > 0 ? (
        <CalibrationCard buckets={summary.buckets} insight={summary.insight} />
      ) : (
        <Text variant="caption" color="secondary">
          {t(
            'portfolio.performance.tooFew',
            'After {{count}} calls that were won or lost, you see here where you beat the odds.',
            { count: MIN_CALIBRATION_CALLS },
          )}
        </Text>
      )}
      <BestAndWorstCalls
        best={best}
        worst={worst}
        onOpenCall={onOpenCall}
        isBalanceHidden={isBalanceHidden}
        testID="portfolio.performance"
      />
      {onRetryCalls && (
        <RetryNotice
          message={t('trader.highlights.failed', 'The best and worst calls could not be loaded.')}
          onRetry={onRetryCalls}
          testID="portfolio.performance.calls.error"
        />
      )}
    </View>
  );
}

function Record({ summary, isBalanceHidden }: { summary: PerformanceSummary; isBalanceHidden: boolean }) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const { realizedPnl, wins, losses, winRate, streak, avgReturnPct } = summary;
  const sayWon = (count: number) =>
    t('portfolio.performance.won', {
      count,
      defaultValue_one: '{{count}} won',
      defaultValue_other: '{{count}} won',
    });
  const sayLost = (count: number) =>
    t('portfolio.performance.lost', {
      count,
      defaultValue_one: '{{count}} lost',
      defaultValue_other: '{{count}} lost',
    });
  return (
    <>
      <View style={styles.cards}>
        <StatCard
          label={t('portfolio.performance.pnl', 'Realized P&L')}
          value={isBalanceHidden ? HIDDEN : formatSignedUsd(realizedPnl)}
          valueColor={getSignedColor(theme, realizedPnl)}
          testID="portfolio.performance.pnl"
        />
        <StatCard
          label={t('portfolio.performance.winRate', 'Win rate')}
          value={winRate === undefined ? '—' : `${Math.round(winRate * 100)}%`}
          detail={`${sayWon(wins)} · ${sayLost(losses)}`}
          testID="portfolio.performance.winRate"
        />
      </View>
      <View style={styles.cards}>
        <StatCard
          label={t('portfolio.performance.streak', 'Current streak')}
          value={!streak ? '—' : streak.result === 'win' ? sayWon(streak.count) : sayLost(streak.count)}
          testID="portfolio.performance.streak"
        />
        <StatCard
          label={t('portfolio.performance.return', 'Average return')}
          value={formatSignedPercent(avgReturnPct) ?? '—'}
          valueColor={getSignedColor(theme, avgReturnPct)}
          testID="portfolio.performance.return"
        />
      </View>
    </>
  );
}

function LoadingRecord() {
  const { t } = useTranslation();
  const { cardRadius } = useUnistyles().theme.layout;
  const placeholder = <Shimmer height={96} borderRadius={cardRadius} style={styles.placeholder} />;
  return (
    <View
      accessible
      accessibilityLabel={t('portfolio.performance.loading', 'Loading')}
      style={styles.panel}
      testID="portfolio.performance.loading"
    >
      <View style={styles.cards}>
        {placeholder}
        {placeholder}
      </View>
      <View style={styles.cards}>
        {placeholder}
        {placeholder}
      </View>
    </View>
  );
}

const styles = StyleSheet.create(({ layout, spacing }) => ({
  panel: { gap: layout.cardStackGap },
  notice: { paddingVertical: spacing.xxl },
  period: {
    minHeight: layout.controlMinHeight,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: spacing.sm,
  },
  count: { flexGrow: 1, flexShrink: 1 },
  cards: { flexDirection: 'row', gap: layout.cardStackGap },
  placeholder: { flex: 1, width: 'auto' },
}));
