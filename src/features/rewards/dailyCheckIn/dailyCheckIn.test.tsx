import { renderApp } from '@test/renderApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { personHome } from '@/core/stores/homes';
import * as links from '@/platform/links';
import {
  type DailyCheckInModalPayload,
  dismissDailyCheckInModal,
  presentDailyCheckInModal,
  useDailyCheckInModalStore,
} from './checkInModalStore';
import { DailyCheckInModalContent } from './DailyCheckInModal';
import { useGamificationPreferencesStore } from './silentCheckInStore';

const reward: DailyCheckInModalPayload = {
  shouldShow: true,
  title: 'Checked in',
  xpAwarded: 25,
  streak: { current: 3, previous: 2, increased: true },
  season: {
    xp: 515,
    weight: 1,
    tier: 'silver',
    nextTier: 'gold',
    xpToNextTier: 985,
    progressToNextTier: 0.02,
  },
};
const press = (testID: string) => fireEvent.click(screen.getByTestId(`daily-check-in.${testID}`));
const frames = () => act(() => new Promise((resolve) => setTimeout(resolve, 60)));

test('a reward shows over any screen until it is closed; the next one may come while it goes', async () => {
  await renderApp(null);
  act(() => presentDailyCheckInModal(reward));
  await waitFor(() => expect(screen.getByTestId('daily-check-in.xp')).toHaveTextContent('+25 XP'));
  expect(screen.getByTestId('daily-check-in.streak')).toHaveTextContent('3 days in a row');
  // The backend's own word for the tier is "silver".
  expect(screen.getByText('Silver')).toBeVisible();

  act(() => dismissDailyCheckInModal());
  const { shouldShow, title, season } = reward;
  act(() => presentDailyCheckInModal({ shouldShow, title, season }));
  await frames();
  expect(screen.getByTestId('daily-check-in.xp')).toHaveTextContent('+0 XP');
  expect(screen.getByTestId('daily-check-in.streak')).toHaveTextContent('1 day in a row');

  press('close');
  await frames();
  expect(useDailyCheckInModalStore.getState()).toMatchObject({ isVisible: false, payload: null });
  expect(screen.queryByTestId('daily-check-in')).toBeNull();
});

test('a mission opens after the reward has closed, in the app or outside it', async () => {
  const openLink = jest.spyOn(links, 'openLink').mockResolvedValue(true);
  const onClose = jest.fn();
  const content = (deepLink: string) => (
    <DailyCheckInModalContent {...reward} nextMission={{ deepLink }} onClose={onClose} />
  );
  const { rerender, pathname } = await renderApp(content('//elsewhere.example'));
  press('mission');
  expect(openLink).toHaveBeenLastCalledWith('//elsewhere.example');
  rerender(content('https://elsewhere.example'));
  press('mission');
  expect(openLink).toHaveBeenLastCalledWith('https://elsewhere.example');
  rerender(content('/sports'));
  press('mission');
  await waitFor(() => expect(pathname()).toBe('/sports'));
  expect(openLink).toHaveBeenCalledTimes(2);
  expect(onClose).toHaveBeenCalledTimes(3);
});

test('silent check-ins are kept for the person, and a preview changes nothing of theirs', async () => {
  const setSilent = jest.fn();
  const choice = () => useGamificationPreferencesStore.getState();
  const { rerender, signOut } = await renderApp(
    <DailyCheckInModalContent
      {...reward}
      onClose={jest.fn()}
      preferenceOverride={{ silent: false, setSilent }}
    />,
  );
  await waitFor(() => expect(choice().hasHydrated).toBe(true));
  press('silent');
  expect(setSilent).toHaveBeenCalledWith(true);
  expect(choice().dailyCheckInSilent).toBe(false);

  rerender(<DailyCheckInModalContent {...reward} onClose={jest.fn()} />);
  press('silent');
  expect(choice().dailyCheckInSilent).toBe(true);
  const stored = () => personHome.async.getItem('gamification-preferences');
  await waitFor(async () =>
    expect(JSON.parse((await stored()) ?? '{}')).toEqual({ state: { dailyCheckInSilent: true }, version: 0 }),
  );
  await signOut();
  expect(choice()).toMatchObject({ dailyCheckInSilent: false, hasHydrated: true });
});
