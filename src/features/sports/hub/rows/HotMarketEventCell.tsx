import type { SportsHotEvent } from '@/core/sports/data/sportsViews';
import { CompactMarketCard } from '@/features/cards/CompactMarketCard';
import { useSportsHubActions } from '../hubContext';
import { getHotMarketCard } from '../list/hotEvents';

export function HotMarketEventCell({ event }: { event: SportsHotEvent }) {
  const { onHotEventPress } = useSportsHubActions();
  const card = getHotMarketCard(event);
  return card && <CompactMarketCard event={card} index={0} onPress={() => onHotEventPress(event)} />;
}
