import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { AnyText, anyRecord, FilledText, maybe, validItems } from '@/core/schemas';
import { noteOwner } from '@/core/session/owner';
import { BaseService } from '../BaseService';
import { invalidParameter, NuvraError } from '../NuvraError';
import { readAnswer } from '../readAnswer';

/** The bridge's own record of one request; `status` says how far it is, and is empty when nobody knows. */
const RelayStatus = v.pipe(
  anyRecord(),
  v.looseObject({
    status: AnyText,
    /** On the destination chain, the latest last. */
    txHashes: maybe(validItems(FilledText)),
  }),
);
type RelayStatus = v.InferOutput<typeof RelayStatus>;

const isInvalid = (error: unknown) => error instanceof NuvraError && [400, 422].includes(error.status);

const SETTLED = ['success', 'failure', 'refund', 'refunded'];

/** Moving value between chains over the Relay bridge. */
export class BridgeService extends BaseService {
  getQuote(request: object): Promise<unknown> {
    return this.askForQuote('/relay/quote', request);
  }

  /** Version 3 of Relay's quotes refuses a `protocolVersion`, which chooses between the versions before. */
  private async askForQuote(path: string, request: object): Promise<unknown> {
    const { protocolVersion, ...others } = request as { protocolVersion?: unknown };
    try {
      return await this.post(path, request);
    } catch (error) {
      if (protocolVersion === undefined || !isInvalid(error)) throw error;
      return this.post(path, others);
    }
  }

  getChains(): Promise<unknown> {
    return this.get('/relay/chains');
  }

  getCurrencies(request: object): Promise<unknown> {
    return this.post('/relay/currencies', request);
  }

  async getDepositAddressQuote(request: { refundTo: string; [field: string]: unknown }): Promise<unknown> {
    if (!request?.refundTo) throw invalidParameter('refundTo is required for deposit address quotes');
    return this.askForQuote('/relay/deposit-address-quote', request);
  }

  async getStatus(requestId: string): Promise<RelayStatus> {
    if (!requestId) throw invalidParameter('requestId is required to fetch Relay status');
    return readAnswer(RelayStatus, await this.get(`/relay/status/${segment(requestId)}`));
  }

  /**
   * Reads until the bridge has settled or the time is up; the last record read may be an unsettled one. It ends with
   * `OwnerChangedError` once the person who asked has signed out.
   */
  async pollStatus(
    requestId: string,
    { intervalMs = 2500, timeoutMs = 120000 }: { intervalMs?: number; timeoutMs?: number } = {},
  ): Promise<RelayStatus> {
    if (!requestId) throw invalidParameter('requestId is required to poll Relay status');
    const owner = noteOwner();
    const interval = Math.max(intervalMs, 1);
    const deadline = Date.now() + Math.max(timeoutMs, 0);
    for (;;) {
      const record = await owner.settle(this.getStatus(requestId));
      const remaining = deadline - Date.now();
      if (SETTLED.includes(record.status) || remaining <= 0) return record;
      await owner.settle(new Promise((resolve) => setTimeout(resolve, Math.min(interval, remaining))));
      if (Date.now() >= deadline) return record;
    }
  }

  async getAppFeeBalances(claimAddress: string): Promise<unknown> {
    if (!claimAddress) throw invalidParameter('claimAddress is required to fetch app fee balances');
    return this.get(`/relay/app-fees/${segment(claimAddress)}/balances`);
  }

  async claimAppFees(
    claimAddress: string,
    request: { chainId: number; currency: string; recipient: string; [field: string]: unknown },
  ): Promise<unknown> {
    if (!claimAddress) throw invalidParameter('claimAddress is required to claim app fees');
    if (!request?.chainId || !request.currency || !request.recipient) {
      throw invalidParameter('chainId, currency and recipient are required to claim app fees');
    }
    return this.post(`/relay/app-fees/${segment(claimAddress)}/claim`, request);
  }
}
