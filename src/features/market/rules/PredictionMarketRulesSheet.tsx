/*
 * Renders the opener's payload at once and renders it again, merged with the venue's record, when
 * the query answers. The value from useMinute goes into the merge as the time by which the closing
 * label is chosen.
 */
import { useMinute } from '@/core/markets/useMinute';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { MarketRulesSheetBody } from './MarketRulesSheetBody';
import { mergeVenueRules, useVenueMarket } from './venueRules';

/** How a market is decided: at once from what the page knows, then from the venue's own record. */
export function PredictionMarketRulesSheet({ onClose, scrollRef }: SheetControls) {
  const payload = useSheetPayload(SHEET_IDS.PREDICTION_MARKET_RULES);
  const { data: market, isLoading, isError, refetch } = useVenueMarket(payload?.conditionId);
  const now = useMinute();
  // Stands below the hooks because React needs the same hooks in the same order on each render.
  if (!payload) return null;
  return (
    <MarketRulesSheetBody
      payload={mergeVenueRules(payload, market, now)}
      loading={isLoading}
      onRetry={isError ? () => void refetch() : undefined}
      onClose={onClose}
      scrollRef={scrollRef}
    />
  );
}
