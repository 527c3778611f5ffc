import * as v from 'valibot';
import { AnyText, FilledText, IdText, KnownFigure, knownItems, orNull } from '@/core/schemas';

const MaybeText = orNull(v.string());

/** What moves one market now, in the backend's words. */
export const SocialCatalyst = v.object({
  /** Two ids joined by ":". */
  id: IdText,
  headline: FilledText,
  summary: MaybeText,
  market: v.object({ title: AnyText, slug: MaybeText, conditionId: MaybeText, imageUrl: MaybeText }),
  directionalContext: v.fallback(
    v.object({
      /** Where it points to: "leaning_yes", "leaning_no", "mixed". Empty where that is not known, as below. */
      kind: AnyText,
    }),
    { kind: '' },
  ),
  freshness: v.fallback(
    v.object({
      /** "fresh", "recent" or "stale". */
      state: AnyText,
      observedAt: MaybeText,
    }),
    { state: '', observedAt: null },
  ),
  counterSignals: v.fallback(
    v.object({
      /** "none", "pending" or "available". */
      status: AnyText,
      count: orNull(KnownFigure),
    }),
    { status: '', count: null },
  ),
  /** The market's own chat room. */
  discussion: v.fallback(v.object({ canonicalRoomId: AnyText }), { canonicalRoomId: '' }),
});
export type SocialCatalyst = v.InferOutput<typeof SocialCatalyst>;

export const SocialCatalysts = v.object({ catalysts: knownItems(SocialCatalyst) });
export type SocialCatalysts = v.InferOutput<typeof SocialCatalysts>;
