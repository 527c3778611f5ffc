import { type Href, router } from 'expo-router';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { getPredictionCategoryRoute } from '../routes/predictionRoutes';

/** Opens the page of a category, or of one of its subtopics. */
export function openCategory(slug: string, subtopic?: string | null): void {
  runGuarded(DOUBLE_TAP_MS, () => router.push(getPredictionCategoryRoute(slug, subtopic) as Href));
}
