import { type Href, router } from 'expo-router';
import { runGuarded } from '@/frame/navigationGuard';
import { getPredictionCategoryRoute } from '../routes/predictionRoutes';

const DOUBLE_TAP_MS = 500;

/** Opens the page of a category, or of one of its subtopics. */
export function openCategory(slug: string, subtopic?: string | null): void {
  runGuarded(DOUBLE_TAP_MS, () => router.push(getPredictionCategoryRoute(slug, subtopic) as Href));
}
