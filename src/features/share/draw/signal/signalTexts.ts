import { MISSING } from '@/core/figures';
import { isFiniteNumber } from '@/core/records';
import type { ShareCardMarketSignal } from '../../cards/shareCard';
import { clampProbability, formatPrintedCents } from '../../shareFormat';

/** 0.415 → "42%". */
export const formatSignalChance = (probability: number): string =>
  isFiniteNumber(probability) ? `${Math.round(clampProbability(probability) * 100)}%` : MISSING;

/** What the card asks of whoever sees it. */
export function getMarketSignalCta({ status, winner, stance }: ShareCardMarketSignal): string {
  if (status === 'resolved') {
    return winner ? `The result: ${winner}. Make your next call on Nuvra.` : 'Make your next call on Nuvra.';
  }
  if (status === 'pending') return 'Trading is over. The result is still to come.';
  // A game that has closed may well be decided.
  if (status === 'closed') return 'Trading is over. What was your call?';
  if (!stance) return 'What’s your call?';
  return `I’m on ${stance.outcome} at ${formatPrintedCents(stance.entryPrice)}. What’s your call?`;
}
