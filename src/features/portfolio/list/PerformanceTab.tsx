import { type Href, router } from 'expo-router';
import { useClosedPositionsSince } from '@/features/positions/history/useClosedPositionsSince';
import { shareRecord } from '@/features/share/present/shareCards';
import { getTraderHighlightRouteIdentifier } from '@/features/traders/highlights/highlightRoute';
import type { TraderHighlight } from '@/features/traders/highlights/traderHighlights';
import { getPredictionDetailRoute } from '@/frame/routes/predictionRoutes';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { usePersonalPredictionHighlights } from '../data/usePersonalPredictionHighlights';
import { toClosedCalls } from '../performance/closedCalls';
import { PerformancePanel } from '../performance/PerformancePanel';
import { computePerformance } from '../performance/performanceSummary';
import { getRecordShareInput } from '../performance/recordShare';

interface PerformanceTabProps {
  /** The record is that of a linked account, whose best and worst calls nobody has picked. */
  isLinked: boolean;
  isBalanceHidden: boolean;
}

const BEST_CALLS = 3;

/** The record of every call that the shown account has closed. */
export function PerformanceTab({ isLinked, isBalanceHidden }: PerformanceTabProps) {
  const { t } = useTranslation();
  const { closedPositions, isLoading, isError, retry } = useClosedPositionsSince();
  const highlights = usePersonalPredictionHighlights({ limit: BEST_CALLS, enabled: !isLinked });
  const { best = [], worst = [] } = (!isLinked && highlights.data) || {};
  const calls = toClosedCalls(closedPositions);
  const summary = computePerformance(calls, t);

  function openCall(highlight: TraderHighlight): void {
    const identifier = getTraderHighlightRouteIdentifier(highlight);
    if (identifier) router.push(getPredictionDetailRoute(identifier) as Href);
  }

  function share(): void {
    haptics.select();
    void shareRecord(getRecordShareInput(calls));
  }

  return (
    <PerformancePanel
      summary={summary}
      isLoading={isLoading}
      isError={isError}
      onRetry={() => void retry()}
      best={best}
      worst={worst}
      onRetryCalls={!isLinked && highlights.hasFailed ? () => void highlights.retry() : undefined}
      onOpenCall={openCall}
      onShare={summary.calls > 0 ? share : undefined}
      isBalanceHidden={isBalanceHidden}
    />
  );
}
