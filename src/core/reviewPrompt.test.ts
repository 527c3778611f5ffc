import { fastStore } from '@/platform/storage';
import { canRequestStoreReview, requestStoreReview } from '@/platform/storeReview';
import { provideFreeScreen } from './freeScreen';
import { maybeRequestReview } from './reviewPrompt';

jest.mock('@/platform/storeReview', () => ({
  canRequestStoreReview: jest.fn(),
  requestStoreReview: jest.fn(),
}));

const DAY_MS = 86_400_000;
const count = () => fastStore.getString('nuvra-review-success-count-v1');

beforeEach(() => {
  jest.useFakeTimers();
  jest.mocked(canRequestStoreReview).mockResolvedValue(true);
  jest.mocked(requestStoreReview).mockReset();
  for (const key of fastStore.keys()) fastStore.remove(key);
});
afterEach(() => jest.useRealTimers());

const succeed = () => Promise.all([maybeRequestReview(), jest.advanceTimersByTimeAsync(1500)]);

test('two quick successes ask once, a moment later, and then nothing asks for 90 days', async () => {
  void maybeRequestReview();
  await jest.advanceTimersByTimeAsync(1499);
  expect(requestStoreReview).not.toHaveBeenCalled();
  await succeed();
  jest.advanceTimersByTime(89 * DAY_MS);
  await succeed();
  expect(requestStoreReview).toHaveBeenCalledTimes(1);
  expect(count()).toBe('3');

  jest.advanceTimersByTime(DAY_MS);
  await succeed();
  expect(requestStoreReview).toHaveBeenCalledTimes(2);
});

test('the request waits for a free screen', async () => {
  const screen = Promise.withResolvers<void>();
  provideFreeScreen(() => screen.promise);
  const asked = maybeRequestReview();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(requestStoreReview).not.toHaveBeenCalled();
  screen.resolve();
  await asked;
  expect(requestStoreReview).toHaveBeenCalledTimes(1);
  provideFreeScreen(() => Promise.resolve());
});

test('without a store nothing is counted, and a request that failed is made again next time', async () => {
  jest.mocked(canRequestStoreReview).mockResolvedValueOnce(false);
  await succeed();
  expect(count()).toBeUndefined();

  jest.mocked(requestStoreReview).mockRejectedValueOnce(new Error('No store'));
  await succeed();
  await succeed();
  expect(requestStoreReview).toHaveBeenCalledTimes(2);
});
