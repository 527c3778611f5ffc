import { renderApp } from '@test/renderApp';
import { fireEvent, screen } from '@testing-library/react';
import { socialPost, socialProfile } from '@/features/posts/postSample.fixture';
import { formatSocialPercent } from '@/features/social/formatSocialPercent';
import { buildSocialProfileListItems } from '@/features/social/profile/socialProfileListItems';
import { SocialSegments } from '@/features/social/SocialSegments';
import { buildSocialMarketRoute, recordTimeframeForLeaderboardPeriod } from './socialRoutes';

test.each([
  [{ slug: ' a/b ' }, '/prediction/a%2Fb'],
  [{ slug: ' ' }, '/prediction/0xabc'],
  [{ slug: null, conditionId: '', gameId: 'g 1' }, '/sports/game/g%201'],
  [{ slug: null, conditionId: null }, '/prediction/0xdef'],
  [{ slug: null, conditionId: null }, null, null],
])('the market of %j is at %p', (marketRef, route, conditionId: string | null = '0xdef') => {
  expect(buildSocialMarketRoute(socialPost({ marketRef, tradeRef: { conditionId } }))).toBe(route);
});

test.each([
  [5, '5.0%', '+5.0%'],
  [-5, '-5.0%', '-5.0%'],
  [0, '0.0%', '0.0%'],
  [-0.04, '-0.0%', '-0.0%'],
  [0.04, '0.0%', '+0.0%'],
  [undefined, '—', '—'],
  [Number.NaN, '—', '—'],
])('%p per cent reads %s, and signed %s', (value, plain, signed) => {
  expect([formatSocialPercent(value), formatSocialPercent(value, { signed: true })]).toEqual([plain, signed]);
});

test('a leaderboard’s period leads to the same span of a record', () => {
  const periods = ['DAY', 'WEEK', 'MONTH', 'ALL', 'day', 'toString'];
  expect(periods.map(recordTimeframeForLeaderboardPeriod)).toEqual([
    '1D',
    '7D',
    '30D',
    'ALL',
    undefined,
    undefined,
  ]);
});

test('a profile’s page shows what its tab says', () => {
  const rows = (tab: string, posts = [socialPost({ id: 'p1' })]) =>
    buildSocialProfileListItems(socialProfile(), posts, tab).map(({ id }) => id.replace('profile-', ''));
  expect([rows('about'), rows('highlights'), rows('trades'), rows('trades', [])]).toEqual([
    ['hero', 'tabs', 'about'],
    ['hero', 'tabs', 'highlights'],
    ['hero', 'tabs', 'p1'],
    ['hero', 'tabs'],
  ]);
});

test('the sections of the tab can be chosen', async () => {
  const onChange = jest.fn();
  await renderApp(
    <>
      <SocialSegments
        value="feed"
        options={[
          { value: 'feed', label: 'Feed' },
          { value: 'arena', label: 'Arena' },
        ]}
        onChange={onChange}
        label="Social"
      />
      <SocialSegments
        value="traders"
        options={[
          { value: 'traders', label: 'Traders' },
          { value: 'clans', label: 'Clans' },
        ]}
        onChange={onChange}
        label="Arena"
        secondary
      />
    </>,
    { user: 'guest' },
  );
  fireEvent.click(screen.getByTestId('social.section.arena'));
  fireEvent.click(screen.getByText('Clans'));
  expect(onChange.mock.calls.flat()).toEqual(['arena', 'clans']);
});
