import { useEffect, useRef } from 'react';
import { useMarketResolutions } from '../../activity/marketActivityQueries';
import type { PredictionDetail } from '../../model/usePredictionDetail';
import { summarizeResolution } from '../../summaries/resolutionSummary';
import { type MarketResult, readMarketResult } from './marketResult';

/** No socket tells of a proposal or a dispute. */
const POLL_WHILE_TRADING_MS = 30_000;
const POLL_WHILE_CLOSED_MS = 10_000;

/** How far the event's result has come, kept in step with the event itself. */
export function useMarketResult(detail: PredictionDetail, isActive: boolean): MarketResult {
  const { event, status, noTrading, hasEnded, platform } = detail;
  const enabled = isActive && platform === 'polymarket';
  const { data, refetch } = useMarketResolutions(
    { eventId: event?.id },
    {
      enabled,
      refetchInterval: status !== 'resolved' && (noTrading ? POLL_WHILE_CLOSED_MS : POLL_WHILE_TRADING_MS),
    },
  );
  const summary = summarizeResolution(data?.items, hasEnded ? status : 'open', event?.markets?.length ?? 0);

  // Whichever of the two hears the news first has the other read again.
  useOnChange(status, () => enabled && refetch());
  useOnChange(summary.phase, () => detail.eventQuery.refetch({ cancelRefetch: false }));
  return readMarketResult(summary, detail);
}

function useOnChange(value: unknown, react: () => unknown): void {
  const last = useRef(value);
  useEffect(() => {
    if (last.current === value) return;
    last.current = value;
    react();
  });
}
