/*
 * Turns a quote's steps into reviewed ones that may be signed, or fails before any is handed out.
 * The chain that pays decides the plan: which steps will be signed, and how they are compared with
 * the most that the payment may cost. The review then runs that comparison over the planned steps
 * as one list.
 */
import type { EvmTransactionRequest } from '@/core/chains/evm/EvmChainService';
import { EVM_NATIVE_TOKEN_ADDRESS } from '@/core/chains/nativeTokens';
import { toRelayAddress, toSolanaMint } from '@/core/chains/relayAddress';
import { Review, type Reviewed } from '../../signing/review';
import { RELAY_HYPERLIQUID, RELAY_SOLANA, type RelayStepItem, readEvmStep } from '../relaySteps';
import { compareRelayCalls, isOwnCall } from './compareRelayCalls';
import { limitApprovals } from './limitApprovals';
import { mostOfPayment, type RelayPayment } from './relayPayment';
import { findRiskyContracts } from './riskyContracts';

/**
 * Compares all that a quote asks for with what the person pays, before the first of it is signed. Where the money goes
 * from there, only Relay knows. Do the steps that this gives, not the quote's: they may allow less.
 */
export async function reviewRelaySteps(
  items: readonly RelayStepItem[],
  payment: RelayPayment,
): Promise<Reviewed<RelayStepItem>[]> {
  const { steps, compare } = await planSteps(items, payment);
  const reviewed = await new Review<readonly RelayStepItem[]>('Relay payment', compare).pass(steps);
  // Judged together, since the limit holds for their sum, but wrapped singly so that each can be
  // carried out by itself.
  return steps.map((item) => reviewed.as(() => item));
}

/**
 * A text names something that differs; false stands for a check that found nothing.
 */
type Differences = Iterable<string | false>;

interface Plan {
  /** As they will be signed. */
  steps: readonly RelayStepItem[];
  compare: (steps: readonly RelayStepItem[]) => Differences | Promise<Differences>;
}

async function planSteps(items: readonly RelayStepItem[], payment: RelayPayment): Promise<Plan> {
  const { user, originChainId, originCurrency } = payment;
  // Fees included: 25 USDC on Base gives 28.25. Approvals are cut down to this, not to the bare
  // amount.
  const most = mostOfPayment(payment);
  if (originChainId === RELAY_HYPERLIQUID) {
    const [{ compareHyperliquidSteps }, { withRefusedNonce }] = await Promise.all([
      import('@/core/hyperliquid/secure/compareRelaySteps'),
      import('@/core/hyperliquid/secure/refusedNonces'),
    ]);
    return {
      steps: await withRefusedNonce(items, user),
      compare: (all) => compareHyperliquidSteps(all, most),
    };
  }
  if (originChainId === RELAY_SOLANA) {
    const { compareSolanaSteps } = await import('./compareSolanaSteps');
    const paid = { wallet: user, mint: toSolanaMint(originCurrency), amount: most };
    return { steps: items, compare: (all) => compareSolanaSteps(all, paid) };
  }
  const currency = toRelayAddress(originCurrency);
  // Without a token the payment is counted in the value of the calls, and any token call among
  // them is a difference.
  const token = currency === EVM_NATIVE_TOKEN_ADDRESS ? undefined : currency;
  const calls = readCalls(items);
  // In lower case, as the comparison looks them up in the risky set that way.
  const called = [...new Set(calls.filter(isOwnCall).map(({ to }) => to.toLowerCase()))];
  const risky = await findRiskyContracts(originChainId, called, { payer: user, paysCoins: !token });
  return {
    steps: token ? await limitApprovals(items, calls, { user, originChainId, token, most }) : items,
    // Reads the steps anew, since limitApprovals may have changed amounts or put an approval in
    // front. A step that can't be read throws here.
    compare: (all) => compareRelayCalls(all.map(needEvmStep), { user, token, amount: most }, risky),
  };
}

/** None where one can't be read: the comparison then refuses them all. */
function readCalls(items: readonly RelayStepItem[]): EvmTransactionRequest[] {
  try {
    // All or nothing: limitApprovals pairs calls and steps by their place, so leaving out one call
    // would shift the rest.
    return items.map(needEvmStep);
  } catch {
    return [];
  }
}

function needEvmStep(item: RelayStepItem): EvmTransactionRequest {
  const call = readEvmStep(item);
  if (!call) throw new Error('a step without a call');
  return call;
}
