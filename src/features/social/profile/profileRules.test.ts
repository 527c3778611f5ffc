import { readRecordTimeframe } from '@/core/social/records/publicRecord';
import { getActivityState, getActivitySummary } from '@/features/posts/activity/activityTexts';
import { socialPost, socialProfile } from '@/features/posts/postSample.fixture';
import { closeSocialProfileRoute, SOCIAL_PROFILE_FALLBACK_ROUTE } from './closeSocialProfileRoute';
import {
  filterActivity,
  getTradedSubjects,
  pickRecordWallet,
  readProfileTab,
  readSocialProfileId,
} from './profileRules';

const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
const thesis = socialPost({ id: 'thesis', postType: 'market_thesis', marketRef: { category: 'weather' } });
const sale = socialPost({ id: 'sale', tradeRef: { action: 'SELL' }, marketRef: { category: 'us-politics' } });
const purchase = socialPost({ id: 'purchase', marketRef: { category: 'US Politics' } });

test('links choose a tab, a timeframe and a wallet only among those that there are', () => {
  expect(['record', 'activity', 'about', 'constructor', ''].map(readProfileTab)).toEqual([
    'highlights',
    'trades',
    'about',
    'trades',
    'trades',
  ]);
  expect(['7D', '1Y'].map(readRecordTimeframe)).toEqual(['7D', 'ALL']);
  const profile = socialProfile({ verifiedPolymarketAddresses: ['0xaa', '0xbb'] });
  expect(pickRecordWallet(profile, ' 0xBB ')).toBe('0xbb');
  expect(pickRecordWallet(profile, '0xcc')).toBe('0xaa');
  expect(pickRecordWallet(socialProfile(), '0xcc')).toBeUndefined();
  const hex = 'A1'.repeat(12);
  expect([hex, 'user_B7', '17', '../me', ''].map(readSocialProfileId)).toEqual([
    hex.toLowerCase(),
    'user_B7',
    '17',
    undefined,
    undefined,
  ]);
});

test('a thesis is neither bought nor sold, even with a trade card', () => {
  const posts = [thesis, sale, purchase];
  expect(filterActivity(posts, 'All')).toEqual(posts);
  expect(filterActivity(posts, 'Bought')).toEqual([purchase]);
  expect(filterActivity(posts, 'Sold')).toEqual([sale]);
  expect(getTradedSubjects(posts)).toEqual(['Us politics']);
});

test.each([
  [
    { executedAt: hoursAgo(2), tradeCard: { price: 0.625 } },
    'Bought · Entry 63¢ · 2h ago',
    'Open discussion',
  ],
  [{ executedAt: hoursAgo(2), tradeCard: { price: 63 } }, 'Bought · Entry 63¢ · 2h ago', 'Open discussion'],
  [
    {
      executedAt: null,
      createdAt: hoursAgo(50),
      tradeRef: { action: 'SELL' as const },
      tradeCard: { price: 0.41 },
      marketRef: { isResolved: true, winningOutcome: 'Yes' },
    },
    'Sold · Exit 41¢ · 2d ago',
    'Sold position',
  ],
  [
    {
      executedAt: hoursAgo(2),
      postType: 'market_thesis',
      marketRef: { isResolved: true, winningOutcome: 'No' },
    },
    'Market thesis · 2h ago',
    'Outcome lost',
  ],
  [
    { executedAt: hoursAgo(2), visibility: 'private' as const },
    'Bought · Entry 40¢ · 2h ago · Private',
    'Open discussion',
  ],
  [
    { executedAt: hoursAgo(2), tradeCard: null, marketRef: { isResolved: true } },
    'Market thesis · 2h ago',
    'Resolved',
  ],
])('a row of the activity says what was done and how it stands: %#', (changes, summary, state) => {
  const post = socialPost(changes);
  expect(getActivitySummary(post)).toBe(summary);
  expect(getActivityState(post)).toBe(state);
});

test('a profile is left for whatever it was opened from', () => {
  const leave = (canDismiss: boolean, canGoBack: boolean) => {
    const router = { dismiss: jest.fn(), back: jest.fn(), dismissTo: jest.fn() };
    closeSocialProfileRoute({ ...router, canDismiss: () => canDismiss, canGoBack: () => canGoBack });
    return Object.entries(router).flatMap(([name, { mock }]) => mock.calls.map((call) => [name, ...call]));
  };
  expect(leave(true, true)).toEqual([['dismiss']]);
  expect(leave(false, true)).toEqual([['back']]);
  expect(leave(false, false)).toEqual([['dismissTo', SOCIAL_PROFILE_FALLBACK_ROUTE]]);
});
