import type { UnknownRecord } from '@/core/records';
import { createAnalyticsId } from '../analyticsId';
import { reportingSettings } from '../settings';
import { enqueueAnalytics } from './deliveryQueue';
import { sanitizeAnalyticsProperties } from './sanitizer';

/** Queues one event, cleaned of everything private. True when it is stored for delivery. */
export async function capture(
  event: string,
  distinctId: string,
  properties: UnknownRecord,
  timestamp: string,
): Promise<boolean> {
  const { analyticsOrigin, analyticsKey } = reportingSettings;
  if (!analyticsOrigin || !analyticsKey) return false;
  return await enqueueAnalytics(analyticsOrigin, analyticsKey, {
    event,
    distinct_id: distinctId,
    uuid: createAnalyticsId(),
    timestamp,
    properties: sanitizeAnalyticsProperties(properties),
  });
}
