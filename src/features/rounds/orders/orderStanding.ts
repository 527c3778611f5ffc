import {
  type FillReceipt,
  getOrderOutcome,
  readStandingWord,
  type UnifiedOrderResult,
} from '@/core/trading/orders/unifiedOrder';
import { classifyImmediateBuyReceipt } from './fills';

type OrderAnswer = Pick<UnifiedOrderResult, 'status' | 'fillReceipt'>;

/** How far a market order has come, by the venue's word. */
export interface OrderStanding {
  stage: 'checking_order' | 'matched' | 'mined' | 'confirmed' | 'unfilled' | 'failed';
  /** Only when it settles the order: it proves what was traded, or that nothing was. */
  fillReceipt?: FillReceipt;
}

const STAGES: Readonly<Record<string, OrderStanding['stage']>> = {
  MATCHED: 'matched',
  MINED: 'mined',
  CONFIRMED: 'confirmed',
  FILLED: 'confirmed',
  UNMATCHED: 'unfilled',
  UNFILLED: 'unfilled',
};
/** The venue still has it in hand: no shares yet does not mean none. */
const OPEN_STATUSES = ['LIVE', 'OPEN', 'DELAYED', 'PENDING'];

/** Reads the answer to a submit or to a question about the order. */
export function readOrderStanding(answer: OrderAnswer): OrderStanding {
  const { fillReceipt } = answer;
  const status = readStandingWord(answer.status);
  const outcome = getOrderOutcome(answer, 'MARKET');
  if (outcome === 'rejected') return { stage: 'failed' };
  // Its shares were matched, and can still be confirmed.
  if (status === 'FAILED') return { stage: 'checking_order' };
  const fill = classifyImmediateBuyReceipt(fillReceipt);
  if (fill === 'FILLED') return { stage: STAGES[status] ?? 'matched', fillReceipt };
  if (fill === 'UNFILLED' && !OPEN_STATUSES.includes(status)) return { stage: 'unfilled', fillReceipt };
  return { stage: STAGES[status] ?? (outcome === 'filled' ? 'matched' : 'checking_order') };
}
