import { randomUUID } from '@/platform/crypto';

/** An id for an event, a session or an installation. It only tells things apart; nothing is guarded by it. */
export function createAnalyticsId(): string {
  try {
    return randomUUID();
  } catch {
    return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) => {
      const digit = Math.floor(Math.random() * 16);
      return (place === 'x' ? digit : (digit & 0x3) | 0x8).toString(16);
    });
  }
}

const occurrences = new WeakMap<object, string>();

/** One id for one thrown error object, so that the events and reports it causes can be joined. */
export function getAnalyticsErrorOccurrenceId(error: unknown): string {
  if (typeof error !== 'object' || error === null) return createAnalyticsId();
  const id = occurrences.get(error) ?? createAnalyticsId();
  occurrences.set(error, id);
  return id;
}
