import * as v from 'valibot';
import { normalizeNumber, type PerpsSide } from '../perps/values';
import { MAIN_DEX_KEY } from './names';

/** An order that the exchange fills in slices over time. */
export interface NormalizedTwapState {
  id: string;
  twapId: number;
  coin: string;
  /** Absent on the main dex. */
  dex?: string;
  side: PerpsSide;
  reduceOnly: boolean;
  randomize: boolean;
  totalSize: number;
  executedSize: number;
  executedNotional: number;
  durationMinutes: number;
  startedAt: number;
  status: 'running' | 'completed';
}

const TwapTuple = v.strictTuple([v.number(), v.record(v.string(), v.unknown())]);

export const isTwapTuple = (entry: unknown) => v.is(TwapTuple, entry);

/** Entries without a coin or a size are left out. */
export function normalizeTwapStates(states: unknown, dexName?: string): NormalizedTwapState[] {
  if (!Array.isArray(states)) return [];
  const dex = dexName?.trim() || undefined;
  return states.filter(isTwapTuple).flatMap(([twapId, state]): NormalizedTwapState | [] => {
    const read = (field: string) => normalizeNumber(state[field]) ?? 0;
    const { coin } = state;
    if (typeof coin !== 'string' || !coin || read('sz') <= 0) return [];
    return {
      id: `${dex ?? MAIN_DEX_KEY}:${coin}:${twapId}`,
      twapId,
      coin,
      dex,
      side: state.side === 'A' ? 'short' : 'long',
      reduceOnly: state.reduceOnly === true,
      randomize: state.randomize === true,
      totalSize: read('sz'),
      executedSize: read('executedSz'),
      executedNotional: read('executedNtl'),
      durationMinutes: read('minutes'),
      startedAt: read('timestamp'),
      status: read('executedSz') >= read('sz') ? 'completed' : 'running',
    };
  });
}
