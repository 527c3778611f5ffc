import Big from 'big.js';
import { messageOf } from '@/core/errorMessage';
import { isRecord } from '@/core/records';

/** What an error says for itself: its message, else its code, else the fallback. */
export function getErrorMessage(error: unknown, fallback: string): string {
  if (error instanceof Error && error.message) return messageOf(error) ?? fallback;
  const { message, code } = isRecord(error) ? error : {};
  const said = [error, message, code].find((text) => typeof text === 'string' && text.trim() !== '');
  return typeof said === 'string' ? said : fallback;
}

/**
 * The one text of an amount wherever it leaves the app: our backend, the provider's quote and the check of its total
 * meet on it.
 */
export const formatFiatAmount = (amount: number): string => new Big(amount).toFixed();
