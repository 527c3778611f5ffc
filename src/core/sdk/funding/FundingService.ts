import { segment } from '@/core/backendPaths';
import { isRecord } from '@/core/records';
import { BaseService, type RequestOptions } from '../BaseService';
import {
  type DepositIntent,
  type DepositIntentStatus,
  parseDepositIntent,
  parseDepositIntentStatus,
  parseDepositIntents,
} from './depositIntent';

const INTENTS = '/v1/funding/deposit-intents';

/** The ways to add funds, and the deposits that people have announced. */
export class FundingService extends BaseService {
  getDepositOptions(): Promise<unknown> {
    return this.get('/v1/funding/deposit-options');
  }

  async createDepositIntent(request: object, idempotencyKey?: string): Promise<DepositIntent> {
    const headers = idempotencyKey ? { 'X-Idempotency-Key': idempotencyKey } : undefined;
    return parseDepositIntent(field(await this.post(INTENTS, request, { headers }), 'intent'));
  }

  async getDepositIntent(intentId: string): Promise<DepositIntent> {
    return parseDepositIntent(field(await this.get(`${INTENTS}/${segment(intentId)}`), 'intent'));
  }

  async listDepositIntents(query: RequestOptions['params'] = {}): Promise<DepositIntent[]> {
    return parseDepositIntents(field(await this.get(INTENTS, { params: query }), 'intents'));
  }

  async getDepositIntentStatus(intentId: string): Promise<DepositIntentStatus> {
    return parseDepositIntentStatus(await this.get(`${INTENTS}/${segment(intentId)}/status`), intentId);
  }
}

const field = (body: unknown, name: string): unknown => (isRecord(body) ? body[name] : undefined);
