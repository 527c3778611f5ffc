import { predictionsPaths } from '@/core/backendPaths';
import { isRecord } from '@/core/records';
import { invalidExecutionError } from '../transport/errors';
import type { PredictionsTransport } from '../transport/PredictionsTransport';
import { parsePredictionPurchasePreparation, parsePredictionPurchaseStatus } from './purchaseReaders';
import type {
  ExecutePurchaseRequest,
  PredictionPurchasePreparation,
  PredictionPurchaseRequest,
  PredictionPurchaseStatus,
  WelcomePurchaseRequest,
} from './purchaseRecords';

interface CallOptions {
  signal?: AbortSignal;
}

/** Writes are never sent twice: a refused token fails them, and their outcome is read back by id. */
const write = { structuredErrors: true, refreshOnUnauthorized: false } as const;
const read = { structuredErrors: true } as const;

/** One-click purchases: prepare, sign, execute, follow. */
export const purchaseOperations = (api: PredictionsTransport) => ({
  async preparePredictionPurchase(
    request: PredictionPurchaseRequest,
    { signal }: CallOptions = {},
  ): Promise<PredictionPurchasePreparation> {
    const path = '/predictions/purchases/prepare';
    const answer = await api.request('POST', path, { ...write, body: request, signal });
    const preparation = parsePredictionPurchasePreparation(answer);
    if (!answersRequest(preparation, request)) throw invalidExecutionError();
    return preparation;
  },

  async prepareWelcomePredictionPurchase(
    request: WelcomePurchaseRequest,
    { signal }: CallOptions = {},
  ): Promise<PredictionPurchasePreparation> {
    const answer = await api.request('POST', '/predictions/purchases/prepare-welcome', {
      ...write,
      body: request,
      headers: { 'X-Nuvra-Welcome-Budget': '1.10' },
      signal,
    });
    const preparation = parsePredictionPurchasePreparation(answer);
    if (!answersWelcome(preparation, request)) throw invalidExecutionError();
    return preparation;
  },

  async executePredictionPurchase(
    request: ExecutePurchaseRequest,
    { signal }: CallOptions = {},
  ): Promise<PredictionPurchaseStatus> {
    const path = '/predictions/purchases/execute';
    const status = parsePredictionPurchaseStatus(
      await api.request('POST', path, { ...write, body: request, signal }),
    );
    if (status.purchaseId !== request.purchaseId || status.preparationId !== request.preparationId) {
      throw invalidExecutionError();
    }
    return status;
  },

  async getActivePredictionPurchase({
    signal,
  }: CallOptions = {}): Promise<PredictionPurchaseStatus | undefined> {
    const answer = await api.request('GET', '/predictions/purchases/active', { ...read, signal });
    if (!isRecord(answer) || !Object.hasOwn(answer, 'purchase')) throw invalidExecutionError();
    return answer.purchase === null ? undefined : parsePredictionPurchaseStatus(answer.purchase);
  },

  /** Fails with status 404 when the backend has no such purchase. */
  async getPredictionPurchase(
    purchaseId: string,
    { signal }: CallOptions = {},
  ): Promise<PredictionPurchaseStatus> {
    const path = predictionsPaths.purchase(purchaseId);
    const status = parsePredictionPurchaseStatus(await api.request('GET', path, { ...read, signal }));
    if (status.purchaseId !== purchaseId) throw invalidExecutionError();
    return status;
  },
});

/** The preparation is for exactly what was asked. */
function answersRequest(
  { purchaseId, terms, authorizations }: PredictionPurchasePreparation,
  request: PredictionPurchaseRequest,
): boolean {
  const isSame =
    purchaseId === request.purchaseId &&
    terms.platform === request.platform &&
    terms.marketId === request.marketId &&
    (request.outcome === undefined || terms.outcome === request.outcome) &&
    (terms.platform !== 'polymarket' || terms.outcomeTokenId === request.outcomeTokenId);
  if (!isSame) return false;
  return authorizations.every((entry) => {
    if (entry.kind === 'hip4_account_setup') return request.allowHip4Setup === true;
    if (entry.kind !== 'hip4_target_order' || !request.agentAddress) return true;
    const expected: unknown = entry.action.expectedAgentAddress;
    return typeof expected === 'string' && expected.toLowerCase() === request.agentAddress.toLowerCase();
  });
}

function answersWelcome(
  { purchaseId, terms, authorizations }: PredictionPurchasePreparation,
  request: WelcomePurchaseRequest,
): boolean {
  const order = authorizations.find((entry) => entry.kind === 'polymarket_target_order');
  const maker: unknown = order?.orderData.maker;
  return (
    purchaseId === request.purchaseId &&
    terms.marketId === request.marketId &&
    terms.platform === 'polymarket' &&
    terms.outcome === (request.outcomeIndex === 0 ? 'YES' : 'NO') &&
    terms.sponsorship !== undefined &&
    typeof maker === 'string' &&
    request.accountId === `managed:${maker.toLowerCase()}`
  );
}
