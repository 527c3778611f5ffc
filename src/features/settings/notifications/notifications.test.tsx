import { socialSettingsOf } from '@sandbox/services/social/ownAccount.ts';
import { profileOf } from '@sandbox/world/people/profiles.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { isPushOffered, registerForPushNotificationsAsync } from '@/core/pushRegistration';
import { NotificationSettingsScreen } from './NotificationSettingsScreen';

jest.mock('@/core/pushRegistration', () => ({
  getPushNotificationPermissionStatus: jest.fn(async () => 'unavailable'),
  registerForPushNotificationsAsync: jest.fn(async () => 'phone'),
  isPushOffered: jest.fn(() => true),
}));

const SETTINGS = '/api/v1/social/me/settings';

async function openSettings() {
  const { sandbox, person } = await startTestApp();
  await renderApp(<NotificationSettingsScreen />, { path: '/settings/notifications' });
  const row = (name: string) => screen.getByTestId(name);
  const isOn = (name: string) => row(name).getAttribute('aria-checked') === 'true';
  await waitFor(() => expect(row('settings.social-new-followers').ariaDisabled).not.toBe('true'));
  return {
    sandbox,
    profile: profileOf(sandbox, person),
    preferences: socialSettingsOf(sandbox, person.id).notificationPreferences,
    isOn,
    press: (name: string) => fireEvent.click(row(name)),
  };
}

test('push alerts stay off without permission, and say why', async () => {
  const { profile, isOn, press } = await openSettings();
  const PUSH = 'notification-settings.push-alerts';
  jest.mocked(registerForPushNotificationsAsync).mockResolvedValueOnce(null);
  press(PUSH);
  expect(isOn(PUSH)).toBe(true);
  expect(await screen.findByText(/could not be enabled/)).toBeTruthy();
  expect([isOn(PUSH), profile.notificationsEnabled]).toEqual([false, false]);

  // Where none ever come, no setting of the device helps.
  jest.mocked(isPushOffered).mockReturnValue(false);
  jest.mocked(registerForPushNotificationsAsync).mockResolvedValueOnce(null);
  press(PUSH);
  expect(await screen.findByText(/Turn them on in the phone app/)).toBeTruthy();

  press(PUSH);
  await waitFor(() => expect(profile.notificationsEnabled).toBe(true));
  await waitFor(() => expect(screen.queryByText('Saving…')).toBeNull());
  press(PUSH);
  await waitFor(() =>
    expect(profile).toMatchObject({ notificationsEnabled: false, notificationsToken: 'phone' }),
  );
});

test('a social switch shows what the backend holds, also when its answers are lost', async () => {
  const { sandbox, preferences, isOn, press } = await openSettings();
  const TRADES = 'settings.social-following-trades';
  sandbox.faults.add({ kind: 'error', path: SETTINGS, times: 2 });
  press(TRADES);
  expect(isOn(TRADES)).toBe(true);
  expect(await screen.findByText(/Could not save your preference/, {}, { timeout: 20_000 })).toBeTruthy();
  expect([isOn(TRADES), preferences.followingTrades]).toEqual([false, false]);

  sandbox.faults.add({ kind: 'lose-answer', path: SETTINGS, times: 2 });
  press(TRADES);
  await waitFor(() => expect(screen.queryByText('Saving…')).toBeNull(), { timeout: 20_000 });
  expect(screen.queryByText(/Could not save/)).toBeNull();
  expect([isOn(TRADES), preferences]).toEqual([true, { followingTrades: true, newFollowers: true }]);
});
