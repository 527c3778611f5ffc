import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';

/** Themes that no tag of the backend stands for: events are found by what their texts say. */
export type PredictionTheme = 'temperature' | 'mentions';

const patterns: Record<PredictionTheme, readonly RegExp[]> = {
  temperature: [
    /highest temperature/i,
    /\btemperature in\b/i,
    /\bwill it (snow|rain)\b/i,
    /\b(snowfall|rainfall)\b/i,
  ],
  mentions: [
    /#\s*tweets?\b/i,
    /\btweets? (by|from|count)/i,
    /\btweet (volume|count)/i,
    /mentions?\b.*\b(from|during|in)\b/i,
    /# of views of /i,
    /views of .+(video|episode)/i,
  ],
};

export function predictionEventMatchesTheme(event: UnifiedEvent, theme: PredictionTheme): boolean {
  const text = textOf(event);
  // Themes also come from stored and remote lists, which may know newer ones.
  return text !== '' && Boolean(patterns[theme]?.some((pattern) => pattern.test(text)));
}

export function filterEventsByPredictionTheme<Event extends UnifiedEvent>(
  events: readonly Event[],
  theme: PredictionTheme,
): Event[] {
  return events.filter((event) => predictionEventMatchesTheme(event, theme));
}

function textOf({ title, question, description, category, markets }: UnifiedEvent): string {
  const marketTexts = markets.flatMap((market) => [
    market.question,
    market.description,
    market.groupItemTitle,
  ]);
  return [title, question, description, category, ...marketTexts].filter(Boolean).join(' ');
}
