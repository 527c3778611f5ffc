import { appVersion } from '@sandbox/services/app/appVersions.ts';
import { screen } from '@testing-library/react-native';
import { queryClient } from '@/core/query';
import { appVersionQuery } from '@/core/sdk/appVersion';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { checkAppStoreVersion } from '@/shell/updates/versions';
import { leaveAndReturn } from './fakes/appState';
import { sandbox } from './outside';
import { isDrawn, launch, press, settle, shown, until } from './phone';

const { native, service, reset } = require('./fakes/updates');
const { registered } = require('./fakes/backgroundTasks');

const isBlocked = () => isDrawn('app.update.required');

/** Starts the app with this record, and waits for its first check. */
async function launchWith(record: Partial<ReturnType<typeof appVersion>>) {
  Object.assign(appVersion(sandbox), { minRequiredVersion: '1.0.0', forceOTA: false, message: '' }, record);
  await queryClient.fetchQuery({ ...appVersionQuery, staleTime: 0 });
  await launch();
  await until('the app has looked for an update', () => native.checkForUpdateAsync.mock.calls.length > 0);
  await settle();
}

beforeEach(async () => {
  await reset();
  for (const call of [native.checkForUpdateAsync, native.fetchUpdateAsync, native.reload]) call.mockClear();
});

test('an update is downloaded unasked, and applied when the person says so', async () => {
  service.hasUpdate = true;
  await launchWith({});
  native.reload.mockRejectedValueOnce(new Error('No reload screen'));
  await press('app.update.restart');
  await until('the app reloads after all', () => native.reload.mock.calls.length === 2);
  expect(native.reload.mock.calls[0][0]).toMatchObject({ backgroundColor: '#1a1a1a' });
  expect(native.fetchUpdateAsync).toHaveBeenCalledTimes(1);
  expect(isBlocked()).toBe(false);
});

test('a forced update blocks only once there is one, and restarts only into a downloaded one', async () => {
  await launchWith({ forceOTA: true });
  expect(isBlocked()).toBe(false);

  Object.assign(service, { hasUpdate: true, isReachable: false });
  await leaveAndReturn();
  expect(await shown('app.update.required')).toHaveTextContent(/A critical update is available/);
  await press('app.update.action');
  await shown('app.update.failure');
  expect(native.reload).not.toHaveBeenCalled();
  expect(useLaunchFlowEnvironmentStore.getState().updateRequired).toBe(true);

  service.isReachable = true;
  await press('app.update.action');
  await until('the app reloads', () => native.reload.mock.calls.length === 1);
});

test('the minimum version holds beside forceOTA, and is not lifted before a restart', async () => {
  await launchWith({ forceOTA: true, minRequiredVersion: '1.10', message: 'Please update.' });
  expect(await shown('app.update.required')).toHaveTextContent(/Please update\.Go to Store/);

  Object.assign(appVersion(sandbox), { minRequiredVersion: '1', forceOTA: false, android: '1.0.1' });
  await queryClient.invalidateQueries({ queryKey: appVersionQuery.queryKey });
  await leaveAndReturn();
  await settle();
  expect(screen.getByText('Go to Store')).toBeTruthy();
  expect(await checkAppStoreVersion()).toEqual({ needsUpdate: true, forceUpdate: null });
});

test('the background task downloads, and never restarts the app', async () => {
  await launchWith({});
  const [task] = registered.values();
  service.hasUpdate = true;
  expect(await task()).toBe(1);
  expect(native.fetchUpdateAsync).toHaveBeenCalled();
  expect(native.reload).not.toHaveBeenCalled();
});
