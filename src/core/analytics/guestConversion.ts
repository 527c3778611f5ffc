import { isRecord, parseJson, type UnknownRecord } from '@/core/records';
import { asyncStorage } from '@/platform/asyncStorage';
import { sanitizeAnalyticsProperties } from './delivery/sanitizer';
import { ANALYTICS_EVENTS } from './events';
import { GUEST_CONVERSION_KEY } from './identity';
import { track } from './track';

/** A guest set out to sign in; what led them there is kept until they have. */
export async function markGuestConversionStarted(properties: UnknownRecord = {}): Promise<void> {
  try {
    await asyncStorage.setItem(GUEST_CONVERSION_KEY, JSON.stringify(sanitizeAnalyticsProperties(properties)));
  } catch {
    // One conversion goes uncounted.
  }
}

export async function trackGuestConversionCompleted(properties: UnknownRecord = {}): Promise<void> {
  try {
    const started = parseJson((await asyncStorage.getItem(GUEST_CONVERSION_KEY)) ?? '');
    if (!isRecord(started)) return;
    const tracked = track(ANALYTICS_EVENTS.GUEST_CONVERTED, { ...started, ...properties });
    // Not after the delivery: by then the next guest may have set out.
    await asyncStorage.removeItem(GUEST_CONVERSION_KEY);
    await tracked;
  } catch {
    // Nothing was read, so nothing is sent.
  }
}
