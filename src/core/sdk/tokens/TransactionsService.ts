import { isFiniteNumber, isRecord } from '@/core/records';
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
      xpAwarded: isFiniteNumber(body.xpAwarded) ? body.xpAwarded : undefined,
      xpReason: body.xpReason,
    };
  }
}
