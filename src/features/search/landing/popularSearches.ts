import type { SearchSuggestion } from '../answers/searchRecords';
import type { PredictionSmartSearchScope } from '../searchRoutes';

const MOST_POPULAR = 6;

/** What a suggestion mentions, anywhere in its text, to belong to a scope. */
const BELONGS_TO: Record<PredictionSmartSearchScope, RegExp> = {
  all: /^/,
  sports: /live|mlb|nba|nfl|nhl|baseball|basketball|football|game/,
  up_or_down: /up.?or.?down|updown|btc|bitcoin|eth|ethereum|sol|solana|xrp|hype|bnb|doge|round/,
  markets: /market|volume|ending|winner|open/,
  traders: /trader|wallet|copy/,
  my_positions: /my picks|watch|position|held/,
};

export const getPopularSearches = (
  suggestions: readonly SearchSuggestion[],
  scope: PredictionSmartSearchScope,
): SearchSuggestion[] =>
  suggestions
    .filter(({ label, value }) => BELONGS_TO[scope].test(`${label} ${value}`.toLowerCase()))
    .slice(0, MOST_POPULAR);
