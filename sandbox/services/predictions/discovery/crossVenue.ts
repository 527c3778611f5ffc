/*
 * Gives the clusters page by page or one by its id. Both routes ask venueMatches anew, and the
 * revision in their meta is a digest of the whole list, so it is the same on each page while the
 * list stays the same.
 */
import { backend, digest, idOf, notFound, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { venueMatches } from '../../../world/markets/venueMatches.ts';

const CLUSTERS = '/v1/predictions/cross-venue/clusters';

const invalid = (message: string) => new Refusal(400, 'INVALID_REQUEST', message);

/** Events that both venues list. The same for everybody. */
export function crossVenue(sandbox: Sandbox): void {
  const metaOf = (clusters: unknown) => ({
    matcherVersion: 'deterministic-v1',
    generatedAt: new Date(sandbox.now()).toISOString(),
    revision: digest(clusters).slice(0, 24),
    cacheState: 'fresh',
    sourceState: 'complete',
  });
  backend(sandbox, (routes) => {
    routes.get(CLUSTERS, (c) => {
      const { limit = '20', cursor } = c.req.query();
      // Tested as text before it becomes a number, so 0, 007 and 1.5 are refused too.
      if (!/^([1-9]\d?|100)$/.test(limit)) throw invalid('limit must be a whole number from 1 to 100.');
      const clusters = venueMatches(sandbox);
      // The cursor is the id of the page's first cluster.
      const from = cursor === undefined ? 0 : clusters.findIndex(({ id }) => id === cursor);
      if (from < 0) throw invalid('The cursor is unknown or has expired.');
      // Of 45 clusters with limit 20, the first page holds 0 to 19 and its cursor is the id of
      // cluster 20. The last page starts at 40, and its cursor is null.
      const end = from + Number(limit);
      return c.json({
        version: 'cross-venue-clusters-v1',
        data: clusters.slice(from, end),
        cursor: clusters[end]?.id ?? null,
        hasMore: end < clusters.length,
        meta: metaOf(clusters),
      });
    });

    routes.get(`${CLUSTERS}/:id`, (c) => {
      // An id of the wrong shape is a 400, a well-formed one that is unknown a 404.
      if (!/^xv_[0-9a-f]{24}$/.test(idOf(c))) throw invalid('This is no cluster id.');
      const clusters = venueMatches(sandbox);
      const data = clusters.find(({ id }) => id === idOf(c));
      if (!data) throw notFound('The cluster');
      return c.json({ data, meta: metaOf(clusters) });
    });
  });
}
