/*
 * Checks how several reads are summed up in one word, by one rule for a figure and by another for
 * a list, and that a failed read which is tried again doesn't pass for one that is loading for the
 * first time.
 */
import { QueryObserver } from '@tanstack/react-query';
import { queryClient } from './queryClient';
import { getListState, getReadState, holdFailure } from './readState';

const answered = { data: [], isError: false };
const old = { data: [], isError: true };
const awaited = { data: undefined, isError: false };
const failed = { data: undefined, isError: true };
/**
 * Looks like a failure but is switched off, so it doesn't count: beside an answered read the whole
 * is "complete".
 */
const nowhereToAsk = { ...failed, isEnabled: false };

test.each([
  [[answered, nowhereToAsk], 'complete', 'nothing'],
  // A figure may be old. That there is nothing may not.
  [[answered, old], 'complete', 'failed'],
  [[answered, awaited], 'loading', 'loading'],
  // A figure can't be told any more. A list may still get rows.
  [[awaited, failed], 'failed', 'loading'],
  [[answered, failed], 'failed', 'failed'],
])('reads %j are %s, and a list without rows shows %s', (reads, state, list) => {
  expect(getReadState(reads)).toBe(state);
  expect(getListState(0, reads)).toBe(list);
  // One row is enough to show rows, whatever the reads say.
  expect(getListState(1, reads)).toBe('rows');
});

test('a read that repeats itself has failed until it has worked', async () => {
  const queryFn = jest.fn<Promise<string>, []>().mockRejectedValueOnce(new Error('Not now'));
  queryFn.mockResolvedValue('held');
  const source = new QueryObserver(queryClient, {
    queryKey: ['prediction-positions', 'source'],
    queryFn,
    retry: false,
    meta: { suppressGlobalError: true },
  });
  // Takes the result anew at each step, as a result doesn't change once it is handed out.
  const read = () => getReadState([holdFailure(source.getCurrentResult())]);
  const first = source.refetch();
  expect(read()).toBe('loading');
  await first;
  expect(read()).toBe('failed');
  // Again there is no data yet, as during the first try, but now a failure came before: "failed"
  // stays until an answer arrives.
  const second = source.refetch();
  expect(read()).toBe('failed');
  await second;
  expect(read()).toBe('complete');
});
