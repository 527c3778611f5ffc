import { readText, type UnknownRecord } from '@/core/records';
import { capture } from './delivery/capture';
import { flushAnalytics } from './delivery/deliveryQueue';
import { isCodeLike } from './delivery/sanitizer';
import { analyticsErrorCategory } from './errors/errorCategory';
import { ANALYTICS_EVENTS, getActivationMilestoneForEvent } from './events';
import { type AnalyticsContext, captureAnalyticsContext } from './identity';
import { captureMilestone } from './milestones';

const devicePlatforms = new Set(['ios', 'android', 'web']);

/**
 * Records something that happened. The event keeps the identity and the time of the call, survives a restart
 * and is delivered once there is a network. Never rejects, and need not be awaited.
 */
export async function track(
  event: string,
  properties: UnknownRecord = {},
  context: AnalyticsContext = captureAnalyticsContext(),
): Promise<void> {
  try {
    const timestamp = new Date().toISOString();
    const eventProperties = describeEvent(properties, context);
    const milestone = getActivationMilestoneForEvent(event, properties);
    const sourceFlow = readText(properties.flow) ?? null;
    await context.barrier;
    const distinctId = await context.id;
    const accepted = await capture(event, distinctId, eventProperties, timestamp);
    if (accepted && milestone) {
      await captureMilestone(distinctId, milestone, {
        ...context.properties,
        $process_person_profile: context.identified,
        source_event: event,
        source_flow: sourceFlow,
      });
    }
    await flushAnalytics();
  } catch {
    // Recording an event never disturbs what it records.
  }
}

export function trackCta(feature: string, cta: string, extra: UnknownRecord = {}): Promise<void> {
  return track(ANALYTICS_EVENTS.CTA_CLICKED, { feature, cta, ...extra });
}

export function trackFilterChange(
  feature: string,
  filter: string,
  value: unknown,
  extra: UnknownRecord = {},
): Promise<void> {
  return track(ANALYTICS_EVENTS.FILTER_CHANGED, { feature, filter, value, ...extra });
}

export function trackFlowStep(flow: string, step: string, extra: UnknownRecord = {}): Promise<void> {
  return track(ANALYTICS_EVENTS.FLOW_STEP_COMPLETED, { flow, step, ...extra });
}

function describeEvent(properties: UnknownRecord, context: AnalyticsContext): UnknownRecord {
  const described: UnknownRecord = { ...properties, ...context.properties };
  // Features call a trading venue their platform; events keep that word for the device's.
  const venue = readText(properties.platform);
  if (venue && !devicePlatforms.has(venue)) described.venue = venue;
  // The error itself stays here; only its kind travels.
  const error = findError(properties);
  if (error) described.error_category = properties.error_category ?? analyticsErrorCategory(error);
  described.$process_person_profile = context.identified;
  return described;
}

function findError({ error, error_message, message, reason }: UnknownRecord): unknown {
  const sentence = typeof reason === 'string' && !isCodeLike(reason) ? reason : undefined;
  return error ?? error_message ?? message ?? sentence;
}
