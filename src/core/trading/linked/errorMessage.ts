import { isRecord, readText } from '@/core/records';

/** What a failure says of itself. The backend's and the vault's messages are written for people. */
export const messageOf = (error: unknown): string | undefined =>
  isRecord(error) ? readText(error.message) : undefined;
