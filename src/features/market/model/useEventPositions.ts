import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { findMarketByConditionId } from '@/core/markets/outcomes/eventOutcomes';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { Translate } from '@/core/markets/translate';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import type { ScopedPositionRecord } from '@/features/positions/snapshot/accountScope';
import { PREDICTION_POSITIONS_QUERY_KEY } from '@/features/positions/snapshot/fetchPredictionPositions';
import {
  mapPolymarketPositions,
  type PredictionPosition,
} from '@/features/positions/snapshot/predictionPosition';
import { usePredictionPositions } from '@/features/positions/snapshot/usePredictionPositions';
import { useTranslation } from '@/ui/language';
import { isMarketResolved } from './eventReading';
import type { TradeSide } from './selection';

export interface OutcomePosition {
  /** All that are held, also those that resting orders have locked. */
  shares: number;
  avgPrice?: number;
  pnl?: number;
  pnlPercent?: number;
  side: TradeSide;
  tokenId: string;
  /** The account that holds it, "mpc" for the managed one. A sale must name it, or it goes to the selected one. */
  predictionAccountId: string;
  /** False for a linked account that can't sign. */
  canSell: boolean;
}

export interface RedeemablePosition extends PredictionPosition {
  /** What redeeming pays, in dollars; none when that is not known. */
  value?: number;
  indexSet?: 1 | 2;
}

const STALE_MS = 15_000;

/** What the person holds in an event. Only Polymarket's positions are known here. */
export function useEventPositions(event: UnifiedEvent | undefined, hasBinaryYesNo: boolean) {
  const { t } = useTranslation();
  const queryClient = useQueryClient();
  const enabled = event !== undefined && (event.platform ?? 'polymarket') === 'polymarket';
  // One and the same read, unless the portfolio shows a linked account.
  const { data: shown = [] } = usePredictionPositions('polymarket', { enabled, staleTime: STALE_MS });
  const { data: managed = [] } = usePredictionPositions('polymarket', {
    enabled,
    staleTime: STALE_MS,
    managedAccount: true,
  });

  // A verdict is what makes a position redeemable.
  const resolvedCount = event?.markets?.filter(isMarketResolved).length ?? 0;
  useEffect(() => {
    if (resolvedCount > 0) void queryClient.invalidateQueries({ queryKey: [PREDICTION_POSITIONS_QUERY_KEY] });
  }, [resolvedCount, queryClient]);

  const held = new Map([...managed, ...shown].map((record) => [record.tokenId, record]));
  const ownedTokenIds = new Set(
    [...held.values()].flatMap(({ tokenId, size }) => (tokenId && size ? tokenId : [])),
  );

  function getOutcomePosition({ tokenId, label }: ParsedOutcome): OutcomePosition | undefined {
    const record = tokenId ? held.get(tokenId) : undefined;
    if (!tokenId || !record) return undefined;
    const { size = 0, avgPrice, pnl, initialValue, __predictionAccount: account } = record;
    return {
      shares: size,
      avgPrice,
      pnl,
      pnlPercent: pnl !== undefined && initialValue ? (pnl / initialValue) * 100 : undefined,
      side: !hasBinaryYesNo || label.trim().toLowerCase() === 'yes' ? 'YES' : 'NO',
      tokenId,
      predictionAccountId: account.accountId,
      canSell: account.canSell,
    };
  }

  const redeemablePositions = event ? findRedeemable(event, managed, t) : [];
  return { ownedTokenIds, getOutcomePosition, redeemablePositions };
}

/** Those of all the event's markets, each under its own condition id; winners first. */
function findRedeemable(
  event: UnifiedEvent,
  records: readonly ScopedPositionRecord[],
  t: Translate,
): RedeemablePosition[] {
  const own = records.flatMap((record) => {
    const market = findMarketByConditionId(event, record.conditionId);
    return market && record.redeemable && record.size
      ? { ...record, isNegRisk: record.isNegRisk ?? market.isNegRisk }
      : [];
  });
  const worth = ({ value, size = 0 }: RedeemablePosition) => value ?? size;
  return mapPolymarketPositions(own, t)
    .map((position) => ({
      ...position,
      value: position.valueUnavailable ? undefined : position.potentialPayout,
      indexSet: ([1, 2] as const)[position.outcomeIndex ?? -1],
    }))
    .sort((one, other) => worth(other) - worth(one));
}
