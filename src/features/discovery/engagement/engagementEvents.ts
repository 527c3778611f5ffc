import { isRecord } from '@/core/records';
import { randomUUID } from '@/platform/crypto';

/** What ties an action to one place of one run of the For You feed. */
export interface PredictionEngagementTracking {
  feedSessionId: string;
  unifiedEventId: string;
  trackingToken: string;
  rank: number;
}

const ACTIONS = [
  'open',
  'bookmark_added',
  'bookmark_removed',
  'not_interested',
  'trade_intent_started',
] as const;
export type PredictionEngagementAction = (typeof ACTIONS)[number];

export interface PredictionEngagementEvent extends PredictionEngagementTracking {
  clientEventId: string;
  occurredAt: string;
  type: PredictionEngagementAction | 'impression';
}

export const isEngagementAction = (type: unknown): type is PredictionEngagementAction =>
  ACTIONS.some((action) => action === type);

/** Trimmed; none when empty or too long. A cut token would name something else. */
export function readShortText(value: unknown, mostCharacters: number): string | undefined {
  const text = typeof value === 'string' ? value.trim() : '';
  return text !== '' && text.length <= mostCharacters ? text : undefined;
}

/** The tracking as it may be sent, or nothing. */
export function normalizeTracking(input: unknown): PredictionEngagementTracking | undefined {
  if (!isRecord(input)) return undefined;
  const feedSessionId = readShortText(input.feedSessionId, 160);
  const unifiedEventId = readShortText(input.unifiedEventId, 320);
  const trackingToken = readShortText(input.trackingToken, 1024);
  const rank = Math.trunc(Number(input.rank));
  if (!feedSessionId || !unifiedEventId || !trackingToken) return undefined;
  return Number.isFinite(rank) && rank >= 1
    ? { feedSessionId, unifiedEventId, trackingToken, rank }
    : undefined;
}

let madeIds = 0;

export function createClientEventId(): string {
  try {
    return randomUUID();
  } catch {
    madeIds += 1;
    return `prediction-engagement-${Date.now().toString(36)}-${madeIds.toString(36)}`;
  }
}
