import { router } from 'expo-router';
import { openHistoryDetails } from '@/features/positions/history/details/historyDetails';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import { openPositionMarket } from '@/frame/routes/openMarket';
import { getHistoryShare } from './shareHistory';

interface HistoryOpening {
  /** Of a linked account. */
  accountLabel?: string;
  onOpenHyperliquidEvent?: (eventId: string, outcomeId: number) => void;
}

/** Shows a line of the history in full, with the ways on from there. */
export function openHistoryEntry(entry: HistoryEntry, { accountLabel, ...places }: HistoryOpening): void {
  void openHistoryDetails({
    item: entry,
    accountLabel,
    onViewMarket: getMarketOpening(entry, places),
    onShare: getHistoryShare(entry),
  }).catch(() => undefined);
}

/** None for a combo, which has no market of its own. */
export function getMarketOpening(
  { source, outcome }: HistoryEntry,
  { onOpenHyperliquidEvent }: Omit<HistoryOpening, 'accountLabel'> = {},
): (() => void) | undefined {
  if (source._platform === 'hyperliquid') {
    const { display, outcomeSide } = source.data.kind === 'fill' ? source.data.fill : source.data.order;
    const { eventId, outcomeId } = display;
    if (onOpenHyperliquidEvent) return () => onOpenHyperliquidEvent(eventId, outcomeId);
    const market = { platform: 'hyperliquid', eventSlug: eventId, hip4OutcomeId: outcomeId };
    return () => void openPositionMarket({ ...market, hip4OutcomeSide: outcomeSide });
  }
  const { slug, eventSlug, conditionId } = source.data;
  const key = slug || eventSlug || (conditionId && `polymarket:${conditionId}`);
  if (source._polymarketType === 'combos' || !key) return undefined;
  return () =>
    router.push({
      pathname: '/prediction/[slug]',
      params: { slug: key, edgeConditionId: conditionId, edgeOutcomeLabel: outcome },
    });
}
