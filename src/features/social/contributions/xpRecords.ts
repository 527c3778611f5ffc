import * as v from 'valibot';
import { FilledText, validItems } from '@/core/schemas';

const SocialXpMilestone = v.object({
  key: FilledText,
  title: v.string(),
  description: v.fallback(v.string(), ''),
  current: v.number(),
  target: v.number(),
  /** What reaching it awards. */
  xp: v.number(),
  complete: v.boolean(),
});
export type SocialXpMilestone = v.InferOutput<typeof SocialXpMilestone>;

/** What the person has earned with useful contributions. */
export const SocialXpProgress = v.object({
  socialXp: v.number(),
  milestones: validItems(SocialXpMilestone),
  /** Sources of theirs that nobody has reviewed yet. */
  pendingCounterSignals: v.fallback(v.number(), 0),
});
export type SocialXpProgress = v.InferOutput<typeof SocialXpProgress>;

/** A source that speaks against a catalyst. */
export interface CounterSignalSubmission {
  catalystId: string;
  sourceUrl: string;
  /** The day of publication at midnight UTC, as an ISO time. */
  sourcePublishedAt: string;
  sourceFact: string;
  relevance: string;
}
