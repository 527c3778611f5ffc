import { openScreen } from '@/frame/navigationGuard';
import { getPredictionCategoryRoute } from './predictionRoutes';

/** Opens the page of a category, or of one of its subtopics. */
export function openCategory(slug: string, subtopic?: string | null): void {
  openScreen(getPredictionCategoryRoute(slug, subtopic));
}
