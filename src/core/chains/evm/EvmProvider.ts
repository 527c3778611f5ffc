import { isRecord, readText, type UnknownRecord } from '@/core/records';
import { findRefused } from '@/core/refusals';
import { translate } from '@/core/translate';
import { ANSWER_TIME_MS, withTimeLimit } from '@/platform/timeLimit';
import { delay } from '../delay';
import { fetchFromNode } from '../fetchFromNode';
import { hasLostContact, TransactionOutcomeError } from '../outcome';
import type { FeeData } from './gasStrategy';
import { type EvmLog, isUndoneInside } from './userOperations';

/** Refusals that say something of the transaction or the call. Whoever shows them knows them, and puts them plainly. */
const TELLING =
  /insufficient|gas required exceeds|execution|revert|opcode|out of gas|nonce (too low|has)|replacement/i;

/** Nodes put it in hundreds of ways, gateways in HTML, and it all comes to this. */
const describeBusy = () =>
  translate('wallet.networkBusy', 'The network is too busy right now. Please try again in a moment.');

/** The node, or the gateway before it, answered and refused. */
export class EvmNodeError extends Error {
  override name = 'EvmNodeError';
  /** The node's own, which the message repeats only where they tell something. */
  readonly words: string;
  readonly code: number | undefined;
  /** What a reverted call returned. */
  readonly data: string | undefined;
  /** The HTTP status of the answer. */
  readonly status: number;

  constructor({ message, code, data }: UnknownRecord, status: number) {
    const words = readText(message) ?? '';
    super(TELLING.test(words) ? words : describeBusy());
    this.words = words;
    this.status = status;
    this.code = typeof code === 'number' ? code : undefined;
    this.data = readText(data);
  }
}

export interface EvmCall {
  from?: string;
  to: string;
  data?: string;
  value?: bigint;
}

interface EvmReceipt {
  hash: string;
  blockNumber: number;
  /** 1 for success, 0 for a transaction that was undone, or in which a sponsor's contract has undone the person's calls. */
  status: number;
  gasUsed: bigint;
  logs: EvmLog[];
}

interface ProviderOptions {
  /** Milliseconds between two looks for a receipt. */
  pollingInterval?: number;
}

/** A transaction that no block has taken by then may still be taken: its outcome is unknown. */
const RECEIPT_TIME = 300_000;
/** By then a node has learned of a transaction that another behind the same address has taken. */
const LAG_MS = 2000;
/** How often a transaction is offered to a node that is too busy for it. Looking for it is the pause in between. */
const MOST_OFFERS = 3;
/** Somebody waits to hear whether their money has left, and has waited for a lost answer before. */
const LOOK_UP_TIME = 5000;
const ONE_GWEI = 1_000_000_000n;

/** Speaks to one node of an EVM chain. */
export class EvmProvider {
  readonly url: string;
  private readonly pollingInterval: number;
  private lastId = 0;

  constructor(url: string, { pollingInterval = 1000 }: ProviderOptions = {}) {
    this.url = url;
    this.pollingInterval = pollingInterval;
  }

  async send(method: string, params: readonly unknown[] = [], limitMs = ANSWER_TIME_MS): Promise<unknown> {
    this.lastId += 1;
    const question = JSON.stringify({ jsonrpc: '2.0', id: this.lastId, method, params });
    return withTimeLimit(limitMs, async (signal) => {
      const response = await fetchFromNode(this.url, {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: question,
        signal,
      });
      const answer: unknown = await response.json().catch(() => undefined);
      if (isRecord(answer) && isRecord(answer.error)) throw new EvmNodeError(answer.error, response.status);
      if (!response.ok) throw new EvmNodeError({}, response.status);
      if (!isRecord(answer) || !('result' in answer)) throw new Error(describeBusy());
      return answer.result;
    });
  }

  async getBlockNumber(): Promise<number> {
    return Number(readQuantity(await this.send('eth_blockNumber')));
  }

  /** Its time is in seconds since the epoch. */
  async getLatestBlock(): Promise<{ number: number; timestamp: number }> {
    const block = await this.send('eth_getBlockByNumber', ['latest', false]);
    if (!isRecord(block)) throw new Error('The network gave an unreadable block');
    return {
      number: Number(readQuantity(block.number)),
      timestamp: Number(readQuantity(block.timestamp)),
    };
  }

  async getBalance(address: string): Promise<bigint> {
    return readQuantity(await this.send('eth_getBalance', [address, 'latest']));
  }

  async getTransactionCount(address: string, block: 'latest' | 'pending' = 'latest'): Promise<number> {
    return Number(readQuantity(await this.send('eth_getTransactionCount', [address, block])));
  }

  async getFeeData(): Promise<FeeData> {
    const [gasPrice, block, priority] = await Promise.all([
      this.send('eth_gasPrice').then(readQuantity),
      this.send('eth_getBlockByNumber', ['latest', false]),
      // Chains without fee caps do not know this question.
      this.send('eth_maxPriorityFeePerGas').then(readQuantity, () => null),
    ]);
    const baseFee = isRecord(block) ? readText(block.baseFeePerGas) : undefined;
    if (!baseFee) return { gasPrice, maxFeePerGas: null, maxPriorityFeePerGas: null };
    const maxPriorityFeePerGas = priority ?? ONE_GWEI;
    // Twice the present base fee lasts through several full blocks.
    return { gasPrice, maxPriorityFeePerGas, maxFeePerGas: BigInt(baseFee) * 2n + maxPriorityFeePerGas };
  }

  async estimateGas(call: EvmCall): Promise<bigint> {
    return readQuantity(await this.send('eth_estimateGas', [describeCall(call)]));
  }

  /** Asks a contract without changing anything; gives its return data. */
  async call(call: EvmCall): Promise<`0x${string}`> {
    const data = await this.send('eth_call', [describeCall(call), 'latest']);
    if (!isHex(data)) throw new Error('The network gave an unreadable answer');
    return data;
  }

  /** Whether a contract is there. */
  async hasCode(address: string): Promise<boolean> {
    return (await this.send('eth_getCode', [address, 'latest'])) !== '0x';
  }

  /** Null while no block has taken the transaction. */
  async getTransactionReceipt(hash: string): Promise<EvmReceipt | null> {
    const receipt = await this.send('eth_getTransactionReceipt', [hash]);
    if (receipt === null) return null;
    if (!isRecord(receipt)) throw new Error('The network gave an unreadable receipt');
    const records = Array.isArray(receipt.logs) ? receipt.logs.filter(isRecord) : [];
    const logs = records.map(({ address, topics, data }) => ({
      address: String(address),
      topics: Array.isArray(topics) ? topics.map(String) : [],
      data: String(data),
    }));
    return {
      hash,
      blockNumber: Number(readQuantity(receipt.blockNumber)),
      status: isUndoneInside(logs) ? 0 : Number(readQuantity(receipt.status)),
      gasUsed: readQuantity(receipt.gasUsed),
      logs,
    };
  }

  /** Whether the node has the transaction, mined or waiting. */
  async hasTransaction(hash: string): Promise<boolean> {
    return (await this.send('eth_getTransactionByHash', [hash], LOOK_UP_TIME)) !== null;
  }

  /** Looks several times: a node may learn late of what another behind the same address has taken. */
  async findTransaction(hash: string): Promise<'there' | 'not there' | 'unknown'> {
    const look = async () => (await this.hasTransaction(hash)) || undefined;
    return (await findRefused(look, LAG_MS)).kind;
  }

  /**
   * Hands over a signed transaction, which moves money once, however often it is sent. After anything but a yes the node
   * is asked whether it has the transaction: also a refusal may be for a copy that the network has made of a request.
   * What the node was too busy for is offered again.
   */
  async broadcastTransaction({
    rawTransaction,
    hash,
  }: {
    rawTransaction: string;
    hash: string;
  }): Promise<string> {
    for (let offers = 1; ; offers += 1) {
      try {
        const taken = await this.send('eth_sendRawTransaction', [rawTransaction]);
        if (String(taken).toLowerCase() === hash) return hash;
        // Like a lost answer: only the look-up tells whether the node has it.
        throw new Error(describeBusy());
      } catch (error) {
        const isRefused = error instanceof EvmNodeError && !isGatewayTrouble(error);
        if (isRefused && /already known|known transaction|already imported/i.test(error.words)) return hash;
        const trace = await this.findTransaction(hash);
        if (trace === 'there') return hash;
        if (isRefused && !TELLING.test(error.words) && offers < MOST_OFFERS) continue;
        if (isRefused && trace === 'not there') throw error;
        throw new TransactionOutcomeError(
          translate(
            'wallet.notConfirmedReceipt',
            'The network did not confirm that it received your transaction. It may still go through: check Activity before sending again.',
          ),
          { txHash: hash, outcome: 'unknown', cause: error },
        );
      }
    }
  }

  /** Waits until enough blocks, the transaction's own included, have confirmed it. */
  async waitForTransaction(hash: string, confirmations = 1): Promise<EvmReceipt> {
    const startedAt = Date.now();
    while (true) {
      // A phone that has slept through the time still gets its look.
      const isLastLook = Date.now() - startedAt >= RECEIPT_TIME;
      const receipt = await this.readConfirmedReceipt(hash, confirmations).catch(() => null);
      if (receipt) return receipt;
      if (isLastLook) break;
      await delay(this.pollingInterval);
    }
    throw new TransactionOutcomeError(
      translate(
        'wallet.waitingForNetwork',
        'Your transaction was sent and is still waiting for the network. Check Activity before sending again.',
      ),
      { txHash: hash, outcome: 'unknown' },
    );
  }

  private async readConfirmedReceipt(hash: string, confirmations: number): Promise<EvmReceipt | null> {
    const receipt = await this.getTransactionReceipt(hash);
    if (!receipt || confirmations <= 1) return receipt;
    return (await this.getBlockNumber()) - receipt.blockNumber + 1 >= confirmations ? receipt : null;
  }
}

/** A failure on the way to the node or inside it, which says nothing about what was handed over. */
const isGatewayTrouble = ({ status, words }: EvmNodeError): boolean => status >= 500 || hasLostContact(words);

const isHex = (value: unknown): value is `0x${string}` =>
  typeof value === 'string' && /^0x[\da-f]*$/i.test(value);

function readQuantity(value: unknown): bigint {
  if (!isHex(value) || value === '0x') throw new Error('The network gave an unreadable answer');
  return BigInt(value);
}

const describeCall = ({ value, ...call }: EvmCall) => ({
  ...call,
  ...(value && { value: `0x${value.toString(16)}` }),
});
