/*
 * Serves the catalogue of events to anybody: search, explore categories, tags and games for
 * combos. The routes read from the shared event lists, shape the rows for their own answer and
 * store nothing.
 */
import { discoveryPaths } from '../../../../src/core/backendPaths.ts';
import { backend, numberOf } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import {
  exploreCategories,
  exploreGames,
  pageOfEvents,
  searchEvents,
  tagCounts,
  viewOf,
} from '../../../world/markets/eventLists.ts';
import { toUnifiedEvent } from '../../../world/markets/unified.ts';
import { comboGame } from './comboListing.ts';

/** Ways into the catalogue of events: search, tags and the explore taxonomy. The same for everybody. */
export function discovery(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    const v1 = (path: string) => `/v1${path}`;

    routes.get(v1(discoveryPaths.search), (c) => {
      // Splitting an empty text gives one empty entry; the filter removes it, so no platform means
      // an empty list.
      const platforms = (c.req.query('platform') ?? '').split(',').filter(Boolean);
      const found = searchEvents(sandbox, c.req.query('q') ?? '', platforms);
      const view = viewOf(c);
      const data = found
        .slice(0, numberOf(c, 'limit', 20))
        .map((event) => toUnifiedEvent(sandbox, event, view));
      // The total counts all matches, not just those on this page.
      return c.json({ data, total: found.length });
    });

    routes.get(v1(discoveryPaths.explore), (c) =>
      c.json({
        categories: exploreCategories(sandbox),
        esportsGames: exploreGames(sandbox, viewOf(c).origin),
      }),
    );

    routes.get(v1(discoveryPaths.tagDiscovery), (c) => {
      const tags = tagCounts(sandbox);
      // Each list counts in a field of its own.
      const countedAs = (name: string) => (tag: (typeof tags)[number]) => {
        const { slug, label, marketCount } = tag;
        return { slug, label, [name]: marketCount };
      };
      // Featured and trending never share a position, as one takes the first 6 and the other the
      // next 12. The categories are picked from all tags, so a tag can appear there again.
      return c.json({
        featuredTags: tags.slice(0, 6).map(countedAs('marketsCount')),
        trendingTags: tags.slice(6, 18).map(countedAs('count')),
        categories: tags.filter(({ eventCount }) => eventCount >= 3).map(countedAs('marketCount')),
      });
    });

    routes.get(v1('/predictions/tags'), (c) => {
      const offset = numberOf(c, 'offset', 0, 10_000);
      // Numbered before any cut, so the number follows the place in the full list and not the
      // place on the page.
      const tags = tagCounts(sandbox).map((tag, index) => ({ id: String(index + 1), ...tag }));
      // The carousel is cut before the offset applies: with offset 10 at most two tags are left.
      const carousel = c.req.query('isCarousel') === 'true' ? tags.slice(0, 12) : tags;
      return c.json(carousel.slice(offset, offset + numberOf(c, 'limit', 100)));
    });

    routes.get(v1(discoveryPaths.comboMarkets), (c) => {
      const { data, ...page } = pageOfEvents(sandbox, c);
      // Events without legs are dropped after the page was cut, so a page may hold fewer games
      // than events, or none. The paging fields still speak of the events.
      const games = data
        .map((event) => comboGame(sandbox, event, viewOf(c).origin))
        .filter(({ legs }) => Object.keys(legs).length > 0);
      return c.json({ data: games, revision: 'combo-catalog-7', catalogStatus: 'fresh', ...page });
    });
  });
}
