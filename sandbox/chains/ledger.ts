import { defineState, type Sandbox } from '../sandbox.ts';
import { openAccount } from './faucet.ts';

/** Every simulated chain. Nothing is traded on Arbitrum, so the backend's token data does not know it. */
export type ChainName = 'solana' | 'bsc' | 'base' | 'polygon' | 'robinhood' | 'arbitrum';

/** A coin or token on one chain: "native", a contract or a mint. */
export type AssetName = 'native' | (string & {});

/**
 * What all chains remember: who has how much of what, and whatever else programs and contracts keep. It is plain
 * data in two maps, so that a transaction that fails half-way leaves nothing behind.
 */
const state = defineState(() => ({
  balances: new Map<string, bigint>(),
  storage: new Map<string, string>(),
}));

/** Addresses that differ only in letter case are one, on every chain but Solana. */
const spell = (chain: ChainName, name: string) => (chain === 'solana' ? name : name.toLowerCase());

const slot = (chain: ChainName, owner: string, asset: AssetName) =>
  `${chain}/${spell(chain, owner)}/${spell(chain, asset)}`;

export function balanceOf(
  sandbox: Sandbox,
  chain: ChainName,
  owner: string,
  asset: AssetName = 'native',
): bigint {
  openAccount(sandbox, owner);
  return state(sandbox).balances.get(slot(chain, owner, asset)) ?? 0n;
}

/** Makes money out of nothing; a negative amount destroys it. Below zero there is nothing. */
export function mint(
  sandbox: Sandbox,
  chain: ChainName,
  owner: string,
  asset: AssetName,
  amount: bigint,
): void {
  const balance = balanceOf(sandbox, chain, owner, asset) + amount;
  if (balance < 0n) throw new Error(`${owner} has too little of ${asset} on ${chain}`);
  state(sandbox).balances.set(slot(chain, owner, asset), balance);
}

/** Moves money; false, and nothing moved, when there is too little. */
export function transfer(
  sandbox: Sandbox,
  move: { chain: ChainName; asset: AssetName; from: string; to: string; amount: bigint },
): boolean {
  const { chain, asset, from, to, amount } = move;
  if (amount < 0n || balanceOf(sandbox, chain, from, asset) < amount) return false;
  mint(sandbox, chain, from, asset, -amount);
  mint(sandbox, chain, to, asset, amount);
  return true;
}

/** What contracts and programs keep between transactions, by a name of their own choice. */
export const storageOf = (sandbox: Sandbox): Map<string, string> => state(sandbox).storage;

/** Runs one transaction: when it throws, every balance and all storage are as they were before. */
export function atomically<Result>(sandbox: Sandbox, run: () => Result): Result {
  const held = state(sandbox);
  const before = { balances: new Map(held.balances), storage: new Map(held.storage) };
  try {
    return run();
  } catch (error) {
    restore(held.balances, before.balances);
    restore(held.storage, before.storage);
    throw error;
  }
}

/** What would come of it, without anything having happened. */
export function rehearse<Result>(sandbox: Sandbox, run: () => Result): Result {
  let outcome: { result: Result } | undefined;
  const undo = new Error('Rehearsed');
  try {
    atomically(sandbox, () => {
      outcome = { result: run() };
      throw undo;
    });
  } catch (error) {
    if (error !== undo) throw error;
  }
  if (!outcome) throw undo;
  return outcome.result;
}

function restore<Value>(live: Map<string, Value>, before: Map<string, Value>): void {
  live.clear();
  for (const [key, value] of before) live.set(key, value);
}
