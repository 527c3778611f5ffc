/*
 * Turns whatever was thrown into an Error and tells of it twice: as a crash report with tags,
 * fingerprint and a shortened context, and as an analytics event that carries the report's id.
 * Code and status are read from the thrown value itself, since a newly made Error would not have
 * them. When deduplication is asked for, a module-wide map decides first whether the failure goes
 * out, and a held-back repeat produces neither report nor event.
 */
import { isRecord, parseNumeric, readText, type UnknownRecord } from '@/core/records';
import { getAnalyticsErrorOccurrenceId } from '../analyticsId';
import { ANALYTICS_EVENTS } from '../events';
import { track } from '../track';
import { type ReportLevel, reportError } from './crashReporter';
import { analyticsErrorCategory } from './errorCategory';

interface HandledErrorOptions {
  /** The place that caught the error, with dots: "prediction.buy.execute". */
  location: string;
  level?: ReportLevel;
  /**
   * Null and undefined values are dropped, others become text. A tag named like a built-in one
   * replaces it, and "query.family" also enters the fingerprint and the event.
   */
  tags?: Record<string, unknown>;
  /** Identifiers and states only; it is sent as it is. */
  context?: unknown;
  /** Report repeats of the same failure at most every 15 minutes. */
  deduplicate?: boolean;
}

const REPEAT_WINDOW_MS = 15 * 60 * 1000;
const MOST_REMEMBERED = 200;
/**
 * Here "at" is the time of the last report, not of the last repeat. Entries stand in the order of
 * their reports, which the removal of the oldest relies on.
 */
const remembered = new Map<string, { at: number; suppressed: number }>();

/** Reports an error that the app caught and recovered from. Never throws and never waits. */
export function captureHandledError(thrown: unknown, options: HandledErrorOptions): void {
  const { location, level = 'error', deduplicate = false } = options;
  const error = toError(thrown);
  const source = isRecord(thrown) ? thrown : {};
  const code = readText(source.code);
  const status = parseNumeric(source.status);
  const tags = textTags(options.tags);
  const family = tags['query.family'];

  // As a JSON array the parts keep their borders, so "a" with "bc" differs from "ab" with "c". The
  // message is part of the key: a text with a changing number in it makes a new failure each time.
  const failure = JSON.stringify([location, family, error.name, code, status, error.message]);
  const suppressedRepeats = deduplicate ? countRepeats(failure) : 0;
  // Compare with undefined, not for falsiness: 0 means a report without held-back repeats and must
  // go on.
  if (suppressedRepeats === undefined) return;

  // This comes before the event, which needs the returned id.
  const eventId = reportError({
    error,
    level,
    tags: {
      handled: 'true',
      location,
      'error.source': location,
      ...(code !== undefined && { 'error.code': code }),
      ...(status !== undefined && { 'http.status_code': String(status) }),
      ...tags,
    },
    fingerprint: ['{{ default }}', location, family ?? '', code ?? error.name],
    contexts: {
      error_reporting: { suppressed_repeats: suppressedRepeats },
      ...(options.context ? { handled_error: normalizeContext(options.context) } : {}),
    },
  });
  void track(ANALYTICS_EVENTS.APP_ERROR, {
    location,
    error_category: analyticsErrorCategory(thrown),
    severity: level,
    http_status: status,
    query_family: family,
    sentry_event_id: eventId,
    error_occurrence_id: getAnalyticsErrorOccurrenceId(thrown),
    suppressed_repeats: suppressedRepeats,
  });
}

/** Turns whatever was thrown into an error. */
export function toError(thrown: unknown): Error {
  if (thrown instanceof Error) return thrown;
  if (typeof thrown === 'string' && thrown.trim()) return new Error(thrown);
  if (typeof thrown !== 'object' || thrown === null) {
    return new Error(`Unknown thrown value (${typeof thrown})`);
  }
  const fields = thrown as UnknownRecord;
  // The first text that is not blank wins, so { message: ' ', reason: 'no route' } gives "no
  // route".
  const message = [fields.message, fields.reason, fields.error, fields.code].find(
    (text): text is string => typeof text === 'string' && text.trim() !== '',
  );
  const error = new Error(message ?? 'Unknown structured error');
  if (typeof fields.name === 'string') error.name = fields.name;
  if (typeof fields.stack === 'string') error.stack = fields.stack;
  // A record that names itself as its cause would make an endless chain.
  if (fields.cause !== undefined && fields.cause !== null && fields.cause !== thrown)
    error.cause = fields.cause;
  return error;
}

/** How often this failure was kept back since its last report; undefined when it is to be kept back again. */
function countRepeats(failure: string): number | undefined {
  const now = Date.now();
  const known = remembered.get(failure);
  // A repeat raises the count but leaves the time alone; otherwise a failure that keeps coming
  // would never be reported again.
  if (known && now - known.at < REPEAT_WINDOW_MS) {
    known.suppressed += 1;
    return undefined;
  }
  // This also removes the expired entry of the failure itself, so that setting it below puts it at
  // the end. Its count is still held in "known".
  for (const [key, { at }] of remembered) {
    if (now - at >= REPEAT_WINDOW_MS) remembered.delete(key);
  }
  // A Map lists its keys in the order they were added, so the first is the oldest. With 200
  // entries left, one goes before the new one enters.
  const [oldest] = remembered.keys();
  if (remembered.size >= MOST_REMEMBERED && oldest !== undefined) remembered.delete(oldest);
  remembered.set(failure, { at: now, suppressed: 0 });
  return known?.suppressed ?? 0;
}

function textTags(tags: Record<string, unknown> = {}): Record<string, string> {
  return Object.fromEntries(
    Object.entries(tags)
      .filter(([, value]) => value !== null && value !== undefined)
      .map(([name, value]) => [name, asText(value)]),
  );
}

/** A context small and flat enough to read: three levels, 30 entries, 20 items. */
function normalizeContext(context: unknown): UnknownRecord {
  const normalized = normalize(context, 0);
  return isRecord(normalized) ? normalized : { value: normalized };
}

function normalize(value: unknown, level: number): unknown {
  if (value === null || value === undefined) return null;
  if (typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean') return value;
  // Plain values were returned above at any depth; what is still nested at level 3 becomes text.
  // The limit also ends contexts that contain themselves.
  if (typeof value === 'bigint' || level > 2) return asText(value);
  if (Array.isArray(value)) return value.slice(0, 20).map((item) => normalize(item, level + 1));
  if (typeof value === 'function') return '[function]';
  if (typeof value !== 'object') return asText(value);
  return Object.fromEntries(
    Object.entries(value)
      .slice(0, 30)
      .map(([key, entry]) => [key, normalize(entry, level + 1)]),
  );
}

function asText(value: unknown): string {
  try {
    // String() throws for an object without a prototype, or when its toString does.
    return String(value);
  } catch {
    return '[unreadable]';
  }
}
