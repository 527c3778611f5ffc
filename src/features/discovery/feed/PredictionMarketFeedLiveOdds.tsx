import { type Ref, useImperativeHandle, useState } from 'react';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { usePolymarketLiveOddsSubscription } from '@/core/realtime/liveOdds/usePolymarketLiveOddsSubscription';
import { getCardsLiveOddsTokenIds } from '@/features/cards/liveTokens';
import { isSameSequence } from '@/ui/lists/useStableRows';

/** What a screenful of cards needs, with some to spare. */
const MOST_TOKENS = 48;
/** A list in full flight follows nothing. */
const SETTLE_MS = 100;

export interface VisibleEvents {
  setVisibleEvents(events: readonly UnifiedEvent[]): void;
}

/** Keeps the prices of the cards on screen live. Apart from the list, so that scrolling never draws the list anew. */
export function PredictionMarketFeedLiveOdds({
  isActive,
  ref,
}: {
  isActive: boolean;
  ref: Ref<VisibleEvents>;
}) {
  const [events, setEvents] = useState<readonly UnifiedEvent[]>([]);
  useImperativeHandle(
    ref,
    () => ({
      setVisibleEvents: (next) => setEvents((known) => (isSameSequence(known, next) ? known : next)),
    }),
    [],
  );
  usePolymarketLiveOddsSubscription(getCardsLiveOddsTokenIds(events, MOST_TOKENS), {
    enabled: isActive && events.length > 0,
    debounceMs: SETTLE_MS,
    maxTokenIds: MOST_TOKENS,
  });
  return null;
}
