/*
 * Keeps each person's digest settings, read briefs and watches, and decides which changes to them
 * are allowed. digestOf creates a record on first use and returns the stored object itself, so
 * callers that write to it change the state. changeDigest checks the whole update against the
 * current revision and rules before it writes. readWatches only checks a list; its caller stores
 * it.
 */
import { type Json, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { Person } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';
import { linkedAccountsOf } from '../../world/venue/linkedAccounts.ts';

interface Preference {
  /** Grows with every change. */
  revision: number;
  enabled: boolean;
  /** Minutes after local midnight, in steps of half an hour; those of the quiet hours, too. */
  deliveryMinutes: number;
  quietHours: { startMinutes: number; endMinutes: number } | null;
  /**
   * Null means that no account is named; otherwise "mpc" or the id of a linked account.
   */
  positionAccountId: string | null;
}

interface Watch {
  provider: 'polymarket';
  referenceKind: string;
  providerRef: string;
}

interface Digest {
  preference: Preference;
  timeZone: string;
  /** Slugs of the briefs that the person has read to their end. */
  readBriefs: Set<string>;
  watches: Watch[];
}

const digests = defineState(() => new Map<string, Digest>());

/** What the backend keeps for a person's morning digest; made when first asked for. */
export function digestOf(sandbox: Sandbox, personId: string): Digest {
  const known = digests(sandbox).get(personId);
  if (known) return known;
  const fresh: Digest = {
    preference: {
      revision: 1,
      enabled: false,
      deliveryMinutes: 8 * 60,
      quietHours: null,
      positionAccountId: null,
    },
    timeZone: 'UTC',
    readBriefs: new Set(),
    watches: [],
  };
  // Stored before it is returned, so what a caller writes to the fresh record is found by the next
  // call.
  digests(sandbox).set(personId, fresh);
  return fresh;
}

/** A digest is a notification: without a token there is nowhere to send it. */
function isReachable(sandbox: Sandbox, person: Person): boolean {
  const { notificationsEnabled, notificationsToken } = profileOf(sandbox, person);
  return notificationsEnabled && Boolean(notificationsToken);
}

export function preferencesOf(sandbox: Sandbox, person: Person) {
  const { preference, readBriefs } = digestOf(sandbox, person.id);
  const eligible = readBriefs.size > 0;
  return {
    preference,
    eligibility: { eligible, reason: eligible ? 'daily_brief_read' : null },
    system: { reachable: isReachable(sandbox, person) },
  };
}

/**
 * Whole half hours from 0 to 1410: 480 / 30 = 16 passes, 495 / 30 = 16.5 does not, and 1440 is
 * already the next day.
 */
const isTime = (value: unknown) =>
  typeof value === 'number' && Number.isInteger(value / 30) && value >= 0 && value < 24 * 60;

/**
 * The start may be later than the end, as with 1320 and 420; equal times are refused. Null means
 * no quiet hours.
 */
function isQuietHours(value: unknown): boolean {
  if (value === null) return true;
  // Object() turns undefined or a plain number into an object, so such a value fails the time
  // checks instead of throwing here.
  const { startMinutes, endMinutes } = Object(value) as Json;
  return isTime(startMinutes) && isTime(endMinutes) && startMinutes !== endMinutes;
}

/** Makes all changes or none. Whoever has not seen the newest revision must look first. */
export function changeDigest(sandbox: Sandbox, person: Person, update: Json): void {
  // The three named fields steer the update and are not copied into the preference; only the rest
  // is checked by name and saved.
  const { expectedRevision, timeZone, enableReason, ...changes } = update;
  const digest = digestOf(sandbox, person.id);
  const { preference } = digest;
  if (typeof timeZone !== 'string' || !isTimeZone(timeZone)) throw invalid('timeZone');
  // With revision 3 stored, a change that expects 3 saves revision 4; a second one that still
  // expects 3 gets the 409.
  if (expectedRevision !== preference.revision)
    throw new Refusal(409, 'STALE_REVISION', 'These preferences were changed elsewhere.');

  const accounts = ['mpc', ...linkedAccountsOf(sandbox, person.id).map(({ accountId }) => accountId)];
  const checks: Record<string, (value: unknown) => boolean> = {
    enabled: (value) => typeof value === 'boolean',
    deliveryMinutes: isTime,
    quietHours: isQuietHours,
    positionAccountId: (value) => value === null || accounts.includes(String(value)),
  };
  // Runs through all changes before the first write. A misspelt name such as "enable" has no
  // check, yields undefined and is refused like a bad value.
  for (const [name, value] of Object.entries(changes)) if (!checks[name]?.(value)) throw invalid(name);

  // Applies only to the step from off to on. Turning the digest off, or changing the time of one
  // that is on, needs neither a read brief nor push alerts.
  if (changes.enabled === true && !preference.enabled) {
    const { eligibility, system } = preferencesOf(sandbox, person);
    if (enableReason !== 'explicit_alert_action') throw invalid('enableReason');
    if (!eligibility.eligible) throw new Refusal(403, 'NOT_ELIGIBLE', 'Read a daily brief first.');
    if (!system.reachable) throw new Refusal(409, 'UNREACHABLE', 'Turn on push alerts first.');
  }
  digest.timeZone = timeZone;
  // Builds a new preference, so fields that the update leaves out keep their values. Even an
  // update without changes raises the revision.
  digest.preference = { ...preference, ...changes, revision: preference.revision + 1 };
}

const invalid = (name: string) => new Refusal(400, 'INVALID_REQUEST', `${name} cannot be saved like this.`);

export function isTimeZone(name: string): boolean {
  try {
    // The constructor throws a RangeError for a zone that it does not know, which the catch turns
    // into false.
    return Boolean(new Intl.DateTimeFormat('en', { timeZone: name }));
  } catch {
    return false;
  }
}

const MOST_WATCHES = 50;
const SLUG = /^[a-z0-9]+(?:-[a-z0-9]+)*$/;
const REFERENCES = new Map([
  ['condition', /^0x[0-9a-f]{64}$/],
  ['event_slug', SLUG],
  ['market_slug', SLUG],
  ['sports_game', SLUG],
]);

export function readWatches({ markets }: Json): Watch[] {
  if (!Array.isArray(markets) || markets.length > MOST_WATCHES) throw invalid('markets');
  const isGood = ({ provider, referenceKind, providerRef }: Json) =>
    provider === 'polymarket' && REFERENCES.get(String(referenceKind))?.test(String(providerRef));
  // Equal kind and reference make the same name, so 3 watches with one repeated give 2 names and
  // the list is refused. The same slug under two kinds is no duplicate.
  const names = new Set(
    markets.map((watch) => `${Object(watch).referenceKind}:${Object(watch).providerRef}`),
  );
  // One bad entry refuses the whole list. Object() lets a null entry fail the check instead of
  // throwing.
  if (names.size < markets.length || !markets.every((watch) => isGood(Object(watch))))
    throw invalid('markets');
  return markets;
}
