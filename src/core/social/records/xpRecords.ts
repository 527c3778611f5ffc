import * as v from 'valibot';
import { AnyText, FilledText, Flag, KnownFigure, knownItems, orNull } from '@/core/schemas';

const FigureOrNull = orNull(KnownFigure);

const SocialXpMilestone = v.object({
  key: FilledText,
  title: FilledText,
  description: AnyText,
  current: FigureOrNull,
  target: FigureOrNull,
  /** What reaching it awards. */
  xp: FigureOrNull,
  complete: Flag,
});
export type SocialXpMilestone = v.InferOutput<typeof SocialXpMilestone>;

/** What the person has earned with useful contributions. */
export const SocialXpProgress = v.object({
  socialXp: FigureOrNull,
  milestones: knownItems(SocialXpMilestone),
  /** Sources of theirs that nobody has reviewed yet. */
  pendingCounterSignals: FigureOrNull,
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
