import { base58 } from '@scure/base';
import { formatUnits, hexToBytes } from 'viem';
import { profileOf } from '../../identity/profiles.ts';
import { personById } from '../../people.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { addressesOf as walletAddresses } from '../../wallets/wallets.ts';
import { digest, Refusal } from '../api.ts';
import {
  type ChainKey,
  findToken,
  LISTED_TOKENS,
  type ListedToken,
  PREDICTION_CASH,
} from '../tokens/catalogue.ts';

/** What people hold on each chain, and what the backend did there for them. */

/** Everybody begins with a little of everything. */
const STARTING: readonly [chain: ChainKey, symbol: string, amount: string][] = [
  ['solana', 'SOL', '2500000000'],
  ['solana', 'USDC', '250000000'],
  ['solana', 'BONK', '120000000000'],
  ['base', 'ETH', '20000000000000000'],
  ['base', 'USDC', '120000000'],
  ['bsc', 'BNB', '150000000000000000'],
  ['bsc', 'USDT', '40000000000000000000'],
  ['polygon', 'pUSD', '75000000'],
  ['robinhood', 'ETH', '10000000000000000'],
];

type Balances = Map<ListedToken, bigint>;

const ledger = defineState(() => new Map<string, Balances>());

export function holdingsOf(sandbox: Sandbox, personId: string): Balances {
  const known = ledger(sandbox).get(personId);
  if (known) return known;
  const balances: Balances = new Map();
  for (const [chain, symbol, amount] of STARTING) {
    const token = LISTED_TOKENS.find((listed) => listed.chainID === chain && listed.symbol === symbol);
    if (token) balances.set(token, BigInt(amount));
  }
  ledger(sandbox).set(personId, balances);
  return balances;
}

export function credit(sandbox: Sandbox, personId: string, token: ListedToken, amount: bigint): void {
  const balances = holdingsOf(sandbox, personId);
  balances.set(token, (balances.get(token) ?? 0n) + amount);
}

/** Takes an amount away; refused when there is less. */
export function debit(sandbox: Sandbox, personId: string, token: ListedToken, amount: bigint): void {
  needFunds(sandbox, personId, token, amount);
  credit(sandbox, personId, token, -amount);
}

export function needFunds(sandbox: Sandbox, personId: string, token: ListedToken, amount: bigint): void {
  const held = holdingsOf(sandbox, personId).get(token) ?? 0n;
  if (held >= amount) return;
  const message = `Not enough ${token.symbol}: ${formatUnits(held, token.decimals)} available.`;
  throw new Refusal(422, 'INSUFFICIENT_BALANCE', message);
}

/** The token behind a chain asset of a request. */
export function tokenOfAsset(asset: unknown): ListedToken {
  const { chain, kind, address } = (asset ?? {}) as Record<string, string | undefined>;
  const token =
    kind === 'native'
      ? LISTED_TOKENS.find((listed) => listed.chainID === chain && listed.is_native)
      : undefined;
  const found = token ?? findToken(chain ?? '', address);
  if (!found) throw new Refusal(422, 'ASSET_NOT_SUPPORTED', 'This asset is not supported.');
  return found;
}

export const assetOf = (token: ListedToken) =>
  token.is_native
    ? { chain: token.chainID, kind: 'native' as const }
    : { chain: token.chainID, kind: 'token' as const, address: token.address };

export const assetKeyOf = (token: ListedToken): string =>
  token.is_native ? `${token.chainID}:native` : `${token.chainID}:token:${token.address}`;

/** The token that holds people's cash for bets. */
export function predictionCash(): ListedToken {
  const token = findToken('polygon', PREDICTION_CASH);
  if (!token) throw new Error('Prediction cash is not listed');
  return token;
}

/** The addresses of a person: their own wallets, once they have some, and their wallet on the venue. */
export function addressesOf(sandbox: Sandbox, personId: string) {
  const own = walletAddresses(sandbox, personId);
  const person = personById(sandbox, personId);
  const venue = person && profileOf(sandbox, person).polymarketProxyAddress;
  return {
    evm: own?.evm ?? `0x${digest('wallet', personId).slice(0, 40)}`,
    solana: own?.solana ?? solanaAddress('wallet', personId),
    /** It holds the cash for bets. */
    venue: typeof venue === 'string' ? venue : `0x${digest('venue', personId).slice(0, 40)}`,
  };
}

/** An address on Solana that follows from the texts. */
export const solanaAddress = (...seed: string[]): string =>
  base58.encode(hexToBytes(`0x${digest('solana', ...seed)}`));

/** A hash as the chain's explorers show it. */
export function transactionHash(chain: string, ...seed: unknown[]): string {
  if (chain !== 'solana') return `0x${digest(chain, ...seed)}`;
  return base58.encode(hexToBytes(`0x${digest('a', ...seed)}${digest('b', ...seed)}`));
}
