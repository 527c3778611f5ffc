import { isRecord, readNumber } from '@/core/records';
import { BaseService } from '../BaseService';

interface RecordedTransaction {
  status: unknown;
  xpAwarded?: number;
  xpReason?: unknown;
}

/** Tells the backend of completed wallet transactions, which may earn XP. */
export class TransactionsService extends BaseService {
  async recordTransaction(record: object): Promise<RecordedTransaction> {
    const answer = await this.post('/transactions/record', record);
    const body = isRecord(answer) ? answer : {};
    return {
      status: body.status ?? 'ok',
      xpAwarded: readNumber(body.xpAwarded),
      xpReason: body.xpReason,
    };
  }
}
