import { QueryClientProvider, useInfiniteQuery } from '@tanstack/react-query';
import { inBackground } from '@test/background';
import { startFastClock } from '@test/clock';
import { act, renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { queryClient } from '.';
import { useFreshReads } from './useFreshReads';

const queryKey = ['prediction', 'list'] as const;
const readPage = jest.fn<Promise<string>, [page: number]>();

function useList() {
  return useInfiniteQuery({
    queryKey,
    queryFn: ({ pageParam }) => readPage(pageParam),
    initialPageParam: 1,
    getNextPageParam: (_last, pages) => pages.length + 1,
    staleTime: 60_000,
  });
}

/** Somebody reads a list, begins something with it, and leaves for an hour before there is an answer. */
async function leaveDuring(begin?: (list: ReturnType<typeof useList>) => unknown) {
  const clock = startFastClock();
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  );
  const { result } = renderHook(useList, { wrapper });
  // It stands in another part of the screen, which nothing draws anew.
  renderHook(() => useFreshReads([queryKey], true), { wrapper });
  await waitFor(() => expect(result.current.data?.pages).toEqual(['old']));
  const late = Promise.withResolvers<string>();
  if (begin) {
    readPage.mockReturnValueOnce(late.promise);
    await act(async () => void begin(result.current));
  }
  await inBackground(() => clock.skip(3_600_000));
  return { late, pages: () => result.current.data?.pages };
}

beforeEach(() => {
  queryClient.clear();
  readPage.mockReset().mockResolvedValueOnce('old').mockResolvedValue('new');
});

test.each([
  ['nothing', undefined],
  ['the next page', (list: ReturnType<typeof useList>) => list.fetchNextPage()],
])('a list is read anew, whoever left while %s was being read', async (_, begin) => {
  const { pages } = await leaveDuring(begin);
  await waitFor(() => expect(pages()).toEqual(['new']));
});

test('a reading whose time has passed meanwhile is made once more', async () => {
  const { late, pages } = await leaveDuring((list) => list.refetch());
  expect(pages()).toEqual(['old']);
  await act(async () => late.reject(new DOMException('Aborted', 'AbortError')));
  await waitFor(() => expect(pages()).toEqual(['new']));
});
