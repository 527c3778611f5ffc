import { Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { accountOfPerson, deposit } from '../hyperliquid/accounts.ts';
import { fromMicro, toMicro } from '../hyperliquid/amounts.ts';
import { gatherPredictionCash, predictionCashOf } from '../hyperliquid/balances.ts';
import { catchUp } from '../hyperliquid/orders.ts';
import { venueCashOf } from '../venue/venueAccount.ts';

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

/** `usable` is what resting orders leave of the total, and `free` what running purchases leave of that. */
export function cashOf(sandbox: Sandbox, personId: string) {
  const read = (pocket: PocketName, usable: bigint, inOrders = 0n) => {
    const claimed = reserved(sandbox).get(`${personId}/${pocket}`) ?? 0n;
    const free = usable > claimed ? usable - claimed : 0n;
    return { pocket, total: usable + inOrders, usable, held: claimed + inOrders, free };
  };
  const { free, held } = predictionCashOf(sandbox, catchUp(sandbox, accountOfPerson(sandbox, personId)));
  const venue = venueCashOf(sandbox, personId);
  return {
    polymarket: read('polymarket_managed_pusd', venue.free, venue.inOrders),
    hyperliquid: read('hyperliquid_owner_usdc', toMicro(free), toMicro(held)),
  };
}

export function payIntoHyperliquid(sandbox: Sandbox, personId: string, micro: bigint): void {
  deposit(accountOfPerson(sandbox, personId), 'spot', fromMicro(micro));
}

/** Refused when there is less. */
export function takeFromHyperliquid(sandbox: Sandbox, personId: string, micro: bigint): void {
  const account = accountOfPerson(sandbox, personId);
  if (!gatherPredictionCash(sandbox, account, fromMicro(micro))) {
    throw new Refusal(422, 'INSUFFICIENT_CASH', 'There is not enough cash on Hyperliquid.');
  }
  account.usdc.spot -= fromMicro(micro);
}

export type PocketName = 'polymarket_managed_pusd' | 'hyperliquid_owner_usdc';

export function reserve(sandbox: Sandbox, personId: string, pocket: PocketName, amount: bigint): void {
  const key = `${personId}/${pocket}`;
  const held = (reserved(sandbox).get(key) ?? 0n) + amount;
  reserved(sandbox).set(key, held > 0n ? held : 0n);
}
