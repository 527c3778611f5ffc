/*
 * Sends a milestone event and then stores a flag on the device, under a key made of person and
 * milestone, that stops later ones. Calls that overlap share one promise through a map in memory,
 * because the flag is not yet written while the first is running. The public function fixes the
 * person before its first wait, lets earlier identity work finish, and flushes the queue at the
 * end.
 */
import type { UnknownRecord } from '@/core/records';
import { asyncStorage } from '@/platform/asyncStorage';
import { capture } from './delivery/capture';
import { flushAnalytics } from './delivery/deliveryQueue';
import { type ActivationMilestone, ANALYTICS_EVENTS } from './events';
import { baseProperties, captureAnalyticsContext } from './identity';

const underWay = new Map<string, Promise<void>>();

/** Records that the person reached a milestone, once for each installation and person. */
export async function trackActivationMilestone(
  milestone: ActivationMilestone,
  properties: UnknownRecord = {},
): Promise<void> {
  const { id, barrier } = captureAnalyticsContext();
  const distinctId = await id;
  await barrier;
  await captureMilestone(distinctId, milestone, properties);
  await flushAnalytics();
}

export function captureMilestone(
  distinctId: string,
  milestone: ActivationMilestone,
  properties: UnknownRecord,
): Promise<void> {
  const flagKey = `nuvra.analytics.activation.v2.${distinctId}.${milestone}`;
  // No wait lies between this lookup and the set below, so a second caller finds the running
  // promise; its own properties are then not used.
  const running = underWay.get(flagKey) ?? captureOnce(flagKey, distinctId, milestone, properties);
  underWay.set(flagKey, running);
  return running;
}

async function captureOnce(
  flagKey: string,
  distinctId: string,
  milestone: ActivationMilestone,
  properties: UnknownRecord,
): Promise<void> {
  try {
    if ((await asyncStorage.getItem(flagKey)) === 'true') return;
    const accepted = await capture(
      ANALYTICS_EVENTS.ACTIVATION_MILESTONE_REACHED,
      distinctId,
      {
        ...baseProperties(),
        ...properties,
        milestone,
        evidence: 'client_observed',
        deduplication_scope: 'installation_user',
      },
      new Date().toISOString(),
    );
    // An event that was not accepted leaves no flag, so the milestone can be tried again.
    if (accepted) await asyncStorage.setItem(flagKey, 'true');
  } catch {
    // The milestone is recorded the next time it is reached.
  } finally {
    underWay.delete(flagKey);
  }
}
