import type { GuildBadgeSummary } from '@/core/social/records/postRecords';
import { createListeners } from '@/platform/listeners';

/** By badge key: the clan of that person, or null for somebody without one. */
type BadgeEntries = Readonly<Record<string, GuildBadgeSummary | null>>;

interface RegisteredBadges {
  /** In order, each person once. */
  keys: readonly string[];
  /** Whether any of them has a badge to show. */
  hasBadges: boolean;
}

/** Whose badges are on the screen, and which clan each of them belongs to now. */
export interface BadgeBoard {
  /** Notes one badge on the screen; the answer takes it off again. */
  register(key: string, hasBadge: boolean): () => void;
  /** What a look-up has found. */
  take(found: BadgeEntries): void;
  /** Nothing while nobody has looked this person up. */
  entryOf(key: string): GuildBadgeSummary | null | undefined;
  registered(): RegisteredBadges;
  subscribe(listener: () => void): () => void;
}

/** The name of a person in look-ups; undefined for those who can't be looked up. */
export function getBadgeKey(profileId?: string | null, userId?: string | null): string | undefined {
  if (profileId && /^[0-9a-f]{24}$/i.test(profileId)) return `profile:${profileId.toLowerCase()}`;
  return userId && userId.length <= 128 ? `user:${userId}` : undefined;
}

type Entry = GuildBadgeSummary | null | undefined;

function isSame(one: Entry, other: Entry): boolean {
  if (!one || !other) return one === other;
  return one.id === other.id && one.tag === other.tag && one.icon === other.icon && one.color === other.color;
}

export function createBadgeBoard(): BadgeBoard {
  const listeners = createListeners();
  const counts = new Map<string, { count: number; badged: number }>();
  let latest: BadgeEntries = {};
  let shown = new Map<string, GuildBadgeSummary | null>();
  let registered: RegisteredBadges = { keys: [], hasBadges: false };
  let isDue = false;

  /** Gathers the changes of one moment: a badge that is registered anew must not lose its clan in between. */
  function publishSoon(): void {
    if (isDue) return;
    isDue = true;
    queueMicrotask(() => {
      isDue = false;
      publish();
    });
  }

  function publish(): void {
    const keys = [...counts.keys()].sort();
    const next = new Map<string, GuildBadgeSummary | null>();
    for (const key of keys) {
      const before = shown.get(key);
      const found = Object.hasOwn(latest, key) ? latest[key] : undefined;
      const entry = found === undefined || isSame(found, before) ? before : found;
      if (entry !== undefined) next.set(key, entry);
    }
    shown = next;
    const hasBadges = [...counts.values()].some(({ badged }) => badged > 0);
    if (hasBadges !== registered.hasBadges || keys.join('\n') !== registered.keys.join('\n'))
      registered = { keys, hasBadges };
    listeners.emit();
  }

  function count(key: string, change: 1 | -1, hasBadge: boolean): void {
    const { count, badged } = counts.get(key) ?? { count: 0, badged: 0 };
    if (count + change <= 0) counts.delete(key);
    else counts.set(key, { count: count + change, badged: badged + (hasBadge ? change : 0) });
    publishSoon();
  }

  return {
    register(key, hasBadge) {
      count(key, 1, hasBadge);
      return () => count(key, -1, hasBadge);
    },
    take(found) {
      latest = found;
      publishSoon();
    },
    entryOf: (key) => shown.get(key),
    registered: () => registered,
    subscribe: listeners.subscribe,
  };
}
