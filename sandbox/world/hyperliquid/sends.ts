import type { Sandbox } from '../../sandbox.ts';
import type { TypedData } from '../money/signatures.ts';
import { type Account, isUnified, type Ledger } from './accounts.ts';
import { text } from './amounts.ts';
import { freeIn } from './balances.ts';
import { USDC_TOKEN } from './markets.ts';
import { ownerTypedData } from './signing.ts';

/** What services have an owner sign, so that dollars leave the exchange. */
interface Send {
  destination: string;
  amount: bigint;
  nonce: number;
}

/** Unified accounts send out of spot alone, and others out of the place that has enough. */
export function sourceOf(sandbox: Sandbox, account: Account, amount: bigint): Ledger {
  const covers = (ledger: Ledger) => freeIn(sandbox, account, ledger) >= amount;
  return !isUnified(account) && covers('') && !covers('spot') ? '' : 'spot';
}

export const assetSend = (sourceDex: Ledger, { destination, amount, nonce }: Send): TypedData =>
  ownerTypedData('sendAsset', {
    destination,
    sourceDex,
    destinationDex: 'spot',
    token: USDC_TOKEN,
    amount: text(amount),
    fromSubAccount: '',
    nonce,
  });

/** The older action, which knows the perps balance alone, and no unified account. */
export const dollarSend = ({ destination, amount, nonce }: Send): TypedData =>
  ownerTypedData('usdSend', { destination, amount: text(amount), time: nonce });
