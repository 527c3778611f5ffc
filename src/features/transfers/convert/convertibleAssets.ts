import { ARBITRUM_CHAIN_KEY } from '@/core/chains/walletOnlyChains';
import { APP_CHAIN } from '@/core/sdk/chains';
import { CONVERT_MIN_USD, chainIdMap, chainNames } from '@/features/deposit/entry/depositDestinations';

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

/** "unsupported-route": the bridge has no way to cash for it. */
export type ConvertBlockedReason = 'below-minimum' | 'unsupported-route';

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

/** Tells which of the wallet's tokens can become cash, and which can't yet. */
export function selectConvertibleAssets<Token extends WalletToken>({
  tokens,
  unsupportedReasons,
  isPredictionCash,
}: {
  tokens: readonly Token[];
  /** By asset key. They count whatever the asset is worth. */
  unsupportedReasons: Readonly<Record<string, ConvertBlockedReason | undefined>>;
  isPredictionCash: (token: Token) => boolean;
}): ConvertibleAssets {
  const ready: ConvertibleAsset[] = [];
  const blocked: BlockedAsset[] = [];
  for (const token of tokens) {
    const asset = isPredictionCash(token) ? undefined : toConvertibleAsset(token);
    if (!asset) continue;
    const reason =
      unsupportedReasons[asset.assetKey] ??
      (asset.valueUsd !== undefined && asset.valueUsd < CONVERT_MIN_USD ? 'below-minimum' : undefined);
    if (reason) blocked.push({ asset, reason });
    else ready.push(asset);
  }
  return {
    ready: ready.sort((a, b) => worthOf(b) - worthOf(a)),
    blocked: blocked.sort((a, b) => worthOf(b.asset) - worthOf(a.asset)),
    readyTotalUsd: Math.round(ready.reduce((sum, asset) => sum + worthOf(asset), 0) * 100) / 100,
  };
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
