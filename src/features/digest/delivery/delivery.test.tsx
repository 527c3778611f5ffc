import { deliverDigest } from '@sandbox/services/social/digest.ts';
import { digestOf } from '@sandbox/services/social/digestPreferences.ts';
import { givePosition } from '@sandbox/testing/givePosition.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import * as tracking from '@/core/analytics/track';
import { queryClient } from '@/core/query';
import { isSafeSocialDigestRoute } from './isSafeSocialDigestRoute';
import { MorningDigestDeliveryScreen } from './MorningDigestDeliveryScreen';

afterEach(() => jest.restoreAllMocks());

const CONDITION = `0x${'aB'.repeat(32)}`;

test.each([
  '/portfolio',
  '/prediction/a-market',
  `/prediction/a-market?edgeConditionId=${CONDITION}`,
  '/social/profile/.',
  '/news/today',
  '/chat/market:polymarket:0xabc',
  '/sports/game/7',
])('%s may be opened', (route) => expect(isSafeSocialDigestRoute(route)).toBe(true));

test.each([
  undefined,
  '',
  '/portfolio/',
  '/portfolio\n',
  '/settings',
  '/social/profile/a/b',
  '/social/profile/..',
  '/news/%2E%2e',
  '/chat/room#end',
  '/prediction/a\\b',
  '/prediction/a?b=c',
  `/prediction/a?edgeConditionId=${CONDITION.slice(1)}`,
  `/prediction/a?edgeConditionId=${CONDITION.slice(0, -1)}`,
  `/prediction/a?edgeConditionId=${CONDITION}&b=c`,
  'https://evil.example/portfolio',
  '//evil.example',
  'nuvra://portfolio',
])('%s may not', (route) => expect(isSafeSocialDigestRoute(route)).toBe(false));

const open = (id: string) =>
  renderApp(<MorningDigestDeliveryScreen />, { path: `/social/digest/${id}`, route: 'social/[...page]' });
const find = (name: string) => screen.findByTestId(`social.digest.delivery.${name}`);

test('a digest is opened once, stays when a refresh fails, and leads only to what is safe', async () => {
  const { sandbox, person } = await startTestApp();
  const track = jest.spyOn(tracking, 'track');
  givePosition(sandbox, person.id);
  digestOf(sandbox, person.id).preference.positionAccountId = 'mpc';
  const delivery = deliverDigest(sandbox, person);
  const position = delivery.items.find(({ kind }) => kind === 'position');
  position?.actions.push({ target: 'brief', route: 'https://evil.example/news/today' });
  const requests = jest.spyOn(globalThis, 'fetch');
  const { pathname } = await open(delivery.id);

  expect(await find('item.position')).toHaveTextContent(/Nuvra account\$[\d.]+Profit/);
  await waitFor(() => expect(delivery.openedAt).toEqual(expect.any(String)));
  sandbox.faults.add({ kind: 'error', path: `/api/v1/social/digest/deliveries/${delivery.id}`, times: 9 });
  await act(() => queryClient.refetchQueries({ queryKey: ['social', 'digest', 'delivery'] }));
  expect(await find('item.position')).not.toHaveTextContent('Read the brief');
  expect(requests.mock.calls.filter(([url]) => String(url).endsWith('/opened'))).toHaveLength(1);
  fireEvent.click(await find('open.portfolio'));
  await waitFor(() => expect(pathname()).toBe('/portfolio'));
  const events = track.mock.calls.filter(([event]) => /digest_(viewed|item)/.test(event));
  expect(events).toMatchObject([
    ['social_digest_viewed', { state: 'loaded', partial: false, delivery_status: 'sent' }],
    ['social_digest_item_opened', { target: 'portfolio' }],
  ]);
});

test('what is no id is never asked for, not even by hand', async () => {
  await startTestApp();
  const requests = jest.spyOn(globalThis, 'fetch');
  await open('..%2Fpreferences');
  fireEvent.click(await find('retry'));
  expect(requests.mock.calls.filter(([url]) => String(url).includes('deliveries'))).toEqual([]);
});
