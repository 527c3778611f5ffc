import { QueryClient, queryOptions, useInfiniteQuery, useQuery } from '@tanstack/react-query';

// The type check is the test here: it fails when one of these lines compiles. They are never run.
// biome-ignore lint/correctness/noUnusedVariables: only the compiler reads it
function useMisspeltFamilies(client: QueryClient) {
  const queryFn = () => 1;
  // @ts-expect-error
  useQuery({ queryKey: ['portfolios', 'all'], queryFn });
  // @ts-expect-error
  useInfiniteQuery({ queryKey: ['portfolios'], queryFn, initialPageParam: 0, getNextPageParam: () => 1 });
  // @ts-expect-error
  queryOptions({ queryKey: ['portfolios'], queryFn });
  // @ts-expect-error
  client.invalidateQueries({ queryKey: ['portfolios'] });
  // @ts-expect-error
  client.invalidateQueries({ queryKey: ['portfolios', 'all'] });
  // @ts-expect-error
  client.setQueryData(['portfolios'], 1);
  // @ts-expect-error
  client.setQueryData<number>(['portfolios'], 1);
  // @ts-expect-error
  client.getQueryData(['portfolios']);
  // @ts-expect-error
  client.invalidateQueries({ predicate: ({ queryKey }) => queryKey[0] === 'portfolios' });
}

test('a family alone reaches every key that begins with it', async () => {
  const client = new QueryClient();
  client.setQueryData(['portfolio', '0xabc'], 1);
  client.setQueryData(['prediction-cash', '0xabc'], 1);
  await client.invalidateQueries({ queryKey: ['portfolio'] });
  const stale = client.getQueryCache().findAll({ predicate: ({ state }) => state.isInvalidated });
  expect(stale.map(({ queryKey }) => queryKey)).toEqual([['portfolio', '0xabc']]);
  client.clear();
});
