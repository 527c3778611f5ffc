import type { EvmTransactionRequest } from '@/core/chains/evm/EvmChainService';
import { readTokenCall, type TokenCall } from '@/core/chains/evm/readTokenCall';
import { sameEvmAddress } from '../../signing/sameEvmAddress';
import { isRelayContract } from './relayContracts';

interface CallPayment {
  /** The account that makes the calls. */
  user: string;
  /** The token's contract; nothing for the chain's own coin. */
  token: string | undefined;
  /** In base units. */
  amount: bigint;
}

/**
 * In what the calls of a quote take more than was agreed, out of the account that makes them. Two kinds of payment are
 * honest: a transfer, or an approval and one call of the contract that takes the money. What that call says only Relay
 * understands, so it may go neither to a risky contract nor to the account itself, which could then lose anything. An
 * approval stands until it is used: whoever takes nothing now could do so when the person has long paid again.
 */
export function* compareRelayCalls(
  calls: readonly EvmTransactionRequest[],
  { user, token, amount }: CallPayment,
  risky: ReadonlySet<string>,
): Generator<string | false> {
  let coins = 0n;
  let given = 0n;
  let transfers = 0;
  const called: string[] = [];
  const approved: string[] = [];
  for (const { to, value, data } of calls) {
    const wei = BigInt(String(value || 0));
    yield wei < 0n && `${wei} wei`;
    coins += wei;
    const call = readLeadingTokenCall(data);
    if (call) {
      const isAgreed = sameEvmAddress(to, token) && (call.does === 'transfer' || call.does === 'approve');
      yield !isAgreed && `${call.does} of ${to}`;
      if (isAgreed) given += call.amount;
      if (call.does === 'approve') approved.push(call.spender);
      else transfers += 1;
    } else if (isOwnCall({ data })) {
      called.push(to.toLowerCase());
      yield sameEvmAddress(to, user) && 'a call of the account itself';
      yield risky.has(to.toLowerCase()) && `a call of ${to}`;
    }
  }
  const mostCoins = token ? 0n : amount;
  yield coins > mostCoins && `${coins} wei instead of ${mostCoins}`;
  yield given > amount && `${given} tokens instead of ${amount}`;
  // Where a contract takes the money, a transfer beside that is a second payment.
  const isTwice = called.length > 1 || (called.length > 0 && transfers > 0);
  yield isTwice && `${called.length} calls and ${transfers} transfers instead of one payment`;
  const isPayment = called.length + transfers > 0 || coins > 0n;
  yield approved.length > 0 && !isPayment && 'nothing but approvals';
  for (const spender of approved) {
    yield !(called.includes(spender) || isRelayContract(spender)) && `an approval for ${spender}`;
  }
}

/** The length of a call with so many arguments, in characters. */
const TWO_WORDS = 10 + 2 * 64;
const THREE_WORDS = 10 + 3 * 64;

/** Whether it says something that only Relay understands. */
export const isOwnCall = ({ data }: Pick<EvmTransactionRequest, 'data'>): boolean =>
  Boolean(data) && data !== '0x' && !readLeadingTokenCall(data);

/** Relay may add the name of its request to a transfer. Tokens don't read that far. */
export function readLeadingTokenCall(data: string | null | undefined): TokenCall | undefined {
  if (!data) return undefined;
  return readTokenCall(data.slice(0, TWO_WORDS)) ?? readTokenCall(data.slice(0, THREE_WORDS));
}
