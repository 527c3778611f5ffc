/*
 * Runs the notification hook against a spied transport and feeds it awards by calling the handler
 * it registered. The token is a mocked promise and the clock is fake, so each test decides when
 * the subscription goes out and when a minute has passed. An award can only be delivered after the
 * hook has been rendered.
 */
import { renderHook } from '@testing-library/react';
import { router } from 'expo-router';
import { useAuthStore } from '@/core/auth/authStore';
import { nuvraTransport, type TransportMessage } from '@/core/realtime/NuvraTransport';
import { getAccessToken } from '@/core/session';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { showXpToast } from './showXpToast';
import { useSeasonXpNotifications } from './useSeasonXpNotifications';

jest.mock('./showXpToast', () => ({ showXpToast: jest.fn() }));
// The rest of the session module stays real; only the token is under the test's control.
jest.mock('@/core/session', () => ({ ...jest.requireActual('@/core/session'), getAccessToken: jest.fn() }));

const send = jest.spyOn(nuvraTransport, 'send');
const isConnected = jest.spyOn(nuvraTransport, 'isConnected');
const onMessage = jest.spyOn(nuvraTransport, 'onMessage');
const sent = () => send.mock.calls.map(([{ type }]) => type);
/**
 * Takes the handler from the second argument of the latest `onMessage` call. Without such a call
 * it quietly does nothing.
 */
const award = (fields: Omit<TransportMessage, 'type'>) =>
  onMessage.mock.lastCall?.[1]({ type: 'SEASON_XP_AWARDED', ...fields });

beforeEach(() => {
  jest.useFakeTimers();
  // This clears recorded calls but keeps return values, so `isConnected` must be set again below,
  // or the `false` of one test would leak into the next.
  jest.clearAllMocks();
  isConnected.mockReturnValue(true);
  onMessage.mockReturnValue(() => undefined);
  jest.mocked(getAccessToken).mockResolvedValue('token');
  useAuthStore.setState({ user: { id: 1 } });
});
afterEach(() => {
  jest.useRealTimers();
});

it('tells and acknowledges a sound award once a minute, and follows no link out of the app', async () => {
  renderHook(() => useSeasonXpNotifications());
  // Advancing by 0 lets the token promise settle, after which the subscription is sent.
  await jest.advanceTimersByTimeAsync(0);
  award({ amountXp: 5 });
  award({ eventId: 'a', amountXp: 'five' });
  award({ eventId: 'b', amountXp: 5, deepLink: '/home' });
  award({ eventId: 'b', amountXp: 5 });
  expect(sent()).toEqual(['SUBSCRIBE_SEASON_XP', 'ACK_SEASON_XP']);
  await jest.advanceTimersByTimeAsync(60_000);
  // A minute later the same event is shown again. Its link begins with a slash too, but two
  // slashes name another host, so the toast gets no `onPress`.
  award({ eventId: 'b', amountXp: 5, deepLink: '//elsewhere.example' });
  expect(jest.mocked(showXpToast).mock.calls.map(([, , options]) => options)).toEqual([
    { id: 'xp-b', onPress: expect.any(Function) },
    { id: 'xp-b', onPress: undefined },
  ]);
});

it('opens the page of an award where it is seen, not under the open tasks', async () => {
  const push = jest.spyOn(router, 'push').mockReturnValue();
  renderHook(() => useSeasonXpNotifications());
  await presentSheet(SHEET_IDS.GAMIFICATION_TASKS);
  award({ eventId: 'c', amountXp: 5, deepLink: '/airdrop' });
  jest.mocked(showXpToast).mock.lastCall?.[2]?.onPress?.();
  // Leaves time for the sheet to close before the push is checked.
  await jest.advanceTimersByTimeAsync(1000);
  expect(push).toHaveBeenCalledWith('/airdrop');
  expect(useSheetPayloadStore.getState().openSheets.size).toBe(0);
});

it.each([
  ['the view is gone', (unmount: () => void) => unmount(), ['UNSUBSCRIBE_SEASON_XP']],
  ['the socket is gone', () => isConnected.mockReturnValue(false), []],
])('sends no token once %s', async (_what, interrupt, expected) => {
  // The interruption comes before the token promise can settle, which is the gap under test.
  interrupt(renderHook(() => useSeasonXpNotifications()).unmount);
  await jest.advanceTimersByTimeAsync(0);
  expect(getAccessToken).toHaveBeenCalled();
  expect(sent()).toEqual(expected);
});
