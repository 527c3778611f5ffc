import * as v from 'valibot';
import { isRecord, readText } from '@/core/records';
import { FilledText, maybe } from '@/core/schemas';
import { EvmNodeError, type EvmProvider } from './EvmProvider';

/** What a transaction would have paid, and the blocks in which it could. */
export const TokenPayment = v.object({
  token: FilledText,
  from: FilledText,
  /** Whoever gets the tokens. Left out where a contract takes them. */
  to: maybe(FilledText),
  /** That contract, which the same transaction allows to take them. */
  spender: maybe(FilledText),
  /** In base units. */
  amount: maybe(FilledText),
  fromBlock: v.number(),
  /** Left out for what never runs out. */
  toBlock: maybe(v.number()),
});
export type TokenPayment = v.InferOutput<typeof TokenPayment>;

/** The events that every token logs: `Transfer(address,address,uint256)` and `Approval(address,address,uint256)`. */
const TRANSFER = '0xddf252ad1be2c89b69c2b068fc378daa952ba7f163c4a11628f55a4df523b3ef';
const APPROVAL = '0x8c5be1e5ebec7d5bd14f71427d1e84f3dd0314c0f7b2291e5b200ac8c7c3b925';

const hex = (value: number) => `0x${value.toString(16)}`;
const topicOf = (address: string) => `0x${address.slice(2).toLowerCase().padStart(64, '0')}`;

/** So many blocks before the end of the last look are looked through again: some nodes behind one address hear late. */
const HEARD_WITHIN = 8;

/**
 * Looks for such a payment in the token's own logs, each time as far as the chain has come. Where a contract takes the tokens, their
 * approval tells it from any other payment.
 */
export function searchTokenPayment(
  node: EvmProvider,
  { token, from, to, spender, amount, fromBlock, toBlock = Number.POSITIVE_INFINITY }: TokenPayment,
): () => Promise<true | undefined> {
  const taker = spender ?? to;
  const filter = {
    address: token,
    topics: [spender ? APPROVAL : TRANSFER, topicOf(from), taker ? topicOf(taker) : null],
  };
  const isMeant = (log: unknown) =>
    !amount || (isRecord(log) && BigInt(readText(log.data) ?? 0) === BigInt(amount));
  let next = fromBlock;
  return async () => {
    // Nodes refuse to look through blocks that are yet to come.
    const latest = await node.getBlockNumber();
    const last = Math.min(toBlock, latest);
    const isThere = await hasLog(node, { filter, isMeant, first: Math.min(next, last), last });
    next = Math.max(next, last - HEARD_WITHIN);
    return isThere || undefined;
  };
}

/** How many blocks a node lists at once, by its address. That hangs on its plan, from 5 to 10,000: its refusal tells. */
const mostAtOnce = new Map<string, number>();
const MOST_AT_ONCE = 10_000;
const SIDE_BY_SIDE = 10;
/** More would take too long, and cost too much. */
const MOST_PIECES = 150;

interface LogSearch {
  filter: object;
  isMeant(log: unknown): boolean;
  first: number;
  last: number;
}

async function hasLog(node: EvmProvider, { filter, isMeant, first, last }: LogSearch): Promise<boolean> {
  for (let next = first; next <= last; ) {
    const size = Math.min(mostAtOnce.get(node.url) ?? MOST_AT_ONCE, last - next + 1);
    if ((last - next + 1) / size > MOST_PIECES) throw new Error('Too many blocks to look through');
    const starts = Array.from({ length: SIDE_BY_SIDE }, (_, place) => next + place * size);
    try {
      const pieces = await Promise.all(
        starts
          .filter((start) => start <= last)
          .map((start) => listLogs(node, filter, start, Math.min(start + size - 1, last))),
      );
      if (pieces.flat().some(isMeant)) return true;
      next += SIDE_BY_SIDE * size;
    } catch (error) {
      const fewer = readMostAtOnce(error, size);
      if (!fewer) throw error;
      mostAtOnce.set(node.url, fewer);
    }
  }
  return false;
}

async function listLogs(node: EvmProvider, filter: object, first: number, last: number): Promise<unknown[]> {
  const range = { fromBlock: hex(first), toBlock: hex(last) };
  const logs = await node.send('eth_getLogs', [{ ...filter, ...range }]);
  if (!Array.isArray(logs)) throw new Error('The network gave unreadable logs');
  return logs;
}

/** Other reasons to refuse: somebody asks too often, or for blocks that the node hasn't got yet. */
const OTHER_REASONS = /rate limit|too many requests|capacity|head|invalid block range params/i;

/** Undefined for such a reason. Each provider words its limit in a way of its own, and most name the number. */
function readMostAtOnce(refusal: unknown, asked: number): number | undefined {
  const words = refusal instanceof EvmNodeError ? refusal.words : '';
  if (asked <= 1 || !words || OTHER_REASONS.test(words)) return undefined;
  const numbers = words.replace(/(\d),(?=\d{3})/g, '$1').match(/\b\d+\b/g) ?? [];
  const possible = numbers.map(Number).filter((number) => number > 1 && number < asked);
  return possible.length > 0 ? Math.min(...possible) : Math.ceil(asked / 10);
}
