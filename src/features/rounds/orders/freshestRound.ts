import type { UpOrDownMarket } from '../catalog/round';
import { type UpOrDownStore, useUpOrDownStore } from '../catalog/roundStore';

type LiveRounds = Pick<UpOrDownStore, 'isWebSocketConnected' | 'markets'>;

/**
 * A round as it stands now, given its own record. While the live channel is up, its copy is newer; what that lacks,
 * such as the tick size, comes from the record.
 */
export function getFreshestRound(
  record: UpOrDownMarket,
  { isWebSocketConnected, markets }: LiveRounds = useUpOrDownStore.getState(),
): UpOrDownMarket {
  return isWebSocketConnected ? { ...record, ...markets[record.slug] } : record;
}
