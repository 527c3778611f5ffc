import { KNOWN_TOKENS } from '@/core/assets/identity/knownTokens';
import { toRelayAddress } from '@/core/chains/relayAddress';
import { ARBITRUM_CHAIN_KEY } from '@/core/chains/walletOnlyChains';
import { smallerOf } from '@/core/hyperliquid/cash/usdc';
import { APP_CHAIN } from '@/core/sdk/chains';
import { roomForCosts } from '../../signing/costRoom';
import { RELAY_HYPERLIQUID, RELAY_SOLANA } from '../relaySteps';

/** What somebody has agreed to pay over the Relay bridge, in its own numbers and names. */
export interface RelayPayment {
  /** The account that pays. */
  user: string;
  originChainId: number;
  originCurrency: string;
  /** In base units. */
  amount: string;
  /** What it brings, in dollars, as the person reads it: that tells what a coin is worth to them. */
  bringsUsd?: number;
}

/** By the bridge's own number for each chain, with the decimals that dollars have there. */
const CHAINS: Readonly<Partial<Record<number, readonly [chain: string, decimals: number]>>> = {
  56: [APP_CHAIN.BSC, 18],
  137: [APP_CHAIN.POLYGON, 6],
  8453: [APP_CHAIN.BASE, 6],
  4663: [APP_CHAIN.ROBINHOOD, 6],
  42161: [ARBITRUM_CHAIN_KEY, 6],
  [RELAY_SOLANA]: [APP_CHAIN.SOLANA, 6],
};
/** The exchange has no other currency on the bridge. */
const EXCHANGE_DOLLAR = 10n ** 8n;

/** One dollar in base units; nothing for what is no dollar, or none that the app knows. */
export function dollarOf(chainId: number, currency: string): bigint {
  if (chainId === RELAY_HYPERLIQUID) return EXCHANGE_DOLLAR;
  const [chain = '', decimals = 0] = CHAINS[chainId] ?? [];
  return /USD/.test(KNOWN_TOKENS[chain]?.[toRelayAddress(currency)] ?? '') ? 10n ** BigInt(decimals) : 0n;
}

/** How much more, or less, than the person has read an amount on the bridge may become, in base units. */
export const roomOnBridge = (chainId: number, currency: string, amount: bigint): bigint =>
  roomForCosts(amount, dollarOf(chainId, currency));

/** The most that a payment may cost with its fees, in base units: for all that is signed for it together. */
export function mostOfPayment({
  originChainId,
  originCurrency,
  bringsUsd = 0,
  ...payment
}: Omit<RelayPayment, 'user'>): bigint {
  const amount = BigInt(payment.amount);
  const cents = BigInt(Math.round(bringsUsd * 100));
  if (cents <= 0n || dollarOf(originChainId, originCurrency) > 0n) {
    return amount + roomOnBridge(originChainId, originCurrency, amount);
  }
  // Whoever has a false price told gets no more than half as much again.
  return amount + smallerOf(roomForCosts(amount, (amount * 100n) / cents), amount / 2n);
}
