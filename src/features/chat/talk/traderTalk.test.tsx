import { marketRoom } from '@sandbox/services/chat/rooms.ts';
import { chatSteering } from '@sandbox/services/chat/steering.ts';
import { talkIn } from '@sandbox/services/chat/talk.ts';
import { needMarket } from '@sandbox/world/markets/marketViews.ts';
import { inBackground } from '@test/background';
import { startFastClock } from '@test/clock';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react';
import * as trackers from '@/core/analytics/trackers/socialViews';
import { queryClient } from '@/core/query';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { renderSettled } from '@/ui/controls/renderSettled';
import { setAppLanguage, t } from '@/ui/language';
import type { TraderTalkContext, TraderTalkPreview } from '../chatRecords';
import { traderTalkQueryKeys } from '../traderTalkQueries';
import { TierBadge } from './TalkBadges';
import { TraderTalkSection } from './TraderTalkSection';
import { formatTalkAge, formatTalkSize, getTalkPreviewState } from './talkPreview';

const MARKET = 'will-turnout-in-the-norlund-election-exceed-70';
afterEach(() => jest.restoreAllMocks());

async function start(user: 'guest' | 'ada@example.com' = 'ada@example.com') {
  const { sandbox } = await startTestApp({ user, sockets: user !== 'guest' });
  chatSteering(sandbox).isCrowdSilent = true;
  const market = needMarket(sandbox, MARKET);
  const candidate: TraderTalkContext = { kind: 'market', providerId: market.conditionId };
  return { sandbox, candidate, talk: talkIn(sandbox, marketRoom(market)) };
}

const rows = () => screen.findAllByTestId('social.traderTalk.message');
const firstRow = async () => within((await rows())[0] as HTMLElement);

test('one joins and writes below the preview, which then shows the message and what others think of it', async () => {
  const { candidate, talk } = await start();
  await renderApp(<TraderTalkSection candidate={candidate} />);
  const row = await firstRow();
  const [latest] = talk.messages.slice(-1);
  if (!latest) throw new Error('Nobody has said anything');
  expect(await rows()).toHaveLength(3);

  const before = latest.crowdStances.helpful;
  fireEvent.click(row.getByTestId('social.reaction.helpful'));
  await waitFor(() => expect([...latest.stances.values()]).toEqual(['helpful']));
  expect(row.getByTestId('social.reaction.helpful')).toHaveAccessibleName(`Helpful, ${before + 1}`);

  fireEvent.click(screen.getByTestId('social.traderTalk.join'));
  fireEvent.change(await screen.findByTestId('chat.composer.text'), { target: { value: 'Turnout is low.' } });
  fireEvent.click(screen.getByTestId('chat.composer.send'));
  await waitFor(async () => expect((await rows())[0]).toHaveTextContent('Turnout is low.'), {
    timeout: 10_000,
  });
  expect(screen.queryByTestId('chat.message.pending')).toBeNull();
  expect(talk.messages.filter(({ body }) => body === 'Turnout is low.')).toHaveLength(1);
  fireEvent.click(screen.getByTestId('social.traderTalk.collapse'));
  expect(screen.queryByTestId('chat.composer')).toBeNull();
});

test('guests read, and are asked to sign in before they join or react', async () => {
  const { candidate, talk } = await start('guest');
  await renderApp(
    <TraderTalkSection candidate={candidate} presentation="market-detail" showHeader={false} />,
  );
  fireEvent.click((await firstRow()).getByTestId('social.reaction.helpful'));
  expect((await screen.findAllByText(/React to messages/)).length).toBeGreaterThan(0);
  act(() => void dismissSheet(SHEET_IDS.AUTH_PROMPT));
  await waitFor(() => expect(screen.queryAllByText(/React to messages/)).toHaveLength(0));
  fireEvent.click(screen.getByTestId('social.traderTalk.join'));
  expect((await screen.findAllByText(/Join the trader talk/)).length).toBeGreaterThan(0);
  expect(screen.queryByTestId('chat.composer')).toBeNull();
  expect(talk.messages.at(-1)?.stances.size).toBe(0);
});

test('after an hour away the latest messages are those of now', async () => {
  const clock = startFastClock();
  const { candidate, talk } = await start('guest');
  await renderApp(<TraderTalkSection candidate={candidate} />);
  await rows();
  await inBackground(() => {
    clock.skip(3_600_000);
    Object.assign(talk.messages.at(-1) ?? {}, { body: 'Turnout is low.' });
  });
  await waitFor(async () => expect((await rows())[0]).toHaveTextContent('Turnout is low.'));
});

test('what people see is told once, while the section is on screen, and again when it changes', async () => {
  const { candidate } = await start('guest');
  const told = jest.spyOn(trackers, 'trackSocialTraderTalkPreviewViewed').mockResolvedValue();
  const key = traderTalkQueryKeys.preview(candidate);
  const preview: TraderTalkPreview = {
    state: 'ready',
    roomId: 'market:polymarket:x',
    messages: [],
    status: 'open',
    viewerCount: 0,
  };
  queryClient.setQueryData(key, preview);
  const { rerender } = await renderApp(<TraderTalkSection candidate={candidate} enabled={false} />);
  await screen.findByTestId('social.traderTalk.empty');
  expect(told).not.toHaveBeenCalled();
  rerender(<TraderTalkSection candidate={candidate} />);
  await waitFor(() => expect(told).toHaveBeenCalledTimes(1));
  queryClient.setQueryData(key, { ...preview, viewerCount: 4 });
  await screen.findByTestId('social.traderTalk.viewers');
  queryClient.setQueryData(key, { ...preview, state: 'unready' });
  await screen.findByTestId('social.traderTalk.notice');
  expect(told.mock.calls.map(([{ state, messageCount, status }]) => [state, messageCount, status])).toEqual([
    ['empty', 0, 'open'],
    ['unready', 0, 'open'],
  ]);
});

test('ages, sizes and states', () => {
  const now = Date.parse('2026-03-05T12:00:00Z');
  const age = (minutes: number) => formatTalkAge(new Date(now - minutes * 60_000).toISOString(), now, t);
  expect([0.9, -5, 59, 60, 1439, 1440].map(age)).toEqual(['now', 'now', '59m', '1h', '23h', '1d']);
  expect(formatTalkAge('soon', now, t)).toBe('');
  const sizes = [950, 1500, 2_500_000, 999_999, null];
  expect(sizes.map((exactSizeUsd) => formatTalkSize({ exactSizeUsd, sizeBucket: '$1k+' }))).toEqual([
    '$950',
    '$1.5k',
    '$2.5m',
    '$1000.0k',
    '$1k+',
  ]);
  expect(getTalkPreviewState(undefined, false)).toBeUndefined();
  expect(getTalkPreviewState(undefined, true)).toBe('error');
});

test('a tier is named in the language of the moment, with its own capitals', async () => {
  await renderSettled(<TierBadge tier="new" />);
  expect(screen.getByText('NEW')).toBeVisible();
  await act(() => setAppLanguage('tr'));
  expect(screen.getByText('YENİ')).toBeVisible();
  await act(() => setAppLanguage('en'));
});
