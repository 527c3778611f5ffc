import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { isRecord } from '@/core/records';

/**
 * The events of an answer that cards can be drawn from. A record that lacks a part is left out, and so is a market:
 * neither may take the rest of a feed with it.
 */
export function readEvents(records: readonly unknown[]): UnifiedEvent[] {
  return records.filter(isEvent).map((event) => {
    const markets = event.markets?.filter(isMarket);
    return markets?.length === event.markets?.length ? event : { ...event, markets };
  });
}

/** An answer about one event, which is an error where nothing can be drawn from it. */
export function readEvent(answer: unknown): UnifiedEvent {
  const [event] = readEvents([answer]);
  if (!event) throw new Error('Unexpected event payload');
  return event;
}

const isText = (value: unknown) => value == null || typeof value === 'string';
const isList = (value: unknown) => value == null || Array.isArray(value);

const isEvent = (value: unknown): value is UnifiedEvent =>
  isRecord(value) &&
  typeof value.id === 'string' &&
  isRecord(value.platformIds) &&
  [value.title, value.slug].every(isText) &&
  [value.tags, value.markets].every(isList);

const isMarket = (value: unknown): boolean =>
  isRecord(value) &&
  isRecord(value.chain) &&
  [value.question, value.groupItemTitle].every(isText) &&
  Array.isArray(value.outcomes) &&
  value.outcomes.every((outcome) => isRecord(outcome) && typeof outcome.name === 'string');
