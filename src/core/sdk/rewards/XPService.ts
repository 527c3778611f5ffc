/*
 * Fetches the XP log and reduces the answer to its data and total.
 */
import { isRecord } from '@/core/records';
import { BaseService, type RequestOptions } from '../BaseService';

/** What a person's actions have earned so far. */
export class XPService extends BaseService {
  async getLogs(query: RequestOptions['params'] = {}): Promise<{ data: unknown; total: unknown }> {
    const answer = await this.get('/xp/logs', { params: query });
    // A body that is no record gives undefined data and a total of 0.
    const body = isRecord(answer) ? answer : {};
    return { data: body.data, total: body.total ?? 0 };
  }
}
