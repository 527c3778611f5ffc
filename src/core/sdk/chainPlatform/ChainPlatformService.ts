import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { AnyText, anyRecord, BaseUnits, FilledText, Flag, maybe, whenGiven } from '@/core/schemas';
import { BaseService, type RequestOptions } from '../BaseService';
import { invalidParameter } from '../NuvraError';
import { readAnswer } from '../readAnswer';
import { isIdempotencyKey } from './idempotencyKey';
import {
  isRelayBridgeRequest,
  isSolanaTransferRequest,
  isSwapRequest,
  type RelayBridgeRequest,
  type SolanaTransferRequest,
  type SwapRequest,
} from './operationRequests';

const STATES = ['PREPARED', 'SUBMITTED', 'CONFIRMED', 'FINALIZED', 'FAILED', 'EXPIRED', 'UNKNOWN'] as const;
export type ChainOperationState = (typeof STATES)[number];

/** One write on a chain, from its preparation until it settles. Without its id and state an answer says nothing. */
export const ChainOperation = v.pipe(
  anyRecord(),
  v.looseObject({
    operationId: FilledText,
    /** A state that this version of the app does not know is no end. */
    state: v.pipe(
      FilledText,
      v.transform((state): ChainOperationState => STATES.find((known) => known === state) ?? 'UNKNOWN'),
    ),
    expiresAt: AnyText,
    /** True when repeating the write cannot spend twice. */
    safeToRetry: Flag,
    /** What the wallet signs, while the operation is prepared. */
    transaction: maybe(v.object({ base64: FilledText, quoteFingerprint: maybe(FilledText) })),
    transactionHash: maybe(FilledText),
    failureReason: maybe(FilledText),
    /** What a transfer takes from its sender, in base units. */
    senderAmountRaw: whenGiven(BaseUnits),
    /** The bridge's own id, on Relay bridges. */
    requestId: maybe(FilledText),
  }),
);
export type ChainOperation = v.InferOutput<typeof ChainOperation>;

interface StepSubmission {
  signedTransaction: string;
  quoteFingerprint?: string;
}

/** Writes on chains that the backend prepares, the wallet signs, and the backend follows until they settle. */
export class ChainPlatformService extends BaseService {
  getChains(): Promise<unknown> {
    return this.get('/v2/chains');
  }

  /** Without a chain the whole portfolio is read, whatever else the query holds. */
  getPortfolio(query: RequestOptions['params'] = {}): Promise<unknown> {
    return this.get('/v2/portfolio', query.chain ? { params: query } : {});
  }

  getActivity(query: RequestOptions['params'] = {}): Promise<unknown> {
    return this.get('/v2/activity', { params: query });
  }

  async getOperation(operationId: string): Promise<ChainOperation> {
    if (!operationId) throw invalidParameter('operationId is required');
    return readAnswer(ChainOperation, await this.get(`/v2/operations/${segment(operationId)}`));
  }

  prepareSolanaSwap(request: SwapRequest, idempotencyKey: string): Promise<ChainOperation> {
    const isValid = () => isSwapRequest(request, 'solana', [undefined, 'user-paid', 'provider-managed']);
    return this.prepare('solana/swaps', request, idempotencyKey, isValid, 'swap');
  }

  prepareSwap(chain: string, request: SwapRequest, idempotencyKey: string): Promise<ChainOperation> {
    const transports =
      chain === 'solana' ? ['user-paid', 'provider-managed'] : ['user-paid', 'sponsored', 'provider-managed'];
    const isValid = () => isSwapRequest(request, chain, transports);
    return this.prepare(`${segment(chain)}/swaps`, request, idempotencyKey, isValid, 'swap');
  }

  prepareSolanaTransfer(request: SolanaTransferRequest, idempotencyKey: string): Promise<ChainOperation> {
    const isValid = () => isSolanaTransferRequest(request);
    return this.prepare('solana/transfers', request, idempotencyKey, isValid, 'Solana transfer');
  }

  prepareRelayBridge(request: RelayBridgeRequest, idempotencyKey: string): Promise<ChainOperation> {
    const isValid = () => isRelayBridgeRequest(request);
    return this.prepare('relay/bridges', request, idempotencyKey, isValid, 'Relay bridge');
  }

  async submitOperationStep(
    operationId: string,
    stepId: string,
    body: StepSubmission,
    idempotencyKey: string,
  ): Promise<ChainOperation> {
    if (!operationId || !stepId || !idempotencyKey) {
      throw invalidParameter('operationId, stepId and idempotencyKey are required');
    }
    requireKey(idempotencyKey);
    if (!body?.signedTransaction) throw invalidParameter('signedTransaction is required');
    if (body.quoteFingerprint !== undefined && !/^[0-9a-f]{64}$/.test(body.quoteFingerprint)) {
      throw invalidParameter('quoteFingerprint must be a canonical server fingerprint');
    }
    const path = `/v2/operations/${segment(operationId)}/steps/${segment(stepId)}/submissions`;
    return readAnswer(ChainOperation, await this.postIdempotent(path, body, idempotencyKey));
  }

  submitSwap(
    operationId: string,
    body: StepSubmission,
    idempotencyKey: string,
    stepId = 'transaction',
  ): Promise<ChainOperation> {
    return this.submitOperationStep(operationId, stepId, body, idempotencyKey);
  }

  /** A write that the backend does once, however often it arrives with the same key. */
  async postIdempotent(path: string, body: unknown, idempotencyKey: string): Promise<unknown> {
    requireKey(idempotencyKey);
    return this.post(path, body, { headers: { 'Idempotency-Key': idempotencyKey } });
  }

  private async prepare(
    kind: string,
    request: unknown,
    idempotencyKey: string,
    isValid: () => boolean,
    name: string,
  ): Promise<ChainOperation> {
    requireKey(idempotencyKey);
    if (!isValid()) throw invalidParameter(`The ${name} preparation request is invalid`);
    const path = `/v2/operations/${kind}`;
    const answer = await this.postIdempotent(path, request, idempotencyKey);
    return readAnswer(ChainOperation, answer, `The ${name} could not be prepared. Please try again.`);
  }
}

function requireKey(idempotencyKey: unknown): void {
  if (isIdempotencyKey(idempotencyKey)) return;
  throw invalidParameter('idempotencyKey must be 1-128 safe header characters');
}
