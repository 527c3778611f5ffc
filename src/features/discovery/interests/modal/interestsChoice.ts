import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import {
  MAX_PREDICTION_PREFERENCE_SLUGS,
  type PredictionPersonalizationProfile,
} from '../personalizationModel';

type Categories = readonly MarketsExploreCategory[];

/** What is chosen in the modal, in the order of choosing. */
export interface InterestsChoice {
  categorySlugs: readonly string[];
  subtopicSlugs: readonly string[];
  /** The chosen category whose subtopics are offered. */
  refinedSlug: string | null;
  /** The last press would have been one interest too many. */
  isOverLimit: boolean;
}

const hasRoom = (slugs: readonly string[]) => slugs.length < MAX_PREDICTION_PREFERENCE_SLUGS;

/** The categories that were chosen and can be narrowed down. */
export const getRefinableCategories = (categories: Categories, chosen: readonly string[]) =>
  categories.filter(({ slug, subtopics }) => chosen.includes(slug) && subtopics.length > 0);

export function startChoice(
  categories: Categories,
  { categorySlugs, subtopicSlugs }: PredictionPersonalizationProfile,
): InterestsChoice {
  const refinedSlug = getRefinableCategories(categories, categorySlugs)[0]?.slug ?? null;
  return { categorySlugs, subtopicSlugs, refinedSlug, isOverLimit: false };
}

export function pressCategory(
  choice: InterestsChoice,
  { slug, subtopics }: MarketsExploreCategory,
  categories: Categories,
): InterestsChoice {
  const { categorySlugs, subtopicSlugs, refinedSlug } = choice;
  if (!categorySlugs.includes(slug)) {
    if (!hasRoom(categorySlugs)) return { ...choice, isOverLimit: true };
    return {
      categorySlugs: [...categorySlugs, slug],
      subtopicSlugs,
      refinedSlug: subtopics.length > 0 ? slug : refinedSlug,
      isOverLimit: false,
    };
  }
  const left = categorySlugs.filter((chosen) => chosen !== slug);
  const others = getRefinableCategories(categories, left);
  // Two categories may share a subtopic: it goes with the last of them.
  const isOrphan = (subtopic: string) =>
    subtopics.some((own) => own.slug === subtopic) &&
    !others.some((other) => other.subtopics.some((own) => own.slug === subtopic));
  return {
    categorySlugs: left,
    subtopicSlugs: subtopicSlugs.filter((subtopic) => !isOrphan(subtopic)),
    refinedSlug: refinedSlug === slug ? (others[0]?.slug ?? null) : refinedSlug,
    isOverLimit: false,
  };
}

export function pressSubtopic(choice: InterestsChoice, slug: string): InterestsChoice {
  const { subtopicSlugs } = choice;
  const isChosen = subtopicSlugs.includes(slug);
  if (!isChosen && !hasRoom(subtopicSlugs)) return { ...choice, isOverLimit: true };
  return {
    ...choice,
    subtopicSlugs: isChosen ? subtopicSlugs.filter((chosen) => chosen !== slug) : [...subtopicSlugs, slug],
    isOverLimit: false,
  };
}
