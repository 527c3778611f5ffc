import { previewReward, type RewardedOrder } from '@/core/markets/rewards/rewardPreview';
import { checkPolymarketOrderScoring } from '@/core/markets/rewards/rewardQueries';
import { noteOwner } from '@/core/session/owner';
import { providePredictionToasts } from '@/core/trading/notices/predictionToasts';
import { tellOrderRewards } from './afterOrder';

jest.mock('@/core/markets/rewards/rewardQueries', () => ({ checkPolymarketOrderScoring: jest.fn() }));
afterEach(() => jest.useRealTimers());

const config = { conditionId: 'c', rewardsMinSize: 20, rewardsMaxSpreadCents: 3, assets: [], raw: {} };
const scoring: RewardedOrder = { side: 'SELL', price: 0.52, size: 50, bestBid: 0.5, bestAsk: 0.52 };
const scores = async () => ({ scoring: true });

test.each([
  ['scores', scoring, scores, true, ['Reward scoring active - 12% share']],
  [
    'can’t be checked',
    scoring,
    () => Promise.reject(new Error('down')),
    true,
    ['Reward market order submitted'],
  ],
  ['is too small', { ...scoring, size: 5 }, scores, true, ['Rewards start at 20 shares']],
  ['is somebody’s who has signed out', scoring, scores, false, []],
])('a limit order that %s', async (_, order, check, stays, told) => {
  jest.useFakeTimers();
  jest.mocked(checkPolymarketOrderScoring).mockImplementation(check);
  const toasts: unknown[] = [];
  providePredictionToasts(({ message }) => void toasts.push(message));
  let account = 'ada';
  const owner = noteOwner({ account: () => account });
  tellOrderRewards(owner, 'order', { ...previewReward(config, order), isLoading: false }, '12% share');
  if (!stays) account = 'ben';
  await jest.advanceTimersByTimeAsync(5000);
  expect(toasts).toEqual(told);
});
