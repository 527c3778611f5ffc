import { type Href, router } from 'expo-router';
import { runGuarded } from '@/frame/navigationGuard';
import { getPredictionCategoryRoute } from '../routes/predictionRoutes';

const DOUBLE_TAP_MS = 500;

/** Opens the page of a category, or of one of its subtopics. */
export function openCategory(slug: string, subtopic?: string | null): void {
  const route = getPredictionCategoryRoute(slug, subtopic);
  // Esports have no page of their own yet; the category page shows them.
  const reachable = route === '/sports/esports' ? `/prediction/category/${slug}` : route;
  runGuarded(DOUBLE_TAP_MS, () => router.push(reachable as Href));
}
