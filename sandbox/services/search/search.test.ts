/*
 * Runs the search endpoint through a whole sandbox, over its fetch, and checks that counts, paging
 * and refusals agree with each other. No expected number is written down: the facet counts of one
 * answer are compared with the totals of further searches.
 */
import { createSandbox } from '../../sandbox.ts';
import { services } from '../../services.ts';

const sandbox = createSandbox(services);

async function ask(body: unknown) {
  const answer = await sandbox.fetch(
    new Request('http://localhost/api/predictions/search', { method: 'POST', body: JSON.stringify(body) }),
  );
  return { status: answer.status, body: await answer.json() };
}

test('each facet counts what choosing it brings', async () => {
  const query = ' bitcoin ';
  // The spaces around the word are deliberate: the answer must repeat the query untouched.
  const { body } = await ask({ query, limit: 100 });
  expect(body.query).toBe(query);
  for (const [key, facets] of Object.entries<{ slug: string; count: number }[]>(body.facetCounts)) {
    for (const { slug, count } of facets) {
      // Scopes are chosen by a field of their own, the other groups through filters.
      const choice = key === 'scopes' ? { scope: slug } : { filters: { [key]: [slug] } };
      const { pagination } = (await ask({ query, ...choice })).body;
      // Key and slug are compared along with the total so that a failure names the facet it
      // happened on.
      expect([key, slug, pagination.total]).toEqual([key, slug, count]);
    }
  }
  const second = (await ask({ query, limit: 3, offset: 3 })).body;
  const ids = (rows: { id: string }[]) => rows.map(({ id }) => id);
  // Rows 3 to 5 of the long page must be the second page of three, which needs a stable order
  // between requests.
  expect(ids(second.data)).toEqual(ids(body.data).slice(3, 6));
});

test.each([
  {},
  { query: 7 },
  { query: 'a', sort: 'best' },
  { query: 'a', scope: 'everything' },
  { query: 'a', limit: -1 },
  { query: 'a', filters: { colours: ['red'] } },
  { query: 'a', filters: { sports: 'nba' } },
  { query: 'a', context: { polymarketProxyAddress: 'ada' } },
  { query: 'a', page: 2 },
])('%j is refused', async (body) => {
  expect(await ask(body)).toEqual({ status: 400, body: { success: false, error: expect.any(String) } });
});
