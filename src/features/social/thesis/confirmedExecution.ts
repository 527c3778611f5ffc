import { readStandingWord } from '@/core/trading/orders/unifiedOrder';

const CONFIRMED = new Set([
  'FILLED',
  'PARTIALLY_FILLED',
  'CONFIRMED',
  'MATCHED',
  'MINED',
  'TRADE_STATUS_CONFIRMED',
]);
const FILLED = new Set(['FILLED', 'PARTIALLY_FILLED']);

interface ThesisExecution {
  status?: string | null;
  fillReceipt?: { state?: string | null } | null;
}

const plain = (word: string | null | undefined) => word?.trim().toUpperCase() ?? '';

/** Whether an order has traded, so that there is something to write about. */
export const isConfirmedThesisExecution = (execution: ThesisExecution | null | undefined): boolean =>
  FILLED.has(plain(execution?.fillReceipt?.state)) || CONFIRMED.has(readStandingWord(execution?.status));
