import * as v from 'valibot';
import { maybe } from '@/core/schemas';
import { FigureText } from '../answers';
import {
  MAIN_DEX_KEY,
  normalizeDexName,
  normalizeRequestedDexNames,
  normalizeUserAddress,
  ownRecord,
} from './names';

const MarginSummary = v.object({ accountValue: FigureText, totalMarginUsed: FigureText });

/** An account on one dex. It is read whole or not at all: a part of it would tell of less money than there is. */
export const ClearinghouseState = v.pipe(
  v.object({
    marginSummary: maybe(MarginSummary),
    crossMarginSummary: maybe(MarginSummary),
    withdrawable: FigureText,
    assetPositions: v.array(v.object({ position: v.object({ szi: FigureText }) })),
  }),
  v.check(({ marginSummary, crossMarginSummary }) => Boolean(marginSummary ?? crossMarginSummary)),
);

export type ClearinghouseState = v.InferOutput<typeof ClearinghouseState>;

/** One user's margin and positions on every dex that we have heard of. */
export interface UserPerpsState {
  user: string;
  /** Without the main dex. */
  dexNames: string[];
  statesByDex: Record<string, ClearinghouseState>;
  updatedAt: number;
}

/** A dex's new state replaces its old one whole; dexes that are not mentioned keep theirs. */
export function createUserPerpsState({
  user,
  requestedDexNames = [],
  dexStates,
  previousState,
  updatedAt = Date.now(),
}: {
  user: string;
  requestedDexNames?: readonly string[];
  dexStates: readonly { dex: string; state: ClearinghouseState }[];
  previousState?: UserPerpsState;
  updatedAt?: number;
}): UserPerpsState {
  const previous = ownRecord(user, previousState);
  const updated = Object.fromEntries(dexStates.map(({ dex, state }) => [normalizeDexName(dex), state]));
  return {
    user: normalizeUserAddress(user),
    dexNames: normalizeRequestedDexNames([
      ...(previous?.dexNames ?? []),
      ...requestedDexNames,
      ...Object.keys(updated),
    ]),
    statesByDex: { ...previous?.statesByDex, ...updated },
    updatedAt,
  };
}

export function selectMainClearinghouseState(perps?: UserPerpsState): ClearinghouseState | undefined {
  return perps?.statesByDex[MAIN_DEX_KEY];
}

/** The main dex's state, then those of the given dexes (or of all known ones). */
export function selectClearinghouseStateResponses(
  perps?: UserPerpsState,
  dexNames?: readonly string[],
): ClearinghouseState[] {
  if (!perps) return [];
  const dexes = [MAIN_DEX_KEY, ...normalizeRequestedDexNames(dexNames ?? perps.dexNames)];
  return dexes.flatMap((dex) => perps.statesByDex[dex] ?? []);
}

/** The main dex's margin with the positions of all the dexes. */
export function selectMergedClearinghouseState(
  perps?: UserPerpsState,
  dexNames?: readonly string[],
): ClearinghouseState | undefined {
  const main = selectMainClearinghouseState(perps);
  if (!main) return undefined;
  const states = selectClearinghouseStateResponses(perps, dexNames);
  return { ...main, assetPositions: states.flatMap((state) => state.assetPositions) };
}
