import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { ARBITRUM_CHAIN_KEY } from '@/core/chains/walletOnlyChains';
import { APP_CHAIN } from '@/core/sdk/chains';
import { CONVERT_MIN_USD, chainIdMap, chainNames } from '@/features/deposit/entry/depositDestinations';
import { convertSpendable } from './convertSpendable';

/** The chains whose tokens can be turned into cash. */
export const CONVERTIBLE_CHAINS: readonly string[] = [
  APP_CHAIN.SOLANA,
  APP_CHAIN.BSC,
  APP_CHAIN.BASE,
  APP_CHAIN.ROBINHOOD,
  APP_CHAIN.POLYGON,
  ARBITRUM_CHAIN_KEY,
];

/** A token in the person's wallet that can be turned into cash. */
export interface ConvertibleAsset {
  /** Its name among convertible assets only; prices and balances go by another key. */
  assetKey: string;
  /** As the portfolio gives it. */
  address: string;
  chainID: string;
  chainLabel: string;
  /** The chain's id at the Relay bridge. */
  relayChainId: number;
  symbol: string;
  name: string;
  logoURI?: string;
  decimals: number;
  /** In base units. */
  quantityRaw: string;
  /** In whole units, for display. */
  uiAmount: number;
  /** Missing when it has no price. */
  valueUsd?: number;
  isNative: boolean;
}

/** "unsupported-route": the bridge has no way to cash for it. "cash-out": the person's cash-out needs it. */
export type ConvertBlockedReason = 'below-minimum' | 'unsupported-route' | 'cash-out';

interface BlockedAsset {
  asset: ConvertibleAsset;
  reason: ConvertBlockedReason;
}

/** What is read of a portfolio row. */
export interface WalletToken {
  chainID: string;
  address: string;
  symbol: string;
  name: string;
  logoURI?: string;
  decimals: number;
  /** In base units. */
  balance: string;
  uiAmount: number;
  valueUsd?: number;
  is_native?: boolean;
}

export interface ConvertibleAssets {
  /** Both lists have the most valuable first. */
  ready: ConvertibleAsset[];
  blocked: BlockedAsset[];
  readyTotalUsd: number;
}

export const toAssetKey = (chain: string, address: string): string => `${chain}:${address}`.toLowerCase();

/** The name of the part that a cash-out needs. It is listed beside the rest. */
export const toKeptKey = (assetKey: string): string => `${assetKey}:kept`;

/** Tells which of the wallet's tokens can become cash, and which can't yet. */
export function selectConvertibleAssets<Token extends WalletToken>({
  tokens,
  unsupportedReasons,
  kept = {},
  isPredictionCash,
}: {
  tokens: readonly Token[];
  /** By asset key. They count whatever the asset is worth. */
  unsupportedReasons: Readonly<Record<string, ConvertBlockedReason | undefined>>;
  /** By asset key: what a cash-out needs of it, in base units. */
  kept?: Readonly<Record<string, bigint>>;
  isPredictionCash: (token: Token) => boolean;
}): ConvertibleAssets {
  const ready: ConvertibleAsset[] = [];
  const blocked: BlockedAsset[] = [];
  for (const token of tokens) {
    const held = isPredictionCash(token) ? undefined : toConvertibleAsset(token);
    if (!held) continue;
    const { asset, keptPart } = setAside(held, kept[held.assetKey]);
    if (keptPart) blocked.push({ asset: keptPart, reason: 'cash-out' });
    if (!asset) continue;
    const reason = unsupportedReasons[asset.assetKey] ?? (isTooLittle(asset) ? 'below-minimum' : undefined);
    if (reason) blocked.push({ asset, reason });
    else ready.push(asset);
  }
  return {
    ready: ready.sort((a, b) => worthOf(b) - worthOf(a)),
    blocked: blocked.sort((a, b) => worthOf(b.asset) - worthOf(a.asset)),
    readyTotalUsd: Math.round(ready.reduce((sum, asset) => sum + worthOf(asset), 0) * 100) / 100,
  };
}

/** What stays for fees can't be converted, so it doesn't count. */
function isTooLittle(asset: ConvertibleAsset): boolean {
  const { maxRaw, maxUiAmount } = convertSpendable(asset);
  const { valueUsd, uiAmount } = asset;
  if (maxRaw === '0') return true;
  return valueUsd !== undefined && (valueUsd * maxUiAmount) / uiAmount < CONVERT_MIN_USD;
}

function setAside(
  held: ConvertibleAsset,
  wanted = 0n,
): { asset?: ConvertibleAsset; keptPart?: ConvertibleAsset } {
  if (wanted === 0n) return { asset: held };
  const quantity = BigInt(held.quantityRaw);
  const keptPart = {
    ...takePart(held, wanted < quantity ? wanted : quantity),
    assetKey: toKeptKey(held.assetKey),
  };
  return { keptPart, asset: wanted < quantity ? takePart(held, quantity - wanted) : undefined };
}

/** The asset when the wallet holds this much of it, without what a cash-out needs. */
export function withHeld(asset: ConvertibleAsset, held: bigint, kept = 0n): ConvertibleAsset {
  return takePart(asset, held > kept ? held - kept : 0n);
}

function takePart(asset: ConvertibleAsset, part: bigint): ConvertibleAsset {
  const uiAmount = Number(formatRawAmount(part, asset.decimals));
  const valueUsd = asset.valueUsd === undefined ? undefined : (asset.valueUsd * uiAmount) / asset.uiAmount;
  return { ...asset, quantityRaw: String(part), uiAmount, valueUsd };
}

const worthOf = ({ valueUsd = 0 }: ConvertibleAsset) => valueUsd;

function toConvertibleAsset(token: WalletToken): ConvertibleAsset | undefined {
  const { address, symbol, name, logoURI, decimals, balance, uiAmount, valueUsd } = token;
  const chainID = token.chainID.toLowerCase();
  const relayChainId = chainIdMap[chainID];
  if (!CONVERTIBLE_CHAINS.includes(chainID) || relayChainId === undefined) return undefined;
  if (!(uiAmount > 0) || balance === '0') return undefined;
  return {
    assetKey: toAssetKey(chainID, address),
    address,
    chainID,
    chainLabel: chainNames[chainID] ?? chainID,
    relayChainId,
    symbol,
    name,
    logoURI,
    decimals,
    quantityRaw: balance,
    uiAmount,
    valueUsd: Number.isFinite(valueUsd) ? valueUsd : undefined,
    isNative: token.is_native === true,
  };
}
