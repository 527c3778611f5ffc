import { startFastClock } from '@test/clock';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { useAuthStore } from './authStore';
import { checkUsername, mergeUpdatedUserProfile, updateUser } from './profileUpdate';

const user = { id: 7, userName: 'old', avatar: 'a' };
beforeEach(() => useAuthStore.setState({ user, profileSubject: '7' }));

const sdkWith = (service: object) => ({ user: service }) as unknown as NuvraSDK;

test.each([
  ['the name as asked for, trimmed', { success: true }, { username: ' new ' }, 'new'],
  ['the name as given back', { updatedFields: { userName: 'given' } }, { username: 'new' }, 'given'],
  ['the other spelling', { username: 'given' }, { username: 'new' }, 'given'],
  ['an answer that is no object', 'ok', { username: 'new' }, 'new'],
  ['what is no name or id', { id: null, userName: { first: 'Ada' } }, {}, 'old'],
  ['no name at all', { updatedFields: { avatar: 'b' } }, { avatar: 'b' }, 'old'],
])('an accepted update: %s', (_, answer, changes, userName) => {
  expect(mergeUpdatedUserProfile(user, answer, changes)).toMatchObject({ id: 7, userName });
  expect(mergeUpdatedUserProfile(null, answer, changes)).toBeNull();
});

test('an update is saved, tried twice, and dropped when somebody else is there by then', async () => {
  startFastClock();
  const updateProfile = jest.fn(async (changes: object): Promise<unknown> => ({ success: true, ...changes }));
  await expect(updateUser(sdkWith({ updateProfile }), { avatar: 'b' })).resolves.toBe(true);
  expect(useAuthStore.getState().user?.avatar).toBe('b');

  updateProfile.mockResolvedValue({ success: false, message: 'This name is taken.' });
  await expect(updateUser(sdkWith({ updateProfile }), { username: 'taken' })).resolves.toBe(false);
  expect(useAuthStore.getState().user?.userName).toBe('old');
  updateProfile.mockClear();

  updateProfile.mockRejectedValue(new Error('offline'));
  await expect(updateUser(sdkWith({ updateProfile }), { avatar: 'c' })).resolves.toBe(false);
  expect(updateProfile).toHaveBeenCalledTimes(2);

  updateProfile.mockImplementation(async () => {
    useAuthStore.setState({ user: { id: 8, avatar: 'ben' } });
    throw new Error('offline');
  });
  await expect(updateUser(sdkWith({ updateProfile }), { avatar: 'd' })).resolves.toBe(false);
  expect(updateProfile).toHaveBeenCalledTimes(3);
  expect(useAuthStore.getState().user?.avatar).toBe('ben');
  await expect(updateUser(null, {})).resolves.toBe(false);

  updateProfile.mockImplementation(async (changes) => {
    useAuthStore.setState({ user: { id: 9, avatar: 'grace' } });
    return changes;
  });
  await expect(updateUser(sdkWith({ updateProfile }), { avatar: 'e' })).resolves.toBe(false);
  expect(useAuthStore.getState().user?.avatar).toBe('grace');
});

test('whether a name is free is asked twice, and only the backend says it', async () => {
  await expect(checkUsername(null, 'ada')).rejects.toThrow('SDK not initialized');
  const ask = jest.fn(async () => true);
  ask.mockRejectedValueOnce(new Error('offline'));
  await expect(checkUsername(sdkWith({ checkUsername: ask }), 'ada')).resolves.toBe(true);
  ask.mockRejectedValue(new Error('offline'));
  await expect(checkUsername(sdkWith({ checkUsername: ask }), 'ada')).rejects.toThrow('offline');
  expect(ask).toHaveBeenCalledTimes(4);
});
