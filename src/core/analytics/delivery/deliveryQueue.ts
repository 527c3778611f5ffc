import { isRecord, parseJson, readText, type UnknownRecord } from '@/core/records';
import { asyncStorage } from '@/platform/asyncStorage';
import { SerialQueue } from '@/platform/SerialQueue';

interface AnalyticsPayload {
  event: string;
  distinct_id: string;
  uuid: string;
  /** ISO 8601, in UTC. */
  timestamp: string;
  properties: UnknownRecord;
}

interface AnalyticsQueueEntry {
  host: string;
  apiKey: string;
  payload: AnalyticsPayload;
}

export interface AnalyticsDeliveryHealth {
  accepted: number;
  delivered: number;
  dropped: number;
  storageFailures: number;
  deliveryFailures: number;
  lastStatus: number | null;
  pending: number;
}

const QUEUE_KEY = 'nuvra.analytics.queue.v1';
const MOST_ENTRIES = 500;
const LONGEST_AGE_MS = 7 * 24 * 60 * 60 * 1000;
const LONGEST_PAYLOAD = 32_000;
const SENDS_PER_RUN = 50;
const SEND_TIMEOUT_MS = 10_000;
const SHORTEST_WAIT_MS = 5_000;
const LONGEST_WAIT_MS = 60_000;
/** The service will never take such an event. Any other failure may pass, so the event waits. */
const permanentFailureStatuses = new Set([400, 413, 422]);

let queue: AnalyticsQueueEntry[] | undefined;
const changes = new SerialQueue();
let running: Promise<void> | undefined;
let retryTimer: ReturnType<typeof setTimeout> | undefined;
let retryAttempt = 0;
const health = {
  accepted: 0,
  delivered: 0,
  dropped: 0,
  storageFailures: 0,
  deliveryFailures: 0,
  lastStatus: null as number | null,
};

/** Adds an event to the queue on the device. True when it is stored and will survive a restart. */
export async function enqueueAnalytics(
  host: string,
  apiKey: string,
  payload: AnalyticsPayload,
): Promise<boolean> {
  try {
    if (JSON.stringify(payload).length > LONGEST_PAYLOAD) {
      health.dropped += 1;
      return false;
    }
    return await changes.run(async () => {
      const entries = dropExpired(await loadQueue());
      if (entries.length >= MOST_ENTRIES) {
        health.dropped += entries.splice(0, entries.length - MOST_ENTRIES + 1).length;
      }
      entries.push({ host, apiKey, payload });
      health.accepted += 1;
      return await saveQueue(entries);
    });
  } catch {
    health.storageFailures += 1;
    return false;
  }
}

/**
 * Sends what is queued, oldest first. While the queue waits after a failure this does nothing, unless
 * `force` is set. Never rejects.
 */
export function flushAnalytics(force = false): Promise<void> {
  if (running) return running;
  if (retryTimer !== undefined) {
    if (!force) return Promise.resolve();
    clearTimeout(retryTimer);
    retryTimer = undefined;
  }
  running = runFlush();
  return running;
}

export function getAnalyticsDeliveryHealth(): AnalyticsDeliveryHealth {
  return { ...health, pending: queue?.length ?? 0 };
}

async function runFlush(): Promise<void> {
  try {
    await sendQueued();
  } catch {
    health.storageFailures += 1;
    scheduleRetry();
  }
  running = undefined;
  if (queue?.length) scheduleRetry();
}

async function sendQueued(): Promise<void> {
  for (let sent = 0; sent < SENDS_PER_RUN; sent += 1) {
    const head = await changes.run(async () => {
      const entries = await loadQueue();
      const before = entries.length;
      if (dropExpired(entries).length < before) await saveQueue(entries);
      return entries[0];
    });
    if (!head) return;
    if (!(await isSettledBySending(head))) return;
    await changes.run(async () => {
      // Events may have joined meanwhile, so the sent one is found by its id.
      queue = (await loadQueue()).filter(({ payload }) => payload.uuid !== head.payload.uuid);
      await saveQueue(queue);
    });
  }
}

/** True when the event is delivered, or refused for good; false when it has to wait. */
async function isSettledBySending(entry: AnalyticsQueueEntry): Promise<boolean> {
  let status: number;
  try {
    status = await send(entry);
  } catch {
    health.deliveryFailures += 1;
    return false;
  }
  health.lastStatus = status;
  if (status >= 200 && status < 300) {
    health.delivered += 1;
    retryAttempt = 0;
    return true;
  }
  if (permanentFailureStatuses.has(status)) {
    health.dropped += 1;
    return true;
  }
  health.deliveryFailures += 1;
  return false;
}

async function send({ host, apiKey, payload }: AnalyticsQueueEntry): Promise<number> {
  const { event, distinct_id, uuid, timestamp, properties } = payload;
  const abort = new AbortController();
  const timeLimit = setTimeout(() => abort.abort(), SEND_TIMEOUT_MS);
  try {
    const response = await fetch(`${host.replace(/\/+$/, '')}/i/v0/e/`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ api_key: apiKey, event, distinct_id, uuid, timestamp, properties }),
      signal: abort.signal,
    });
    return response.status;
  } finally {
    clearTimeout(timeLimit);
  }
}

function scheduleRetry(): void {
  if (retryTimer !== undefined) return;
  const delay = Math.min(LONGEST_WAIT_MS, SHORTEST_WAIT_MS * 2 ** Math.min(retryAttempt, 4));
  retryAttempt += 1;
  retryTimer = setTimeout(() => {
    retryTimer = undefined;
    // A run that is still going starts a new timer when it ends with events left.
    if (!running) void flushAnalytics();
  }, delay);
}

async function loadQueue(): Promise<AnalyticsQueueEntry[]> {
  if (queue) return queue;
  const stored = parseJson((await asyncStorage.getItem(QUEUE_KEY)) ?? '');
  const entries = Array.isArray(stored) ? stored.map(readEntry).filter((entry) => entry !== undefined) : [];
  queue = entries.filter(isFresh).slice(-MOST_ENTRIES);
  return queue;
}

async function saveQueue(entries: readonly AnalyticsQueueEntry[]): Promise<boolean> {
  try {
    await asyncStorage.setItem(QUEUE_KEY, JSON.stringify(entries));
    return true;
  } catch {
    health.storageFailures += 1;
    return false;
  }
}

function dropExpired(entries: AnalyticsQueueEntry[]): AnalyticsQueueEntry[] {
  const fresh = entries.filter(isFresh);
  health.dropped += entries.length - fresh.length;
  entries.splice(0, entries.length, ...fresh);
  return entries;
}

function isFresh({ payload }: AnalyticsQueueEntry): boolean {
  // biome-ignore lint/plugin/phoneClock: the phone wrote this time
  return Date.parse(payload.timestamp) > Date.now() - LONGEST_AGE_MS;
}

function readEntry(value: unknown): AnalyticsQueueEntry | undefined {
  if (!isRecord(value) || !isRecord(value.payload)) return undefined;
  const { payload } = value;
  const host = readText(value.host);
  const apiKey = readText(value.apiKey);
  const event = readText(payload.event);
  const distinctId = readText(payload.distinct_id);
  const uuid = readText(payload.uuid);
  const timestamp = readText(payload.timestamp);
  if (!host || !apiKey || !event || !distinctId || !uuid || !timestamp) return undefined;
  const properties = isRecord(payload.properties) ? payload.properties : {};
  return { host, apiKey, payload: { event, distinct_id: distinctId, uuid, timestamp, properties } };
}
