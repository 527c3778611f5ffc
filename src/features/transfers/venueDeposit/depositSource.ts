import { RELAY_NATIVE_SOL, toRelaySolAddress } from '@/core/chains/nativeSol';
import { getWalletOnlyRelayTokenAddress } from '@/core/chains/walletOnlyChains';
import { APP_CHAIN } from '@/core/sdk/chains';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import {
  chainIdMap,
  HYPERLIQUID_USDC_PERPS_ADDRESS,
  POLYMARKET_PUSD_ADDRESS,
  platformDepositConfig,
} from '@/features/deposit/entry/depositDestinations';
import type { PredictionPlatform } from '@/features/deposit/entry/fundingTransferParams';
import type { RelayQuoteRequest } from '../relay/relayRecords';
import { describePayer } from '../withdraw/venueAccount';

/** What a deposit is paid with. */
export interface DepositToken {
  /** A chain's key, or "hyperliquid" or "polymarket" for what lies there. */
  chainID: string;
  address: string;
  symbol: string;
  decimals: number;
  isNative?: boolean;
}

/** The exchange's dollar can come into its prediction markets without the bridge. */
export const isHyperliquidUsdc = ({ chainID, symbol, address }: DepositToken): boolean =>
  (chainID === 'hyperliquid' && symbol.toUpperCase() === 'USDC') ||
  sameEvmAddress(address, HYPERLIQUID_USDC_PERPS_ADDRESS);

export const isPolymarketCash = ({ chainID, address }: DepositToken): boolean =>
  chainID === 'polymarket' && address === POLYMARKET_PUSD_ADDRESS;

/** The address under which the bridge knows the token. */
export function toRelayCurrency({ chainID, address, isNative }: DepositToken): string {
  if (chainID === APP_CHAIN.SOLANA) return isNative ? RELAY_NATIVE_SOL : toRelaySolAddress(address);
  if (chainID === 'hyperliquid') return address || HYPERLIQUID_USDC_PERPS_ADDRESS;
  return chainID === 'polymarket' ? address : getWalletOnlyRelayTokenAddress(chainID, address);
}

export function buildDepositRequest({
  token,
  amount,
  wallet,
  walletType,
  platform,
  recipient,
}: {
  token: DepositToken;
  /** In base units. */
  amount: string;
  /** The person's own address that pays. */
  wallet: string;
  /** Of an account on Polymarket. */
  walletType?: string | null;
  platform: PredictionPlatform;
  recipient: string;
}): RelayQuoteRequest {
  const { destChainId, destCurrency } = platformDepositConfig[platform];
  const payer = isPolymarketCash(token)
    ? describePayer({ platform: 'polymarket', address: wallet, walletType })
    : { user: wallet, originChainId: chainIdMap[token.chainID] ?? 0, originCurrency: toRelayCurrency(token) };
  return {
    ...payer,
    destinationChainId: destChainId,
    destinationCurrency: destCurrency,
    amount,
    tradeType: 'EXACT_INPUT',
    recipient,
    protocolVersion: 'preferV2',
  };
}

/** For reports, which must not tell how much money somebody has. */
export function getAmountBucket(amount: string): string {
  const value = Number(amount);
  if (!(value > 0)) return 'none';
  if (value < 10) return 'lt_10';
  if (value < 50) return '10_49';
  if (value < 100) return '50_99';
  return value < 500 ? '100_499' : 'gte_500';
}
