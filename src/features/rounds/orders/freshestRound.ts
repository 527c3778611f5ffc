import { joinLiveRound } from '@/core/rounds/mergeRounds';
import type { UpOrDownMarket } from '@/core/rounds/round';
import { type UpOrDownStore, useUpOrDownStore } from '@/core/rounds/roundStore';

type LiveRounds = Pick<UpOrDownStore, 'isWebSocketConnected' | 'markets'>;

/** A round as it stands now, given its own record. Only while the live channel is up does its copy count. */
export function getFreshestRound(
  record: UpOrDownMarket,
  { isWebSocketConnected, markets }: LiveRounds = useUpOrDownStore.getState(),
): UpOrDownMarket {
  return joinLiveRound(record, isWebSocketConnected ? markets[record.slug] : undefined);
}
