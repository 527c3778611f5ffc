import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { findMarketByConditionId } from '@/core/markets/outcomes/eventOutcomes';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { ScopedPositionRecord } from '@/core/positions/accountScope';
import { PREDICTION_POSITIONS_QUERY_KEY } from '@/core/positions/fetchPredictionPositions';
import { mapPolymarketPositions, type PredictionPosition } from '@/core/positions/predictionPosition';
import { usePredictionPositions } from '@/core/positions/usePredictionPositions';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { useFreshReads } from '@/core/query/useFreshReads';
import type { Translate } from '@/core/translate';
import { usePositionsPriceSync } from '@/features/positions/prices/usePositionsPriceSync';
import { useTranslation } from '@/ui/language';
import { isMarketResolved } from './eventReading';
import type { TradeSide } from './selection';

export interface OutcomePosition extends PredictionPosition {
  /** All that are held, also those that resting orders have locked. */
  shares: number;
  side: TradeSide;
  tokenId: string;
}

export interface RedeemablePosition extends PredictionPosition {
  /** What redeeming pays, in dollars; none when that is not known. */
  value?: number;
  indexSet?: 1 | 2;
}

type HeldOutcome = Pick<ParsedOutcome, 'tokenId' | 'label'>;

const STALE_MS = 15_000;
const POLL_MS = 120_000;

/** What the person holds in an event, kept at live prices. Only Polymarket's positions are known here. */
export function useEventPositions(
  event: UnifiedEvent | undefined,
  hasBinaryYesNo: boolean,
  isActive: boolean,
) {
  const { t } = useTranslation();
  const queryClient = useQueryClient();
  const enabled = event !== undefined && (event.platform ?? 'polymarket') === 'polymarket';
  const options = { enabled, staleTime: STALE_MS, refetchInterval: isActive && POLL_MS };
  // One and the same read, unless the portfolio shows a linked account.
  const shownRead = usePredictionPositions('polymarket', options);
  const managedRead = usePredictionPositions('polymarket', { ...options, managedAccount: true });
  useFreshReads([[PREDICTION_POSITIONS_QUERY_KEY]], isActive);
  const { data: shown = [] } = shownRead;
  const { data: managed = [] } = managedRead;

  // A verdict is what makes a position redeemable.
  const resolvedCount = event?.markets?.filter(isMarketResolved).length ?? 0;
  useEffect(() => {
    if (resolvedCount > 0) void queryClient.invalidateQueries({ queryKey: [PREDICTION_POSITIONS_QUERY_KEY] });
  }, [resolvedCount, queryClient]);

  const tokenIds = new Set(event?.markets?.flatMap(({ outcomes }) => outcomes.map(({ tokenId }) => tokenId)));
  const records = [...managed, ...shown].filter(
    ({ tokenId, size }) => size && tokenId && tokenIds.has(tokenId),
  );
  // By account and token: two accounts can hold the same outcome.
  const held = [...new Map(mapPolymarketPositions(records, t).map((one) => [one.id, one])).values()];
  // A decided market has its last price already.
  const openTokenIds = held.flatMap(({ status, tokenId }) => (status === 'open' && tokenId) || []);
  usePositionsPriceSync(openTokenIds, isActive);

  /** One for each account that holds it, the managed account first. */
  function getOutcomePositions({ tokenId, label }: HeldOutcome): OutcomePosition[] {
    if (!tokenId) return [];
    const side = !hasBinaryYesNo || label.trim().toLowerCase() === 'yes' ? 'YES' : 'NO';
    return held
      .filter((position) => position.tokenId === tokenId)
      .map((position) => ({ ...position, shares: position.size ?? 0, side, tokenId }));
  }

  const redeemablePositions = event ? findRedeemable(event, managed, t) : [];
  return {
    ownedTokenIds: new Set(held.flatMap(({ tokenId }) => tokenId ?? [])),
    getOutcomePositions,
    /** That of the account which the portfolio shows, if it holds the outcome. */
    getOutcomePosition: (outcome: HeldOutcome) => getOutcomePositions(outcome).at(-1),
    redeemablePositions,
    positionReads: [managedRead, shownRead],
  };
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
