import { type Ref, useImperativeHandle, useState } from 'react';
import { usePolymarketLiveOddsSubscription } from '@/core/realtime/liveOdds/usePolymarketLiveOddsSubscription';
import { collectPredictionSmartSearchTokenIds } from '../answers/liveTokens';
import type { PredictionSmartSearchResult } from '../answers/searchRecords';

/** A list in full flight follows nothing. */
const SETTLE_MS = 100;

export interface VisibleResults {
  setVisible(results: readonly PredictionSmartSearchResult[]): void;
}

/** Keeps the prices of the rows on screen live. Apart from the list, so that scrolling never draws the list anew. */
export function LiveResults({ isActive, ref }: { isActive: boolean; ref: Ref<VisibleResults> }) {
  const [tokens, setTokens] = useState('');
  useImperativeHandle(
    ref,
    () => ({ setVisible: (results) => setTokens(collectPredictionSmartSearchTokenIds(results).join(',')) }),
    [],
  );
  usePolymarketLiveOddsSubscription(tokens.split(','), { enabled: isActive, debounceMs: SETTLE_MS });
  return null;
}
