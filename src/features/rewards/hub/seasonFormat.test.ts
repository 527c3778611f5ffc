import { t } from '@/ui/language';
import type { RawSeasonXpCampaign } from '../season/campaigns';
import { rawSeasonXpCampaign, seasonXpCampaign } from '../season/season.fixture';
import {
  campaignStatusLabel,
  countOpenCampaigns,
  eventTitle,
  formatEventTime,
  formatInt,
  formatReferralCodeDisplay,
  getSeasonTierLabel,
  groupCampaigns,
  titleCase,
} from './seasonFormat';
import { getStreakRail } from './streakRail';

test('figures, codes and names', () => {
  expect([undefined, -5, 0.7, '12.9', 1234, 'none'].map(formatInt)).toEqual([
    '0',
    '0',
    '0',
    '12',
    '1,234',
    '0',
  ]);
  expect(['Abcdefghijkl', 'Abcdefghijklm'].map(formatReferralCodeDisplay)).toEqual([
    'Abcdefghijkl',
    'Abcdef...jklm',
  ]);
  expect(titleCase('__x_y')).toBe('X Y');
  expect(['gold', 'star_dust'].map((tier) => getSeasonTierLabel(t, tier))).toEqual(['Gold', 'Star Dust']);
});

test('an award has its own title, or the reason that the server gives', () => {
  const titleOf = (actionType: string, reason?: string) =>
    eventTitle({ id: '1', amountXp: 1, occurredAt: '', actionType, reason }, t);
  expect(titleOf('x_link', 'whatever')).toBe('X connected');
  expect(titleOf('bonus_spin', 'Lucky day')).toBe('Lucky day');
  expect(titleOf('bonus_spin')).toBe('Bonus Spin');
});

test('how long ago something was', () => {
  jest.useFakeTimers({ now: new Date('2026-03-06T12:00:00') });
  const ago = (seconds: number) => formatEventTime(new Date(Date.now() - seconds * 1000).toISOString(), t);
  expect([-60, 59, 60, 3660, 86_400].map(ago)).toEqual(['Just now', 'Just now', '1m ago', '1h ago', 'Mar 5']);
  expect(['', undefined, 'soon'].map((value) => formatEventTime(value, t))).toEqual(['', '', '']);
  jest.useRealTimers();
});

const { task } = rawSeasonXpCampaign();
const mission = (type: string, changes: Partial<RawSeasonXpCampaign> = {}) =>
  seasonXpCampaign({ id: type, actionRequirement: undefined, task: { ...task, type }, ...changes });

test('missions stand together by what they are about, those that are done among them', () => {
  const campaigns = [
    mission('custom'),
    mission('review', { userState: { status: 'awaiting_review' } }),
    mission('swap', { status: 'paused' }),
    mission('onramp', { userState: { completed: true, status: 'awaiting_review' } }),
    mission('referral'),
  ];
  const groups = groupCampaigns(campaigns, t);
  expect(groups.map(({ key, items }) => [key, items.map(({ id }) => id)])).toEqual([
    ['trading', ['onramp']],
    ['reviews', ['review']],
    ['referrals', ['referral']],
    ['more', ['custom']],
  ]);
  expect(groupCampaigns([mission('swap', { status: 'ended' })], t)).toEqual([]);
  expect(countOpenCampaigns(campaigns)).toBe(2);
  expect(campaigns.map((campaign) => campaignStatusLabel(campaign, t))).toEqual([
    'Open',
    'In review',
    'Open',
    'Done',
    'Open',
  ]);
});

test.each([
  [0, false, 'o------'],
  [2, false, 'xxo----'],
  [3, true, 'xxx----'],
  [7, true, 'xxxxxxx'],
  [7, false, 'o------'],
  [8, true, 'x------'],
  // Claimed, although the server counts no day.
  [0, true, '-------'],
])('the rail after %i days, today claimed: %s', (streak, isCheckedIn, rail) => {
  const signs = { filled: 'x', current: 'o', plain: '-' };
  expect(
    getStreakRail(streak, isCheckedIn)
      .map((day) => signs[day])
      .join(''),
  ).toBe(rail);
});
