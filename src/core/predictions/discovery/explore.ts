import * as v from 'valibot';
import { getCategoryDisplayName } from '@/core/markets/texts/nameTexts';
import {
  AnyText,
  anyItems,
  Figure,
  FilledText,
  KnownFigure,
  maybe,
  orNull,
  validItems,
} from '@/core/schemas';

/** A topic without a name is called by its slug: an empty label is a button that nobody can read. */
const withLabel = <Topic extends { slug: string; label: string }>(topic: Topic): Topic => ({
  ...topic,
  label: topic.label || getCategoryDisplayName([topic.slug]),
});

const Count = orNull(KnownFigure);

const MarketsExploreSubtopic = v.pipe(
  v.object({ slug: FilledText, label: AnyText, eventCount: Count }),
  v.transform(withLabel),
);

/** The taxonomy that the explore pages are built from. */
const MarketsExploreCategory = v.pipe(
  v.object({
    slug: FilledText,
    label: AnyText,
    description: AnyText,
    /** "all", "theme" or "tag". Without one the topic shows the tag of its own name. */
    filter: maybe(v.object({ kind: v.string(), value: v.string() })),
    /** Module names; unknown ones ask for nothing. */
    modules: anyItems(v.string()),
    eventCount: Count,
    marketCount: Count,
    subtopics: anyItems(MarketsExploreSubtopic),
  }),
  v.transform(({ filter, ...category }) => ({
    ...withLabel(category),
    filter: filter ?? { kind: 'tag', value: category.slug },
  })),
);

/** An esports title, to which a category's feed can be narrowed. */
const MarketsExploreGame = v.pipe(
  v.object({ slug: FilledText, label: AnyText, image: orNull(v.string()) }),
  v.transform(withLabel),
);

export const MarketsExploreResponse = v.object({
  categories: validItems(MarketsExploreCategory),
  esportsGames: anyItems(MarketsExploreGame),
});

/** A tag with its count in one of several fields. */
const DiscoveredTag = v.pipe(
  v.object({
    slug: FilledText,
    label: AnyText,
    marketCount: Figure,
    marketsCount: Figure,
    eventCount: Figure,
    eventsCount: Figure,
    count: Figure,
  }),
  v.transform(withLabel),
);

export const TagDiscovery = v.object({
  featuredTags: anyItems(DiscoveredTag),
  trendingTags: anyItems(DiscoveredTag),
  categories: anyItems(DiscoveredTag),
});

export type MarketsExploreCategory = v.InferOutput<typeof MarketsExploreCategory>;
export type MarketsExploreSubtopic = v.InferOutput<typeof MarketsExploreSubtopic>;
export type MarketsExploreGame = v.InferOutput<typeof MarketsExploreGame>;
export type MarketsExploreResponse = v.InferOutput<typeof MarketsExploreResponse>;
export type DiscoveredTag = v.InferOutput<typeof DiscoveredTag>;
export type TagDiscovery = v.InferOutput<typeof TagDiscovery>;
