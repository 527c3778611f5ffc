/*
 * Serves the catalogue as JSON straight through backend, without the query checks of
 * insightsRoutes. Both lists take a page of events from pageOfEvents, convert its data to the
 * unified shape and pass the remaining page fields on unchanged; the single read looks one event
 * up by id.
 */
import { backend, idOf, notFound } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { pageOfEvents, viewOf } from '../../../world/markets/eventLists.ts';
import { toUnifiedEvent, toUnifiedMarket } from '../../../world/markets/unified.ts';
import { findEvent } from '../../../world/markets/world.ts';

/** The catalogue itself: pages of events and markets, and one event. The same for everybody. */
export function catalogueReads(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.get('/v1/events', (c) => {
      const { data, ...page } = pageOfEvents(sandbox, c);
      const view = viewOf(c);
      return c.json({ data: data.map((event) => toUnifiedEvent(sandbox, event, view)), ...page });
    });

    routes.get('/v1/events/:id', (c) => {
      const event = findEvent(sandbox, idOf(c));
      if (!event) throw notFound('This event');
      return c.json(toUnifiedEvent(sandbox, event, viewOf(c)));
    });

    routes.get('/v1/markets', (c) => {
      const { data, ...page } = pageOfEvents(sandbox, c);
      const view = viewOf(c);
      // The page is cut by events before this step: 20 events with 3 markets each give 60 rows.
      const markets = data.flatMap((event) => event.markets);
      return c.json({ data: markets.map((market) => toUnifiedMarket(sandbox, market, view)), ...page });
    });
  });
}
