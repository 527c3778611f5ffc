import * as v from 'valibot';
import { isRecord, readText } from '@/core/records';
import { FilledText, maybe } from '@/core/schemas';
import type { EvmProvider } from './EvmProvider';

/** What a transaction would have paid, and the blocks in which it could. */
export const TokenPayment = v.object({
  token: FilledText,
  from: FilledText,
  /** Both are left out where a contract takes the tokens, after an approval. The amount is in base units. */
  to: maybe(FilledText),
  amount: maybe(FilledText),
  fromBlock: v.number(),
  /** Left out for what never runs out. */
  toBlock: maybe(v.number()),
});
export type TokenPayment = v.InferOutput<typeof TokenPayment>;

/** The event `Transfer(address,address,uint256)`, which every token logs. */
const TRANSFER = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';

const hex = (value: number) => `0x${value.toString(16)}`;
const topicOf = (address: string) => `0x${address.slice(2).toLowerCase().padStart(64, '0')}`;

/** Whether the token's own logs have such a payment. */
export async function hasTokenPayment(
  node: EvmProvider,
  { token, from, to, amount, fromBlock, toBlock }: TokenPayment,
): Promise<boolean> {
  const { number: latest } = await node.getLatestBlock();
  const filter = {
    address: token,
    topics: [TRANSFER, topicOf(from), to ? topicOf(to) : null],
    fromBlock: hex(Math.min(fromBlock, latest)),
    // Nodes refuse to look through very many blocks, and through those that are yet to come.
    toBlock: hex(Math.min(toBlock ?? latest, latest)),
  };
  const logs = await node.send('eth_getLogs', [filter]);
  if (!Array.isArray(logs)) throw new Error('The network gave unreadable logs');
  return logs.some((log) => !amount || (isRecord(log) && BigInt(readText(log.data) ?? 0) === BigInt(amount)));
}
