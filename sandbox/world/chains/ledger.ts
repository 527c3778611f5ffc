import type { Sandbox } from '../../sandbox.ts';
import { openAccount } from './faucet.ts';
import { balanceSlot, ledgerState } from './ledgerState.ts';
import type { AssetName, ChainName } from './tokens.ts';

export function balanceOf(
  sandbox: Sandbox,
  chain: ChainName,
  owner: string,
  asset: AssetName = 'native',
): bigint {
  openAccount(sandbox, owner);
  return ledgerState(sandbox).balances.get(balanceSlot(chain, owner, asset)) ?? 0n;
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
  ledgerState(sandbox).balances.set(balanceSlot(chain, owner, asset), balance);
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
export const storageOf = (sandbox: Sandbox): Map<string, string> => ledgerState(sandbox).storage;

/** Runs one transaction: when it throws, every balance and all storage are as they were before. */
export function atomically<Result>(sandbox: Sandbox, run: () => Result): Result {
  const held = ledgerState(sandbox);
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
export function dryRun<Result>(sandbox: Sandbox, run: () => Result): Result {
  let outcome: { result: Result } | undefined;
  const undo = new Error('Dry run');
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
