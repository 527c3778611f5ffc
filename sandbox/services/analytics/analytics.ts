/*
 * Takes in product events over HTTP, checks their shape and keeps the newest ones in memory, where
 * a second route shows them. A request must pass the key check before its event is read, and only
 * a well-formed event reaches the list.
 */
import { defineState, type Sandbox } from '../../sandbox.ts';

export interface CapturedEvent {
  event: string;
  distinct_id: string;
  uuid: string;
  timestamp: string;
  properties: Record<string, unknown>;
}

const MOST_KEPT = 2000;

/** Every product event that arrived, in order. */
export const capturedEvents = defineState(() => [] as CapturedEvent[]);

/** The product-analytics service: one event for each request; an event sent twice counts once. */
export function analytics(sandbox: Sandbox): void {
  sandbox.app.post('/i/v0/e/', async (c) => {
    const body = (await c.req.json().catch(() => undefined)) as Record<string, unknown> | undefined;
    // Only the form of the key is checked. A body that is not JSON ends here as well, because its
    // key reads as "undefined".
    if (!/^[a-z]{3}_[A-Za-z\d]{44}$/.test(String(body?.api_key))) {
      return c.json({ type: 'authentication_error', detail: 'Project API key invalid.' }, 401);
    }
    const event = readEvent(body);
    if (!event) return c.json({ type: 'validation_error', detail: 'Malformed event.' }, 400);
    const events = capturedEvents(sandbox);
    if (!events.some(({ uuid }) => uuid === event.uuid)) events.push(event);
    // A request adds one event at most, so dropping the single oldest is enough: 2001 become 2000
    // again. An event that was dropped is no longer known as a duplicate.
    if (events.length > MOST_KEPT) events.shift();
    return c.json({ status: 1 });
  });

  // For people and browser tests: what arrived.
  sandbox.app.get('/sandbox/analytics', (c) => c.json(capturedEvents(sandbox)));
}

function readEvent(body: Record<string, unknown> | undefined): CapturedEvent | undefined {
  const { event, distinct_id, uuid, timestamp, properties } = body ?? {};
  const isEvent =
    typeof event === 'string' &&
    event !== '' &&
    typeof distinct_id === 'string' &&
    distinct_id !== '' &&
    /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/.test(String(uuid)) &&
    /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/.test(String(timestamp)) &&
    typeof properties === 'object' &&
    properties !== null;
  if (!isEvent) return undefined;
  return {
    event,
    distinct_id,
    uuid: String(uuid),
    timestamp: String(timestamp),
    properties: properties as Record<string, unknown>,
  };
}
