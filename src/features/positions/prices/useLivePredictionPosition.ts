import { notifyManager, type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { isPredictionAccountQuery } from '@/core/markets/account/accountReconciler';
import { PREDICTION_POSITIONS_QUERY_KEY } from '@/core/positions/fetchPredictionPositions';
import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import { mapPolymarketPositions, type PredictionPosition } from '@/core/positions/predictionPosition';
import { useTranslation } from '@/ui/language';

interface LivePredictionPosition<Position> {
  position: Position;
  /** Its account no longer holds it. */
  removed: boolean;
}

/** A position that stays on screen, as its account's newest snapshot has it. Only Polymarket's are followed. */
export function useLivePredictionPosition<Position extends PredictionPosition | null | undefined>(
  position: Position,
): LivePredictionPosition<Position> {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const isFollowed = position?.platform === 'polymarket' && !position.isCombo && Boolean(position.tokenId);
  const address = isFollowed ? position.predictionAccount?.accountAddress : undefined;
  const records = useSyncExternalStore(
    // Queries also report while others draw.
    (onChange) => cache.getQueryCache().subscribe(notifyManager.batchCalls(onChange)),
    () => (address ? findNewestSnapshot(cache, address) : undefined),
  );
  if (!position || !records) return { position, removed: false };

  const record = records.find(({ tokenId }) => tokenId === position.tokenId);
  const [current] = record ? mapPolymarketPositions([record], t) : [];
  if (!current) return { position, removed: true };
  const { id, predictionAccount } = position;
  const question = record?.marketTitle ? current.question : position.question;
  const icon = current.icon ?? position.icon;
  return { position: { ...position, ...current, id, predictionAccount, question, icon }, removed: false };
}

function findNewestSnapshot(cache: QueryClient, address: string): PolymarketPositionRecord[] | undefined {
  const [newest] = cache
    .getQueryCache()
    .findAll({
      queryKey: [PREDICTION_POSITIONS_QUERY_KEY],
      predicate: (query) => isPredictionAccountQuery(query, address) && Array.isArray(query.state.data),
    })
    .sort((one, other) => other.state.dataUpdatedAt - one.state.dataUpdatedAt);
  return newest?.state.data as PolymarketPositionRecord[] | undefined;
}
