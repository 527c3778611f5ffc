import type { EvmTransactionRequest } from '@/core/chains/evm/EvmChainService';
import { answerOf } from '@/core/chains/solana/askNode';
import type { RelayStepItem } from '../relaySteps';
import { isOwnCall, readLeadingTokenCall } from './compareRelayCalls';
import { findNode } from './riskyContracts';

/** `approve(address,uint256)` and `allowance(address,address)`. */
const APPROVE = '0x095ea7b3';
const ALLOWANCE = '0xdd62ed3e';
const WORD = 64;

const word = (value: string | bigint): string =>
  (typeof value === 'bigint' ? value.toString(16) : value.slice(2).toLowerCase()).padStart(WORD, '0');

interface TokenPayment {
  user: string;
  originChainId: number;
  /** The token's contract. */
  token: string;
  /** In base units. */
  most: bigint;
}

/**
 * The steps of a quote as they are signed. Bridges ask to be allowed more than they take, some without end, and what they
 * leave could be taken later: here they get an allowance for this payment alone. So does a contract that has a larger one
 * from before. `calls` are those of the steps, each at its place.
 */
export async function limitApprovals(
  steps: readonly RelayStepItem[],
  calls: readonly EvmTransactionRequest[],
  { user, originChainId, token, most }: TokenPayment,
): Promise<readonly RelayStepItem[]> {
  const approvals = calls.map(({ data }) => readApproval(data));
  const limited = steps.map((step, index) => {
    const approval = approvals[index];
    if (!approval || approval.amount <= most) return step;
    return { ...step, data: { ...Object(step.data), data: approve(approval.spender, most) } };
  });
  const payment = calls.findIndex(isOwnCall);
  const taker = calls[payment]?.to.toLowerCase();
  const node = findNode(originChainId);
  if (!taker || !node || approvals.slice(0, payment).some((one) => one?.spender === taker)) return limited;
  const allowance = await answerOf(node.call({ to: token, data: `${ALLOWANCE}${word(user)}${word(taker)}` }));
  if (BigInt(allowance === '0x' ? 0 : allowance) <= most) return limited;
  return [{ data: { to: token, data: approve(taker, most), value: '0' } }, ...limited];
}

const approve = (spender: string, amount: bigint) => `${APPROVE}${word(spender)}${word(amount)}`;

function readApproval(data: string | null | undefined) {
  const call = readLeadingTokenCall(data);
  return call?.does === 'approve' ? call : undefined;
}
