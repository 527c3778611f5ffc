import { isRecord } from '@/core/records';

/** What went wrong with a transaction, as one line: the chain reports it as nested records. */
export function formatSolanaError(error: unknown): string {
  if (typeof error === 'string') return error;
  if (typeof error !== 'object' || error === null) return 'Transaction failed';
  if (!('InstructionError' in error) || !Array.isArray(error.InstructionError)) {
    const message = 'message' in error ? error.message : undefined;
    return typeof message === 'string' && message !== '' ? message : JSON.stringify(error);
  }
  const [index, detail] = error.InstructionError as unknown[];
  const failed = `Instruction ${index} failed: `;
  if (!isRecord(detail)) return failed + JSON.stringify(detail);
  const [[key, value] = []] = Object.entries(detail);
  return failed + key + (value === null || value === undefined ? '' : ` (${value})`);
}
