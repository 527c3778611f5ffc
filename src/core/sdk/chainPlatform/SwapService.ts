/*
 * Sends swap calls through the inherited get and post, and reshapes the answers of three of them.
 * getTokenAllowance, getUnifiedSwap and prepareInstantSwap first pass the answer through asRecord,
 * so a body that is no record is read as an empty one, and then build a new object from it. The
 * other three methods hand the answer back untouched. Only the shape of an answer is forgiven: a
 * request that rejects still rejects here.
 */
import { segment } from '@/core/backendPaths';
import { isRecord, readText, type UnknownRecord } from '@/core/records';
import { BaseService } from '../BaseService';

/** A transaction that a swap provider wants signed. */
interface ProviderTransaction {
  to: string;
  data: string;
  from?: string;
  value?: string;
  gasLimit?: string;
  chainId?: number;
  maxFeePerGas?: string;
  maxPriorityFeePerGas?: string;
  gasPrice?: string;
}

interface TokenAllowance {
  allowance: string;
  spender: string | null;
  success: boolean;
  approved?: boolean;
  approval?: ProviderTransaction | null;
  cancel?: ProviderTransaction | null;
  requestId?: string;
  gasFee?: string;
  cancelGasFee?: string;
}

type SwapAnswer = UnknownRecord & { intentId?: string };

/** Swaps outside the chain platform. Answers of odd shape become the plainest reading, never a failure. */
export class SwapService extends BaseService {
  async getTokenAllowance(
    ownerAddress: string,
    tokenAddress: string,
    chainID: string | number,
    amount?: string,
  ): Promise<TokenAllowance> {
    // An empty amount becomes undefined, which leaves it out of the query, while '0' is text with
    // a length and is still sent.
    const params = { ownerAddress, tokenAddress, chainID, amount: amount || undefined };
    return readAllowance(asRecord(await this.get('/allowance', { params })));
  }

  async getUnifiedSwap(swapRequest: object): Promise<SwapAnswer> {
    const body = asRecord(await this.post('/getUnifiedSwap', { swapRequest }));
    // The body's own id wins over the one inside tx.
    const intentId = firstIntentId(body, body.tx);
    // A tx that is no record adds nothing here, so whatever ...body brought stays in place.
    // intentId must follow ...body to replace the raw field.
    return { ...body, intentId, ...(isRecord(body.tx) && { tx: withIntentId(body.tx, intentId) }) };
  }

  async prepareInstantSwap(swapData: object): Promise<SwapAnswer> {
    const body = asRecord(await this.post('/prepareInstantSwap', { swapData }));
    // The order of the arguments is the order of preference. If only metadata holds an id, say
    // 'meta', both the answer and its transaction end up with 'meta'.
    const intentId = firstIntentId(body, body.metadata, body.transaction);
    // A null quote, metadata or error becomes undefined. A transaction given as text has no room
    // for an id and passes through unchanged.
    return {
      ...body,
      intentId,
      transaction: isRecord(body.transaction)
        ? withIntentId(body.transaction, intentId)
        : (body.transaction ?? undefined),
      quote: body.quote ?? undefined,
      metadata: body.metadata ?? undefined,
      error: body.error ?? undefined,
    };
  }

  finalizeInstantSwap(swapData: object): Promise<unknown> {
    return this.post('/finalizeInstantSwap', { swapData });
  }

  getUniswapOrderStatus(orderId: string): Promise<unknown> {
    return this.get(`/robinhood/uniswap/orders/${segment(orderId)}`);
  }

  executeSwap(signedTransaction: string, requestId: string): Promise<unknown> {
    return this.post('/swap/solana/execute', { signedTransaction, requestId });
  }
}

const asRecord = (body: unknown): UnknownRecord => (isRecord(body) ? body : {});
const asText = (value: unknown) => (typeof value === 'string' ? value : undefined);

/**
 * Holders that are no records count as empty, so callers may pass fields that are missing.
 */
const firstIntentId = (...holders: unknown[]): string | undefined =>
  holders.map((holder) => readText(asRecord(holder).intentId)).find((id) => id !== undefined);

/**
 * Copies instead of changing the answer. An id the transaction already has is kept; an empty one
 * gives way to the shared id.
 */
const withIntentId = (transaction: UnknownRecord, intentId: string | undefined): UnknownRecord => ({
  ...transaction,
  intentId: transaction.intentId || intentId,
});

/**
 * Copies known fields only. A missing success reads as true, and an optional field of the wrong
 * type leaves its key out.
 */
function readAllowance(body: UnknownRecord): TokenAllowance {
  const answer: TokenAllowance = {
    allowance: readAmount(body.allowance),
    spender: asText(body.spender) ?? null,
    success: typeof body.success === 'boolean' ? body.success : true,
  };
  if (typeof body.approved === 'boolean') answer.approved = body.approved;
  // null is kept as an answer of its own, while a malformed transaction is left out.
  for (const name of ['approval', 'cancel'] as const) {
    const transaction = body[name] === null ? null : readTransaction(body[name]);
    if (transaction !== undefined) answer[name] = transaction;
  }
  for (const name of ['requestId', 'gasFee', 'cancelGasFee'] as const) {
    const text = asText(body[name]);
    if (text !== undefined) answer[name] = text;
  }
  return answer;
}

/** Whole numbers keep all their digits: "1e+21" is no amount. */
function readAmount(value: unknown): string {
  if (typeof value === 'string') return value;
  // NaN and the infinities must be stopped here, because they are numbers too and would come out
  // below as text.
  if (typeof value !== 'number' || !Number.isFinite(value)) return '0';
  return Number.isInteger(value) ? BigInt(value).toString() : String(value);
}

/**
 * Without both to and data there is no transaction at all. Other fields of the wrong type are
 * dropped one by one, not converted: a value of 7 disappears, the rest stays.
 */
function readTransaction(value: unknown): ProviderTransaction | undefined {
  if (!isRecord(value) || typeof value.to !== 'string' || typeof value.data !== 'string') return undefined;
  const transaction: ProviderTransaction = { to: value.to, data: value.data };
  const texts = ['from', 'value', 'gasLimit', 'maxFeePerGas', 'maxPriorityFeePerGas', 'gasPrice'] as const;
  for (const name of texts) {
    const text = asText(value[name]);
    if (text !== undefined) transaction[name] = text;
  }
  if (typeof value.chainId === 'number') transaction.chainId = value.chainId;
  return transaction;
}
