import { QueryObserver } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import { isAwaited, toDataSource } from './readState';

test('a source that has failed stays so while it is tried again', async () => {
  const queryFn = jest.fn<Promise<string>, []>().mockRejectedValueOnce(new Error('Not now'));
  queryFn.mockResolvedValue('held');
  const source = new QueryObserver(queryClient, {
    queryKey: ['prediction-positions', 'source'],
    queryFn,
    retry: false,
    meta: { suppressGlobalError: true },
  });
  const read = () => {
    const result = source.getCurrentResult();
    return { isAwaited: isAwaited(result), ...toDataSource(result) };
  };
  const first = source.refetch();
  expect(read()).toEqual({ isAwaited: true, loaded: false, error: false });
  await first;
  const failed = { isAwaited: false, loaded: false, error: true };
  expect(read()).toEqual(failed);
  const second = source.refetch();
  expect(read()).toEqual(failed);
  await second;
  expect(read()).toEqual({ isAwaited: false, loaded: true, error: false });
});
