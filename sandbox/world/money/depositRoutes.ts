/*
 * Lays out a fixed table of ways to pay into two balances, and derives receiving addresses. The
 * table is built once, as the module loads: routeOf turns a listed token into the fields both
 * destinations share, and cashRoute or spotRoute spreads its own choices over them. Tron and
 * Bitcoin are written out in fromElsewhere, without a token. receivingAddress reads nothing from
 * the table: the same family and seed give the same address.
 */
import { createHash } from 'node:crypto';
import { bech32, createBase58check } from '@scure/base';
import { hexToBytes } from 'viem';
import { digest } from '../../api.ts';
import { CHAINS, LISTED_TOKENS, type ListedToken, PREDICTION_CASH } from '../tokens/catalogue.ts';
import { solanaAddress } from './holdings.ts';

/** One way to send an asset to one of a person's balances. */
export interface DepositRoute {
  /** Cash on the prediction venue, or the person's own wallet. */
  destination: 'polymarket' | 'crypto';
  kind: 'cash' | 'position';
  symbol: string;
  name: string;
  logoURI: string;
  /** Unique within its destination. */
  networkKey: string;
  networkName: string;
  chainId: string;
  provider: 'native-wallet' | 'polymarket-bridge' | 'polymarket-direct' | 'relay-deposit-address';
  addressFamily: 'evm' | 'svm' | 'btc' | 'tron';
  decimals: number;
  tokenContract?: string;
  /** An address is given out for one exact amount only. */
  requiresAmount: boolean;
  minAmountUsd?: string;
  maxAmountUsd?: string;
  /** What is sent, as the simulated chains know it. Bitcoin and Tron are not simulated. */
  token?: ListedToken;
}

/** The money goes straight to an account of the person's own, and nobody watches it on its way. */
export const isDirect = ({ provider }: DepositRoute): boolean =>
  provider === 'native-wallet' || provider === 'polymarket-direct';

/**
 * Native-wallet routes leave this out and so carry no limits.
 */
const WATCHED = { provider: 'relay-deposit-address', minAmountUsd: '1', maxAmountUsd: '50000' } as const;

/**
 * networkKey joins chain and symbol, as in solana-usdc. cashRoute compares against such keys, so
 * their format can't change here alone.
 */
function routeOf(token: ListedToken) {
  const { chainID, symbol, name, logoURI, decimals, address } = token;
  return {
    symbol,
    name,
    logoURI,
    networkKey: `${chainID}-${symbol.toLowerCase()}`,
    networkName: CHAINS[chainID].name,
    chainId: String(CHAINS[chainID].relayId),
    addressFamily: chainID === 'solana' ? 'svm' : 'evm',
    decimals,
    ...(!token.is_native && { tokenContract: address }),
    requiresAmount: false,
    token,
  } as const;
}

function cashRoute(token: ListedToken): DepositRoute {
  const route = { ...routeOf(token), ...WATCHED, destination: 'polymarket', kind: 'cash' } as const;
  if (token.address === PREDICTION_CASH) return { ...route, provider: 'polymarket-direct' };
  if (route.networkKey === 'solana-usdc') return { ...route, provider: 'polymarket-bridge' };
  // The relay provider and the upper limit of 50000 stay; the minimum rises from 1 to 10.
  if (route.networkKey === 'bsc-usdt') return { ...route, requiresAmount: true, minAmountUsd: '10' };
  return route;
}

/**
 * Decides both which tokens can become cash for bets and whether a wallet deposit is cash or a
 * position.
 */
const isMoney = (token: ListedToken) => token.is_native || token.categories.includes('stablecoin');

const spotRoute = (token: ListedToken): DepositRoute => ({
  ...routeOf(token),
  destination: 'crypto',
  kind: isMoney(token) ? 'cash' : 'position',
  provider: 'native-wallet',
});

const fromElsewhere = (destination: DepositRoute['destination']): DepositRoute[] => [
  {
    ...WATCHED,
    destination,
    kind: 'cash',
    symbol: 'USDT',
    name: 'Tether USD',
    logoURI: 'http://localhost:8787/art/coin/USDT.svg',
    networkKey: 'tron-usdt',
    networkName: 'Tron',
    chainId: '728126428',
    addressFamily: 'tron',
    decimals: 6,
    tokenContract: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
    requiresAmount: false,
  },
  {
    ...WATCHED,
    destination,
    kind: 'cash',
    symbol: 'BTC',
    name: 'Bitcoin',
    logoURI: 'http://localhost:8787/art/coin/BTC.svg',
    networkKey: 'bitcoin-btc',
    networkName: 'Bitcoin',
    chainId: '8253038',
    addressFamily: 'btc',
    decimals: 8,
    requiresAmount: false,
  },
];

/**
 * Prediction cash gets no wallet route, since holdings keep it at the person's venue address.
 * Money on chains other than robinhood otherwise appears once per destination under the same
 * networkKey, so a lookup needs both.
 */
export const DEPOSIT_ROUTES: readonly DepositRoute[] = [
  ...LISTED_TOKENS.filter((token) => token.chainID !== 'robinhood' && isMoney(token)).map(cashRoute),
  ...fromElsewhere('polymarket'),
  ...LISTED_TOKENS.filter(({ address }) => address !== PREDICTION_CASH).map(spotRoute),
  ...fromElsewhere('crypto'),
];

const sha256 = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest();

/** A well-formed address that follows from the text. */
export function receivingAddress(family: DepositRoute['addressFamily'], seed: string): string {
  if (family === 'svm') return solanaAddress('deposit', seed);
  // 40 hex digits are 20 bytes, the length that EVM, Tron and this kind of Bitcoin address share.
  const hash = digest('deposit', seed).slice(0, 40);
  if (family === 'evm') return `0x${hash}`;
  if (family === 'tron') return createBase58check(sha256).encode(hexToBytes(`0x41${hash}`));
  // The 0 is the witness version, already a 5-bit word, so it stays out of toWords. The 20 bytes
  // become 32 words, 33 with the version.
  return bech32.encode('bc', [0, ...bech32.toWords(hexToBytes(`0x${hash}`))]);
}
