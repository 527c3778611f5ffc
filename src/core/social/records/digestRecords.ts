import * as v from 'valibot';
import {
  AnyText,
  anyItems,
  FilledText,
  Flag,
  IdText,
  KnownFigure,
  knownItems,
  maybe,
  orNull,
} from '@/core/schemas';

/** Minutes after local midnight. */
const DayMinutes = v.pipe(KnownFigure, v.safeInteger(), v.minValue(0), v.maxValue(1439));

export const DigestPreference = v.object({
  /** Sent back with every update, so that two devices can't undo each other's changes unseen. */
  revision: v.pipe(KnownFigure, v.safeInteger()),
  enabled: v.boolean(),
  deliveryMinutes: DayMinutes,
  /** Null when the digest may come at any time. */
  quietHours: orNull(v.object({ startMinutes: DayMinutes, endMinutes: DayMinutes })),
  /** Whose positions the digest tells of; null for nobody's. */
  positionAccountId: orNull(IdText),
});
export type DigestPreference = v.InferOutput<typeof DigestPreference>;

export const SocialDigestPreferences = v.object({
  preference: DigestPreference,
  eligibility: v.fallback(
    v.object({
      /** Whether the person may switch the digest on. */
      eligible: Flag,
      reason: orNull(v.string()),
    }),
    { eligible: false, reason: null },
  ),
  /** Whether a digest would reach one of their devices. */
  system: v.fallback(v.object({ reachable: maybe(v.boolean()) }), {}),
  /** The newest digest that was delivered. */
  latestDeliveryId: orNull(IdText),
});
export type SocialDigestPreferences = v.InferOutput<typeof SocialDigestPreferences>;

export type DigestPreferenceChanges = Partial<Omit<DigestPreference, 'revision'>>;

export interface DigestPreferenceUpdate extends DigestPreferenceChanges {
  expectedRevision: number;
  timeZone: string;
  enableReason?: 'explicit_alert_action';
}

export interface DigestValueSignal {
  kind: 'daily_brief_read';
  reference: string;
}

/** One market that the digest should watch. */
export interface SocialDigestWatch {
  provider: 'polymarket';
  referenceKind: 'sports_game' | 'condition' | 'event_slug' | 'market_slug';
  /** In lower case. */
  providerRef: string;
}

export interface DigestWatchSet {
  markets: SocialDigestWatch[];
}

const SocialDigestItem = v.object({
  id: IdText,
  /** Null for what this version does not know. */
  kind: orNull(v.picklist(['position', 'followed_activity', 'watched_market', 'daily_brief'])),
  title: FilledText,
  detail: orNull(v.string()),
  /** Of a position, where all of it is known. */
  economics: maybe(v.object({ accountId: IdText, valueUsd: KnownFigure, profitUsd: KnownFigure })),
  /** What it leads to. Ask `isSafeSocialDigestRoute` before opening one. */
  actions: anyItems(v.object({ target: AnyText, route: FilledText })),
});
export type SocialDigestItem = v.InferOutput<typeof SocialDigestItem>;

export const SocialDigestDeliveryAnswer = v.object({
  delivery: v.looseObject({
    id: IdText,
    /** "sent" once it is delivered. */
    status: AnyText,
    openedAt: orNull(v.string()),
    items: knownItems(SocialDigestItem),
    /** Some of it could not be prepared. */
    partial: Flag,
    localDate: AnyText,
    timeZone: AnyText,
  }),
});
export type SocialDigestDelivery = v.InferOutput<typeof SocialDigestDeliveryAnswer>['delivery'];
