import { isRecord, readText } from '@/core/records';

/**
 * What a failure says of itself. The backend's and the vault's messages are written for people; what the platform
 * says of a lost answer, such as "Failed to fetch", is not.
 */
export function messageOf(error: unknown): string | undefined {
  if (!isRecord(error) || error instanceof TypeError) return undefined;
  return UNANSWERED.includes(error.code) ? undefined : readText(error.message);
}

const UNANSWERED: unknown[] = ['NETWORK_ERROR', 'TIMEOUT'];
