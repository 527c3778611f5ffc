import { holdingsOf, predictionCash } from '../../backend/chains/holdings.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';

/** What a person has on Hyperliquid: the second pocket of their cash for predictions. */
export interface HyperliquidAccount {
  /** USDC with 6 decimals. */
  usdc: bigint;
  /** Shares by side coin ("#1010"), with 6 decimals. */
  shares: Map<string, bigint>;
  /** Addresses that may sign orders, in lower case. */
  agents: Set<string>;
}

const accounts = defineState(() => new Map<string, HyperliquidAccount>());

export function hyperliquidAccountOf(sandbox: Sandbox, personId: string): HyperliquidAccount {
  const known = accounts(sandbox).get(personId);
  if (known) return known;
  const fresh = { usdc: 40_000_000n, shares: new Map<string, bigint>(), agents: new Set<string>() };
  accounts(sandbox).set(personId, fresh);
  return fresh;
}

export const MICRO = 1_000_000n;

/** An amount with 6 decimals as text, without needless zeros. */
export function decimalText(micro: bigint): string {
  const fraction = (micro % MICRO).toString().padStart(6, '0').replace(/0+$/, '');
  return fraction ? `${micro / MICRO}.${fraction}` : String(micro / MICRO);
}

/** A decimal text as millionths, or nothing when it is no amount. */
export function microOf(value: unknown): bigint | undefined {
  const [, whole = '', fraction = ''] = /^(\d+)(?:\.(\d{1,6})0*)?$/.exec(String(value)) ?? [];
  return whole ? BigInt(whole) * MICRO + BigInt(fraction.padEnd(6, '0')) : undefined;
}

/** Money that running purchases will take, by person and pocket. */
export const reserved = defineState(() => new Map<string, bigint>());

export function cashOf(sandbox: Sandbox, personId: string) {
  const read = (pocket: PocketName, total: bigint) => {
    const held = reserved(sandbox).get(`${personId}/${pocket}`) ?? 0n;
    return { pocket, total, held, free: total > held ? total - held : 0n };
  };
  return {
    polymarket: read('polymarket_managed_pusd', holdingsOf(sandbox, personId).get(predictionCash()) ?? 0n),
    hyperliquid: read('hyperliquid_owner_usdc', hyperliquidAccountOf(sandbox, personId).usdc),
  };
}

export type PocketName = 'polymarket_managed_pusd' | 'hyperliquid_owner_usdc';

export function reserve(sandbox: Sandbox, personId: string, pocket: PocketName, amount: bigint): void {
  const key = `${personId}/${pocket}`;
  const held = (reserved(sandbox).get(key) ?? 0n) + amount;
  reserved(sandbox).set(key, held > 0n ? held : 0n);
}
