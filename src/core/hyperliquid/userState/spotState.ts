import * as v from 'valibot';
import { numberOrZero } from '@/core/markets/numbers';
import { FilledText, maybe, orNull } from '@/core/schemas';
import { FigureText } from '../answers';
import { HYPERLIQUID_FUNDING_ASSET } from '../cash/cashState';
import { type Hip4OutcomeIdentity, parseHip4SpotBalanceCoin } from '../outcomes/codec';
import { normalizeUserAddress } from './names';

const Balance = v.object({
  coin: FilledText,
  total: FigureText,
  hold: FigureText,
  /** What was paid for it. */
  entryNtl: maybe(v.string()),
  token: maybe(v.number()),
});

const isCash = ({ coin }: v.InferOutput<typeof Balance>) => coin.toUpperCase() === HYPERLIQUID_FUNDING_ASSET;

export const SpotClearinghouseState = v.object({
  balances: v.pipe(
    v.array(orNull(Balance)),
    // A damaged record costs its own coin only, unless it may have been the cash: that would look like none.
    v.check((balances) => !balances.includes(null) || balances.some((balance) => balance && isCash(balance))),
    v.transform((balances) => balances.filter((balance) => balance !== null)),
  ),
});

export type SpotClearinghouseState = v.InferOutput<typeof SpotClearinghouseState>;

/** A balance as plain numbers. What the exchange does not tell is NaN. */
export interface SpotBalance {
  coin: string;
  total: number;
  hold: number;
  entryNtl: number;
  token?: number;
}

/** Every number is finite. For showing only: amounts to sign are taken from the texts of `spotState`. */
export interface SpotBalanceEntry extends SpotBalance {
  /** Negative when more is held than owned. */
  available: number;
}

type Hip4BalanceEntry = SpotBalanceEntry & Omit<Hip4OutcomeIdentity, 'coin' | 'tokenName'>;
type SettledHip4BalanceEntry = SpotBalanceEntry & { outcomeId: number };

/** One user's spot balances. Every snapshot or push replaces the record whole. */
export interface UserSpotState {
  user: string;
  spotState: SpotClearinghouseState;
  /** By upper-case coin, without outcome shares. */
  balancesByCoin: Record<string, SpotBalanceEntry>;
  hip4BalancesByEncoding: Record<string, Hip4BalanceEntry>;
  settledHip4BalancesByOutcome: Record<string, SettledHip4BalanceEntry>;
  updatedAt: number;
}

export function toSpotBalance(balance: SpotClearinghouseState['balances'][number]): SpotBalance {
  return {
    coin: balance.coin,
    total: Number(balance.total),
    hold: Number(balance.hold),
    entryNtl: Number(balance.entryNtl),
    ...(balance.token !== undefined && { token: balance.token }),
  };
}

export function toSpotBalances(spotState: SpotClearinghouseState): SpotBalance[] {
  return spotState.balances.map(toSpotBalance);
}

export function toSpotBalanceEntry(balance: SpotBalance): SpotBalanceEntry {
  const total = numberOrZero(balance.total);
  const hold = numberOrZero(balance.hold);
  return { ...balance, total, hold, available: total - hold, entryNtl: numberOrZero(balance.entryNtl) };
}

export function createUserSpotState({
  user,
  spotState,
  updatedAt = Date.now(),
}: {
  user: string;
  spotState: SpotClearinghouseState;
  updatedAt?: number;
}): UserSpotState {
  const state: UserSpotState = {
    user: normalizeUserAddress(user),
    spotState,
    balancesByCoin: {},
    hip4BalancesByEncoding: {},
    settledHip4BalancesByOutcome: {},
    updatedAt,
  };
  for (const entry of toSpotBalances(spotState).map(toSpotBalanceEntry)) {
    const share = parseHip4SpotBalanceCoin(entry.coin);
    if (!share) {
      state.balancesByCoin[entry.coin.toUpperCase()] = entry;
    } else if (share.kind === 'settled') {
      state.settledHip4BalancesByOutcome[share.outcomeId] = { ...entry, outcomeId: share.outcomeId };
    } else {
      const { coin: _bookCoin, tokenName: _tokenName, ...identity } = share.outcome;
      state.hip4BalancesByEncoding[identity.encoding] = { ...entry, ...identity };
    }
  }
  return state;
}

export function selectSpotClearinghouseState(spot?: UserSpotState): SpotClearinghouseState | undefined {
  return spot?.spotState;
}
