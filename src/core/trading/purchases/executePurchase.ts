import type { NuvraPredictionsClient } from '@/core/predictions/NuvraPredictionsClient';
import type {
  ExecutePurchaseRequest,
  PredictionPurchaseAuthorization,
  PredictionPurchasePreparation,
  PredictionPurchaseStatus,
  TypedDataRecord,
} from '@/core/predictions/purchases/purchaseRecords';
import { isRecord } from '@/core/records';
import { findRefused } from '@/core/refusals';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import type { PredictionPurchaseAttempt, PurchasePhase } from './purchaseAttempt';
import {
  assertPurchaseSelection,
  PURCHASE_ACCOUNT_MESSAGE,
  PURCHASE_BUSY_MESSAGE,
  PURCHASE_EXPIRED_MESSAGE,
  type PurchaseSelection,
  timeLeftOf,
} from './purchaseChecks';

type OfKind<Kind> = Extract<PredictionPurchaseAuthorization, { kind: Kind }>;
type Hip4TargetAction = OfKind<'hip4_target_order'>['action'];

/** A signature goes to the backend in whatever form it comes. */
export interface PurchaseSigners {
  signPolymarketSource(typedData: TypedDataRecord, owner: string): Promise<unknown>;
  signHip4Source(typedData: TypedDataRecord, owner: string): Promise<unknown>;
  signPolymarketTarget(
    orderData: OfKind<'polymarket_target_order'>['orderData'],
    owner: string,
  ): Promise<unknown>;
  signHip4Target(action: Hip4TargetAction, owner: string): Promise<unknown>;
}

export interface PurchaseExecutionRequest extends PurchaseSigners {
  selection: PurchaseSelection;
  /** From `purchaseAccount`. */
  account: string;
  preparation: PredictionPurchasePreparation;
  /** The person's EVM address. */
  owner: string;
  client: Pick<NuvraPredictionsClient, 'executePredictionPurchase' | 'getPredictionPurchase'>;
  context?: Pick<PredictionPurchaseAttempt, 'display' | 'shareAfterFill'>;
  /** Asked before every step: whether the purchase may still go on. */
  isActive(): boolean;
  onPhase?(phase: PurchasePhase | undefined): void;
  /** Saves the attempt. When it throws, nothing is sent. */
  persist(attempt: PredictionPurchaseAttempt): void;
  observe(status: PredictionPurchaseStatus): void;
  reject(purchaseId: string): void;
}

/** With these the backend says that it has not accepted the purchase, and never will. */
const TERMINAL_CODES: readonly unknown[] = [
  'PURCHASE_PREPARATION_EXPIRED',
  'PURCHASE_AUTHORIZATION_INVALID',
  'PURCHASE_ACTIVE',
  'PURCHASE_SIGNER_NOT_READY',
  'PURCHASE_ACCOUNT_CHANGED',
  'PURCHASE_CASH_CHANGED',
  'INVALID_PURCHASE_ID',
  'INVALID_REQUEST',
  'WELCOME_UNAVAILABLE',
  'PREDICTION_OUTCOME_MISMATCH',
];

/** By then the backend tells of a purchase that it has accepted. */
const LISTED_WITHIN_MS = 3000;

const runs = new Map<string, { purchaseId: string; result: Promise<PredictionPurchaseStatus> }>();

/**
 * Signs a prepared purchase and sends it, once. A second call for the same purchase shares the result; one for
 * another purchase of the account is refused. When it fails and the attempt is still saved, the outcome is unknown.
 */
export function executePurchase(request: PurchaseExecutionRequest): Promise<PredictionPurchaseStatus> {
  const { account } = request;
  const { purchaseId } = request.preparation;
  const running = runs.get(account);
  if (running?.purchaseId === purchaseId) return running.result;
  if (running) return Promise.reject(new Error(PURCHASE_BUSY_MESSAGE));
  const result = run(request).finally(() => {
    runs.delete(account);
    request.onPhase?.(undefined);
  });
  runs.set(account, { purchaseId, result });
  return result;
}

async function run(request: PurchaseExecutionRequest): Promise<PredictionPurchaseStatus> {
  const { purchaseId, preparationId, executionExpiresAt, terms } = request.preparation;
  assertReady(request);
  request.onPhase?.('signing');
  const authorizations: ExecutePurchaseRequest['authorizations'] = [];
  for (const entry of request.preparation.authorizations) {
    assertReady(request);
    authorizations.push({ authorizationId: entry.authorizationId, signature: await sign(entry, request) });
  }
  assertReady(request);
  request.onPhase?.('submitting');
  request.persist({ ...request.context, purchaseId, preparationId, executionExpiresAt, terms });
  const status = await send({ purchaseId, preparationId, authorizations }, request);
  request.observe(status);
  return status;
}

function assertReady(request: PurchaseExecutionRequest): void {
  assertPurchaseSelection(request.preparation, request.selection);
  if (!request.isActive()) throw new Error(PURCHASE_ACCOUNT_MESSAGE);
  if (timeLeftOf(request.preparation) <= 0) throw new Error(PURCHASE_EXPIRED_MESSAGE);
}

function sign(entry: PredictionPurchaseAuthorization, request: PurchaseExecutionRequest): Promise<unknown> {
  const { owner } = request;
  switch (entry.kind) {
    case 'hip4_account_setup':
      if (!sameEvmAddress(entry.ownerAddress, owner)) throw new Error('Setup owner mismatch');
      return request.signHip4Source(entry.typedData, owner);
    case 'polymarket_source_transfer':
      return request.signPolymarketSource(entry.typedData, owner);
    case 'hip4_send_asset':
      return request.signHip4Source(entry.action.typedData, owner);
    case 'polymarket_target_order':
      return request.signPolymarketTarget(entry.orderData, owner);
    case 'hip4_target_order':
      return request.signHip4Target(entry.action, owner);
  }
}

async function send(body: ExecutePurchaseRequest, request: PurchaseExecutionRequest) {
  const { client } = request;
  const { purchaseId } = body;
  const find = () =>
    client.getPredictionPurchase(purchaseId).catch((failure: unknown) => {
      if (isRecord(failure) && failure.status === 404) return undefined;
      throw failure;
    });
  try {
    return await client.executePredictionPurchase(body);
  } catch (error) {
    const isRefused = isRecord(error) && TERMINAL_CODES.includes(error.code);
    // A refusal, too, may answer a repeat of a request that went through.
    const trace = isRefused && (await findRefused(find, LISTED_WITHIN_MS));
    const found = trace ? trace.kind === 'there' && trace.found : await find().catch(() => undefined);
    if (found) return found;
    if (trace && trace.kind === 'not there') request.reject(purchaseId);
    throw error;
  }
}
