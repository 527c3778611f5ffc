import { segment } from '@/core/backendPaths';

type Identifier = string | number;

/** The market page. The slug may also be a condition id, or another venue's key, a colon and its own id. */
export const getPredictionDetailRoute = (slug: Identifier): string => `/prediction/${segment(slug)}`;

export function getPredictionCategoryRoute(categoryId: Identifier, subtopic?: string | null): string {
  if (categoryId === 'esports') return '/sports/esports';
  const query = subtopic ? `?subtopic=${encodeURIComponent(subtopic)}` : '';
  return `/prediction/category/${segment(categoryId)}${query}`;
}

export const getPredictionSportsGameRoute = (gameId: Identifier): string => `/sports/game/${segment(gameId)}`;

export const getPredictionUpOrDownRoute = (slug: Identifier): string => `/up-or-down/${segment(slug)}`;
