/*
 * Serves the news briefs as a paged list of summaries, without their stories, and one by one with
 * everything in them.
 */
import { backend, numberOf } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { dailyBriefs, findBrief } from '../../world/news/dailyBriefs.ts';

/** The daily brief: its archive, page by page, and each issue. Anybody may read it. */
export function dailyBriefService(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.get('/daily-briefs', (c) => {
      const from = numberOf(c, 'cursor', 0);
      // At least 1, because with 0 the next cursor would equal the present one and a reader would
      // never get further.
      const limit = Math.max(numberOf(c, 'limit', 20, 50), 1);
      const all = dailyBriefs(sandbox);
      const briefs = all.slice(from, from + limit).map(({ stories: _, ...summary }) => summary);
      // With 45 briefs and a limit of 20 the cursors are "20", "40" and then null.
      const nextCursor = from + limit < all.length ? String(from + limit) : null;
      return c.json({ data: { briefs, nextCursor } });
    });
    routes.get('/daily-briefs/:slug', (c) => {
      const brief = findBrief(sandbox, c.req.param('slug'));
      return brief ? c.json({ data: { brief } }) : c.json({ message: 'This brief was not found.' }, 404);
    });
  });
}
