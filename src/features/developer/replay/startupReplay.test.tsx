import { renderApp } from '@test/renderApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { getNextLaunchStep, launchFlowReducer } from '@/features/onboarding/launch/launchSession';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { useBottomTabVisibilityStore } from '@/frame/tabs/tabVisibility';
import { applyReplayReferral } from './ReplayReferralEntry';
import {
  describeReplay,
  REPLAY_SCENARIOS,
  STARTUP_REPLAY_ROUTE,
  startReplaySession,
} from './replayScenarios';
import { StartupFlowReplayScreen } from './StartupFlowReplayScreen';

const STEPS = {
  new: ['profile', 'interests', 'first-prediction'],
  referred: ['profile', 'interests', 'first-prediction'],
  daily: ['daily'],
  announcement: ['whats-new'],
};

test.each(REPLAY_SCENARIOS)('$title: its own steps, and none after them', ({ id }) => {
  const played: string[] = [];
  let session = startReplaySession(id);
  while (played.length < 9) {
    const hasProfile = played.includes('profile');
    const step = getNextLaunchStep(describeReplay(id, { blocked: false, hasProfile }), session);
    if (!step) break;
    played.push(step);
    for (const type of ['present', 'dismissed'] as const)
      session = launchFlowReducer(session, { type, step });
  }
  expect(played).toEqual(STEPS[id]);
});

test('a friend’s code is answered as the backend would', async () => {
  await expect(applyReplayReferral(' friend ')).resolves.toEqual({ success: true });
  await expect(applyReplayReferral('self')).rejects.toThrow('Self-referral not allowed');
  for (const code of ['invalid', '  ']) {
    await expect(applyReplayReferral(code)).rejects.toThrow('Invalid referral code');
  }
});

test('a run waits for a required update, starts anew each time, and gives the tab bar back', async () => {
  const press = (testID: string) => fireEvent.click(screen.getByTestId(`startup-replay.${testID}`));
  const setUpdateRequired = (isRequired: boolean) =>
    act(() => useLaunchFlowEnvironmentStore.getState().setUpdateRequired(isRequired));
  const isBarHidden = () => useBottomTabVisibilityStore.getState().hidden;
  const { pathname } = await renderApp(<StartupFlowReplayScreen />, { path: STARTUP_REPLAY_ROUTE });

  press('start.daily');
  expect(isBarHidden()).toBe(true);
  setUpdateRequired(true);
  press('continue');
  expect(screen.queryByTestId('daily-check-in')).toBeNull();
  expect(screen.queryByTestId('startup-replay.end')).toBeNull();
  setUpdateRequired(false);
  fireEvent.click(await screen.findByTestId('daily-check-in.close'));
  await screen.findByTestId('startup-replay.end');
  press('restart');
  expect(isBarHidden()).toBe(false);

  press('start.daily');
  expect(screen.getByTestId('startup-replay.unlock')).toBeVisible();
  press('exit');
  await waitFor(() => expect(pathname()).toBe('/developer-menu'));
  expect(isBarHidden()).toBe(false);
});
