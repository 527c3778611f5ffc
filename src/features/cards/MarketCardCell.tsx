import { createContext, memo, type RefObject, useCallback, useContext } from 'react';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { CompactMarketCard } from './CompactMarketCard';

type OnEventPress = (event: UnifiedEvent) => void;
type OnOutcomePress = (event: UnifiedEvent, outcome: ParsedOutcome) => void;

/** Holds the list's present handlers, so that its cells need not be drawn again when those change. */
interface StableRefs {
  onEventPressRef: RefObject<OnEventPress | null | undefined>;
  onOutcomePressRef: RefObject<OnOutcomePress | null | undefined>;
}

export const StableRefsContext = createContext<StableRefs | null>(null);

export function useStableRefsContext(): StableRefs {
  const refs = useContext(StableRefsContext);
  if (!refs) throw new Error('useStableRefsContext must be used within StableRefsContext.Provider');
  return refs;
}

/** A market card as the cell of a recycled list. */
export const MarketCardCell = memo(function MarketCardCell({
  item,
  index,
}: {
  item: UnifiedEvent;
  index: number;
}) {
  const { onEventPressRef, onOutcomePressRef } = useStableRefsContext();
  const onPress = useCallback<OnEventPress>((event) => onEventPressRef.current?.(event), [onEventPressRef]);
  const onOutcomePress = useCallback<OnOutcomePress>(
    (event, outcome) => onOutcomePressRef.current?.(event, outcome),
    [onOutcomePressRef],
  );
  return <CompactMarketCard event={item} index={index} onPress={onPress} onOutcomePress={onOutcomePress} />;
});
