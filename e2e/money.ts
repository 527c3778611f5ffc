import type { Sandbox } from '../sandbox/sandbox.ts';
import type { FundedPerson } from '../sandbox/testing/readyPerson.ts';
import { balanceOf } from '../sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '../sandbox/world/chains/tokens.ts';
import { cashOf } from '../sandbox/world/money/pockets.ts';

/** The bridge takes six seconds, and some things are heard of only with the next read. */
export const ARRIVAL = { timeout: 45_000 };

/** What somebody has, in dollars: cash on both venues, and USDC in the own wallets. */
export function moneyOf(sandbox: Sandbox, { id, evm, solana }: FundedPerson) {
  const { polymarket, hyperliquid } = cashOf(sandbox, id);
  const held = (chain: 'base' | 'solana', holder: string) =>
    balanceOf(sandbox, chain, holder, tokenBySymbol(chain, 'USDC').asset);
  return {
    polymarket: Number(polymarket.total) / 1e6,
    hyperliquid: Number(hyperliquid.total) / 1e6,
    base: Number(held('base', evm)) / 1e6,
    solana: Number(held('solana', solana)) / 1e6,
  };
}
