import type { UnknownRecord } from '@/core/records';
import { ENVIRONMENT } from '@/core/sdk/environment';
import { asyncStorage } from '@/platform/asyncStorage';
import { build } from '@/platform/build';
import { createAnalyticsId } from './analyticsId';
import { capture } from './delivery/capture';
import { flushAnalytics } from './delivery/deliveryQueue';

/** Who an event belongs to, and when: taken before any wait, so that a later sign-in changes nothing. */
export interface AnalyticsContext {
  readonly id: string | Promise<string>;
  /** Identity work that was under way; the event is queued after it. */
  readonly barrier: Promise<unknown>;
  readonly properties: UnknownRecord;
  readonly identified: boolean;
}

const ANONYMOUS_ID_KEY = 'nuvra.analytics.anonymous_id';
export const GUEST_CONVERSION_KEY = 'nuvra.analytics.guest_conversion_pending';

let anonymousId: string | undefined;
let identifiedId: string | undefined;
let anonymousIdLoad: Promise<string> | undefined;
let sessionId: string | undefined;
/** Grows with every reset; a load that was started before one changes nothing any more. */
let generation = 0;
let barrier: Promise<unknown> = Promise.resolve();

/** Gives the installation's anonymous id, loading or making it when it is first needed. */
export function initAnalytics(): Promise<string> {
  anonymousIdLoad ??= loadAnonymousId(generation);
  return anonymousIdLoad;
}

export function captureAnalyticsContext(): AnalyticsContext {
  return {
    id: identifiedId ?? anonymousId ?? initAnalytics(),
    barrier,
    properties: baseProperties(),
    identified: identifiedId !== undefined,
  };
}

/** Events belong to this person from now on; the first time, what they did as a guest is linked to them. */
export async function identify(userId: unknown, person: UnknownRecord = {}): Promise<void> {
  if (userId === null || userId === undefined || userId === '') return;
  const distinctId = String(userId);
  const guestId = identifiedId === undefined ? (anonymousId ?? initAnalytics()) : undefined;
  identifiedId = distinctId;
  const properties = baseProperties();
  const timestamp = new Date().toISOString();
  await afterIdentityWork(async () => {
    const linkedId = await guestId;
    await capture(
      '$identify',
      distinctId,
      {
        ...properties,
        ...(linkedId && { $anon_distinct_id: linkedId }),
        $set: person,
        $process_person_profile: true,
      },
      timestamp,
    );
  });
  await flushAnalytics();
}

/** Forgets the person: a new anonymous id and a new session, at once. */
export async function resetAnalyticsIdentity(): Promise<void> {
  generation += 1;
  const earlierLoad = anonymousIdLoad;
  const id = newAnonymousId();
  identifiedId = undefined;
  anonymousId = id;
  anonymousIdLoad = Promise.resolve(id);
  renewAnalyticsSession();
  await afterIdentityWork(async () => {
    await earlierLoad;
    await asyncStorage.setItem(ANONYMOUS_ID_KEY, id);
    await asyncStorage.removeItem(GUEST_CONVERSION_KEY);
  });
}

export function renewAnalyticsSession(): void {
  sessionId = createAnalyticsId();
}

export function baseProperties(): UnknownRecord {
  sessionId ??= createAnalyticsId();
  return {
    app_version: build.version,
    build_number: build.androidVersionCode,
    environment: ENVIRONMENT,
    is_development_build: false,
    platform: 'android',
    app_ownership: build.ownership,
    analytics_schema_version: 2,
    event_source: 'mobile',
    $session_id: sessionId,
  };
}

async function loadAnonymousId(startedIn: number): Promise<string> {
  let id: string;
  try {
    id = (await asyncStorage.getItem(ANONYMOUS_ID_KEY)) || newAnonymousId();
    if (startedIn === generation) await asyncStorage.setItem(ANONYMOUS_ID_KEY, id);
  } catch {
    // Good for this run only.
    id = newAnonymousId();
  }
  if (startedIn === generation) anonymousId = id;
  return id;
}

function newAnonymousId(): string {
  return `anon_${createAnalyticsId()}`;
}

/** Runs identity work in the order it was asked for; events tracked later wait for it. */
function afterIdentityWork(work: () => Promise<void>): Promise<unknown> {
  barrier = barrier.then(work).catch(() => undefined);
  return barrier;
}
