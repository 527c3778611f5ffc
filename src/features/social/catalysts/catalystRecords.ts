import * as v from 'valibot';
import { FilledText, orNull, validItems } from '@/core/schemas';

const MaybeText = orNull(v.string());

/** What moves one market now, in the backend's words. */
export const SocialCatalyst = v.object({
  /** Two ids joined by ":". */
  id: FilledText,
  headline: FilledText,
  summary: MaybeText,
  market: v.object({ title: v.string(), slug: MaybeText, conditionId: MaybeText, imageUrl: MaybeText }),
  directionalContext: v.object({
    /** Where it points to: "leaning_yes", "leaning_no", "mixed". */
    kind: v.string(),
  }),
  freshness: v.object({
    /** "fresh", "recent" or "stale". */
    state: v.string(),
    observedAt: MaybeText,
  }),
  counterSignals: v.object({
    /** "none", "pending" or "available". */
    status: v.string(),
    count: v.fallback(v.number(), 0),
  }),
  /** The market's own chat room. */
  discussion: v.object({ canonicalRoomId: v.fallback(v.string(), '') }),
});
export type SocialCatalyst = v.InferOutput<typeof SocialCatalyst>;

export const SocialCatalysts = v.object({ catalysts: validItems(SocialCatalyst) });
export type SocialCatalysts = v.InferOutput<typeof SocialCatalysts>;
