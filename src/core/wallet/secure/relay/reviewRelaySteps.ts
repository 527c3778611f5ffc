import { EVM_NATIVE_TOKEN_ADDRESS } from '@/core/chains/nativeTokens';
import { toRelayAddress, toSolanaMint } from '@/core/chains/relayAddress';
import { Review, type Reviewed } from '../../signing/review';
import { RELAY_HYPERLIQUID, RELAY_SOLANA, type RelayStepItem, readEvmStep } from '../relaySteps';
import { compareRelayCalls, isOwnCall } from './compareRelayCalls';
import { findRiskyContracts } from './riskyContracts';

/** What somebody has agreed to pay over the Relay bridge, in its own numbers and names. */
export interface RelayPayment {
  /** The account that pays. */
  user: string;
  originChainId: number;
  originCurrency: string;
  /** In base units. */
  amount: string;
}

/**
 * Compares all that a quote asks for with what the person pays, before the first of it is signed. Where the money goes
 * from there, only Relay knows.
 */
export async function reviewRelaySteps(
  items: readonly RelayStepItem[],
  payment: RelayPayment,
): Promise<Reviewed<RelayStepItem>[]> {
  const compare = await findComparison(items, payment);
  const reviewed = await new Review<readonly RelayStepItem[]>('Relay payment', compare).pass(items);
  return items.map((item) => reviewed.as(() => item));
}

type Differences = Iterable<string | false>;
type Compare = (items: readonly RelayStepItem[]) => Differences | Promise<Differences>;

async function findComparison(items: readonly RelayStepItem[], payment: RelayPayment): Promise<Compare> {
  const { user, originChainId, originCurrency } = payment;
  const amount = BigInt(payment.amount);
  if (originChainId === RELAY_HYPERLIQUID) {
    const { compareHyperliquidSteps } = await import('@/core/hyperliquid/secure/compareRelaySteps');
    return (all) => compareHyperliquidSteps(all, amount);
  }
  if (originChainId === RELAY_SOLANA) {
    const { compareSolanaSteps } = await import('./compareSolanaSteps');
    return (all) => compareSolanaSteps(all, { wallet: user, mint: toSolanaMint(originCurrency), amount });
  }
  const currency = toRelayAddress(originCurrency);
  const token = currency === EVM_NATIVE_TOKEN_ADDRESS ? undefined : currency;
  const caller = { payer: user, paysCoins: !token };
  const risky = await findRiskyContracts(originChainId, listCalledContracts(items), caller);
  return (all) => compareRelayCalls(all.map(needEvmStep), { user, token, amount }, risky);
}

function listCalledContracts(items: readonly RelayStepItem[]): string[] {
  try {
    const called = items.map(needEvmStep).filter(isOwnCall);
    return [...new Set(called.map(({ to }) => to.toLowerCase()))];
  } catch {
    // What can't be read is refused by the comparison.
    return [];
  }
}

function needEvmStep(item: RelayStepItem) {
  const call = readEvmStep(item);
  if (!call) throw new Error('a step without a call');
  return call;
}
