import { findAnswerCosts, findCosts } from '@test/altered';
import { startTestApp } from '@test/testApp';
import * as v from 'valibot';
import { buildTopLevelCategoryItems } from '@/core/markets/categories/categories';
import {
  getMarketsExploreCategories,
  getMarketsExploreTopics,
  hasMarketsExploreModules,
  toPredictionDiscoveryCategory,
} from '@/core/markets/categories/exploreCategories';
import { MarketsExploreResponse, TagDiscovery } from '@/core/predictions/discovery/explore';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { isRecord } from '@/core/records';
import { ClusterPageSchema } from './crossVenue/clusterRecords';
import { CrossVenueClusterContent } from './crossVenue/comparison/CrossVenueClusterContent';
import { summarizeCluster } from './crossVenue/railRules';
import { PredictionExploreNavigator } from './explore/navigator/PredictionExploreNavigator';
import { adaptPredictionForYouResponse, isPredictionForYouPersonalizedEvent } from './feed/forYouFeed';
import { startChoice } from './interests/modal/interestsChoice';
import { TopicTile } from './interests/modal/TopicTile';
import { toProfile } from './interests/preferencesQuery';
import { FilterStrip } from './modules/FilterStrip';

const ignore = () => undefined;
const within = (place: string, fields: readonly string[]) => fields.map((field) => `${place}.${field}`);

beforeEach(() => startTestApp());

/** Of every list the first two records. */
function shorten(value: unknown): unknown {
  if (Array.isArray(value)) return value.slice(0, 2).map(shorten);
  if (!isRecord(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, shorten(member)]));
}

const ask = async (path: string) => shorten(await (await fetch(`http://localhost/api/v1${path}`)).json());

test('topics are drawn from what can be read of them', async () => {
  const costs = await findCosts(
    await ask('/predictions/explore'),
    (answer) => v.parse(MarketsExploreResponse, answer),
    ({ categories, esportsGames }) => [
      <PredictionExploreNavigator
        key="topics"
        categories={getMarketsExploreCategories(categories)}
        isLoading={false}
        activeCategorySlug="trending"
        pins={[{ categorySlug: 'politics', subtopicSlug: null, pinnedAt: 0 }]}
        onCategoryChange={ignore}
        onShortcutChange={ignore}
        onPinToggle={ignore}
      />,
      ...getMarketsExploreTopics(categories).map((category) => (
        <TopicTile key={category.slug} category={category} disabled={false} selected onPress={ignore} />
      )),
      <FilterStrip
        key="games"
        title="Games"
        items={esportsGames.map(({ image, ...game }) => ({ ...game, image: image ?? undefined }))}
        onFilterChange={ignore}
      />,
      categories.map((category) => toPredictionDiscoveryCategory(category)),
      categories.map(hasMarketsExploreModules),
    ],
  );
  expect(costs).toEqual({
    all: ['categories'],
    record: ['categories[0].slug', 'categories[0].subtopics[0].slug', 'esportsGames[0].slug'],
  });
});

test('tags count for their category, whatever else they lack', async () => {
  const costs = await findCosts(
    await ask('/predictions/tags/discover'),
    (answer) => v.parse(TagDiscovery, answer),
    buildTopLevelCategoryItems,
  );
  const LISTS = ['featuredTags', 'trendingTags', 'categories'];
  expect(costs).toEqual({ all: [''], record: LISTS.map((list) => `${list}[0].slug`) });
});

test('interests that can’t be read are none that were given up', async () => {
  const client = getPredictionsClient();
  const profile = { onboardingStatus: 'completed', categorySlugs: ['crypto'], subtopicSlugs: ['bitcoin'] };
  await client.updatePredictionPreferences({
    ...profile,
    excludedTopicSlugs: ['sports'],
    expectedRevision: 0,
    taxonomyVersion: 1,
  });
  const costs = await findAnswerCosts(
    () => client.getPredictionPreferences(),
    (answer) => startChoice([], toProfile(answer)),
  );
  expect(costs).toEqual({ all: ['categorySlugs', 'subtopicSlugs', 'excludedTopicSlugs'], record: [] });
});

test('the feed that is ranked for one person', async () => {
  const explicitPreferences = { categorySlugs: ['crypto'], subtopicSlugs: [], excludedTopicSlugs: [] };
  const costs = await findAnswerCosts(
    () => getPredictionsClient().getPredictionForYou({ limit: 1, explicitPreferences }),
    (answer) => adaptPredictionForYouResponse(answer).events.map(isPredictionForYouPersonalizedEvent),
  );
  expect(costs.all).toEqual(['items']);
  expect(costs.record.filter((field) => !field.includes('markets'))).toEqual(
    within('items[0].event', ['id', 'title']),
  );
});

test('a match of two venues is told as a whole, or not at all', async () => {
  const costs = await findCosts(
    await ask('/predictions/cross-venue/clusters'),
    (answer) => v.parse(ClusterPageSchema, answer),
    ({ data }) => [
      data.map(summarizeCluster),
      ...data.map((cluster) => <CrossVenueClusterContent key={cluster.id} cluster={cluster} />),
    ],
  );
  expect(costs.all).toEqual(['version', 'data', 'meta.matcherVersion', 'meta.sourceState']);
});
