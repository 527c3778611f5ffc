import { segment } from '@/core/backendPaths';
import { BaseService, type RequestOptions } from '../BaseService';
import { invalidParameter } from '../NuvraError';
import { isIdempotencyKey } from './idempotencyKey';
import {
  isRelayBridgeRequest,
  isSolanaTransferRequest,
  isSwapRequest,
  type RelayBridgeRequest,
  type SolanaTransferRequest,
  type SwapRequest,
} from './operationRequests';

export type ChainOperationState =
  'PREPARED' | 'SUBMITTED' | 'CONFIRMED' | 'FINALIZED' | 'FAILED' | 'EXPIRED' | 'UNKNOWN';

/** One write on a chain, from its preparation until it settles. Passed on as the backend sent it. */
export interface ChainOperation {
  operationId: string;
  state: ChainOperationState;
  expiresAt: string;
  /** True when repeating the write cannot spend twice. */
  safeToRetry: boolean;
  /** What the wallet signs, while the operation is prepared. */
  transaction?: { base64: string; quoteFingerprint?: string };
  transactionHash?: string;
  failureReason?: string;
  /** What a transfer takes from its sender, in base units. */
  senderAmountRaw?: string;
  /** The bridge's own id, on Relay bridges. */
  requestId?: string;
}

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
    return this.get(`/v2/operations/${segment(operationId)}`);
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
    return this.postIdempotent(path, body, idempotencyKey);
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
  async postIdempotent<Answer = unknown>(
    path: string,
    body: unknown,
    idempotencyKey: string,
  ): Promise<Answer> {
    requireKey(idempotencyKey);
    return this.post<Answer>(path, body, { headers: { 'Idempotency-Key': idempotencyKey } });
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
    return this.postIdempotent(`/v2/operations/${kind}`, request, idempotencyKey);
  }
}

function requireKey(idempotencyKey: unknown): void {
  if (isIdempotencyKey(idempotencyKey)) return;
  throw invalidParameter('idempotencyKey must be 1-128 safe header characters');
}
