import { base64 } from '@scure/base';
import { VersionedTransaction } from '@solana/web3.js';
import { comparePayment, type SolanaAmount } from '@/core/chains/solana/compareMessages';
import { isRecord } from '@/core/records';
import { buildSolanaStep, type RelayStepItem, readSolanaStep } from '../relaySteps';

/** In what the steps of a quote on Solana take more than was agreed, out of the wallet that signs them. */
export async function compareSolanaSteps(
  items: readonly RelayStepItem[],
  payment: SolanaAmount,
): Promise<(string | false)[]> {
  const { differences, runs } = comparePayment(items.flatMap(readSolanaStep), payment);
  if (runs === 0 || differences.some(Boolean)) return differences;
  // What a program takes shows when it is tried out, and each of several could then take it all.
  const [item] = items;
  if (items.length > 1 || !isRecord(item?.data)) return [`${items.length} payments`];
  const [{ tryPayment }, transaction] = await Promise.all([
    import('@/core/chains/solana/tryPayment'),
    buildSolanaStep(item.data, payment.wallet),
  ]);
  const { message } = VersionedTransaction.deserialize(base64.decode(transaction));
  return tryPayment(message.serialize(), payment);
}
