import { personByEmail } from '@sandbox/world/people/people.ts';
import { profileOf } from '@sandbox/world/people/profiles.ts';
import { screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import {
  getPushNotificationPermissionStatus,
  registerForPushNotificationsAsync,
} from '@/core/pushRegistration';
import { queryClient } from '@/core/query';
import { UserService } from '@/core/sdk/account/UserService';
import { getSessionState, signOut } from '@/core/session';
import { deviceHome } from '@/core/stores/homes';
import { fundingDepositKeys } from '@/features/deposit/fundingDepositKeys';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { openLink } from '@/platform/links';
import { leaveAndReturn } from './fakes/appState';
import { sandbox } from './outside';
import { launch, press, settle, signIn, until } from './phone';

jest.mock('expo-device', () => ({
  ...jest.requireActual('expo-device'),
  __esModule: true,
  isDevice: true,
}));
jest.mock('@/platform/links', () => ({
  ...jest.requireActual('@/platform/links'),
  createAppLink: (path: string) => `nuvra://${path}`,
  openLink: jest.fn(async () => true),
}));

const device = require('expo-device');
const notifications = require('./fakes/notifications');
const { phone } = notifications;

async function launchAs(
  email: string,
  push: { notificationsEnabled?: boolean; notificationsToken?: string },
) {
  await signIn(email);
  const profile = Object.assign(profileOf(sandbox, personByEmail(sandbox, email).person), push);
  await launch();
  await until('the permission is read', () => notifications.getPermissionsAsync.mock.calls.length > 0);
  await settle();
  return profile;
}

async function logOut() {
  router.push('/account');
  await press('account.signOut');
  await press('signOut.confirm');
  await until('nobody is signed in', () => getSessionState().status === 'signed_out');
  await settle();
}

beforeEach(() => {
  phone.permission = 'granted';
  for (const call of Object.values(notifications)) if (jest.isMockFunction(call)) call.mockClear();
});
afterEach(() => signOut());

test('registration prompts only where it may, and gives no token where there is none', async () => {
  phone.permission = 'undetermined';
  device.isDevice = false;
  expect(await getPushNotificationPermissionStatus()).toBe('unavailable');
  expect(await registerForPushNotificationsAsync()).toBeNull();
  expect(notifications.setNotificationChannelAsync).not.toHaveBeenCalled();

  device.isDevice = true;
  expect(await registerForPushNotificationsAsync({ requestPermission: false })).toBeNull();
  expect(notifications.requestPermissionsAsync).not.toHaveBeenCalled();
  expect(await registerForPushNotificationsAsync()).toBe(phone.token);
  notifications.getExpoPushTokenAsync.mockRejectedValueOnce(new Error('No push service'));
  expect(await registerForPushNotificationsAsync()).toBeNull();
});

test('the profile gets this phone’s token, and loses it with the logout', async () => {
  const ada = await launchAs('ada@example.com', { notificationsEnabled: true, notificationsToken: 'old' });
  await until('the token is saved', () => ada.notificationsToken === phone.token);
  await logOut();
  expect(ada).toMatchObject({ notificationsEnabled: true, notificationsToken: null });
  expect(notifications.requestPermissionsAsync).not.toHaveBeenCalled();
});

test('a logout leaves the token of another phone', async () => {
  const ben = await launchAs('ben@example.com', { notificationsToken: 'another-phone' });
  await logOut();
  expect(ben.notificationsToken).toBe('another-phone');
});

test('a withdrawn permission turns push off, and a silent backend holds up no logout', async () => {
  const cleo = await launchAs('cleo@example.com', { notificationsEnabled: true });
  await until('the token is saved', () => cleo.notificationsToken === phone.token);
  phone.permission = 'denied';
  await leaveAndReturn();
  await until('push is off', () => !cleo.notificationsEnabled);
  expect(cleo.notificationsToken).toBe(phone.token);

  await settle();
  const update = jest
    .spyOn(UserService.prototype, 'updateProfile')
    .mockReturnValueOnce(new Promise(() => undefined));
  await logOut();
  expect(update.mock.calls).toEqual([[{ notificationsToken: null }]]);
});

test('a fresh phone leaves the alerts of others on, and is asked once whether it allows them', async () => {
  deviceHome.fast.removeItem('nuvra.push.deviceToken');
  phone.permission = 'undetermined';
  notifications.requestPermissionsAsync.mockImplementationOnce(async () => {
    phone.permission = 'denied';
    return { status: 'denied' };
  });
  const finn = await launchAs('finn@example.com', {
    notificationsEnabled: true,
    notificationsToken: 'another-phone',
  });
  await until('it is asked', () => notifications.requestPermissionsAsync.mock.calls.length > 0);
  await leaveAndReturn();
  await settle();
  expect(notifications.requestPermissionsAsync).toHaveBeenCalledTimes(1);
  expect(finn).toMatchObject({ notificationsEnabled: true, notificationsToken: 'another-phone' });

  // Allowed later, in the phone's settings.
  phone.permission = 'granted';
  await leaveAndReturn();
  await until('the token is saved', () => finn.notificationsToken === phone.token);
});

test('a tap opens its destination once, and the end of a deposit refreshes instead of showing', async () => {
  phone.tap('launch', { url: '/sports', deepLink: '/feed' });
  await launchAs('dora@example.com', {});
  phone.tap('launch', { url: '/sports' });
  phone.tap('news', { deepLink: 'https://example.com/news' });
  phone.tap('broken', null);
  await leaveAndReturn();
  // Android has closed the app meanwhile, and starts it again as it was started last.
  phone.tap('launch', { url: '/sports' });
  await settle();
  expect(jest.mocked(openLink).mock.calls).toEqual([['nuvra:///sports'], ['https://example.com/news']]);

  // A later one with the same tag. Its page would lie below the sheet.
  await presentSheet(SHEET_IDS.AUTH_PROMPT);
  await until('a sheet is open', () => screen.queryByTestId(`sheet:${SHEET_IDS.AUTH_PROMPT}`));
  jest.mocked(openLink).mockImplementationOnce(async () => {
    expect(useSheetPayloadStore.getState().openSheets.size).toBe(0);
    return true;
  });
  phone.tap('news', { deepLink: 'https://example.com/later' }, 1_800_000_000_000);
  await until('it is opened', () => jest.mocked(openLink).mock.calls.length === 3);
  await expect(jest.mocked(openLink).mock.results[2]?.value).resolves.toBe(true);

  queryClient.setQueryData(fundingDepositKeys.all, []);
  for (const [status, hasEnded] of [
    ['pending', false],
    ['completed', true],
  ] as const) {
    const shown = await phone.receive(status, { type: 'funding_deposit_status', status });
    expect(shown).toMatchObject({ shouldShowBanner: !hasEnded, shouldPlaySound: false });
    expect(queryClient.getQueryState(fundingDepositKeys.all)?.isInvalidated).toBe(hasEnded);
  }
});
