/*
 * Checks the rules that lead somebody to the profile screen and back: which mode follows from a
 * profile, how a no to X is remembered, which return paths are accepted, and what the profile step
 * does next. Answers about X live both in a set held by the module and in the device's storage.
 * That set outlasts a single check, so each storage case uses a person of its own.
 */
import { asyncStorage } from '@/platform/asyncStorage';
import { buildProfileSetupHref, sanitizeProfileSetupReturnTo } from './profileSetupLink';
import {
  hasHandledXProfilePrompt,
  markXProfilePromptHandled,
  type ProfileSetupUser,
  resolveProfileSetupMode,
} from './profileSetupMode';
import { getProfileMove } from './profileStep';

const x = { id: '7', username: 'ada' };

// An account of X counts only with an id, so `x: {}` is the same as none. A profile without an id
// becomes the empty user id, for which no answer can be kept, so X is still asked for.
test.each<[string, ProfileSetupUser | null, string]>([
  ['nobody', null, 'none'],
  ['a new person', { id: 1, userName: '' }, 'social-and-username'],
  ['a name of blanks', { id: 1, userName: '  ' }, 'social-and-username'],
  ['a name without X', { id: 1, userName: 'ada' }, 'social'],
  ['X without a name', { id: 1, x }, 'username'],
  ['X and a name', { id: 1, userName: 'ada', x }, 'none'],
  ['a record of X without an account', { id: 1, userName: 'ada', x: {} }, 'social'],
  ['a profile without an id', { userName: 'ada' }, 'social'],
])('%s lacks: %s', async (_, user, mode) => {
  expect(await resolveProfileSetupMode(user)).toBe(mode);
});

test('no to X is kept for the person, and holds when the device can’t store it or is still reading', async () => {
  // Only the first write fails; later ones reach the real storage through the same spy.
  const setItem = jest.spyOn(asyncStorage, 'setItem').mockRejectedValueOnce(new Error('The disk is full'));
  // Not awaited on purpose: the read for ben is already under way when the next line records the
  // answer. The read finds nothing, but the set is looked at once more after it, so the mode is
  // "none" and not "social".
  const mode = resolveProfileSetupMode({ id: 'ben', userName: 'ben' });
  await markXProfilePromptHandled('ben');
  expect(await mode).toBe('none');
  // The write for ben failed, so this answer comes from the set alone.
  expect(await hasHandledXProfilePrompt('ben')).toBe(true);
  expect(await hasHandledXProfilePrompt('cleo')).toBe(false);

  await markXProfilePromptHandled('dora');
  expect(await asyncStorage.getItem('@nuvra/profile-setup/x-prompt-handled:v1:dora')).toBe('1');
  // Forgets the writes for ben and dora, so that the check below speaks of the blank id only.
  setItem.mockClear();
  await markXProfilePromptHandled(' ');
  expect(setItem).not.toHaveBeenCalled();
  expect(await hasHandledXProfilePrompt(' ')).toBe(false);

  jest.spyOn(asyncStorage, 'getItem').mockRejectedValueOnce(new Error('The disk is busy'));
  // Written straight to the storage, so the set knows nothing of emil and the first question has
  // to read.
  await asyncStorage.setItem('@nuvra/profile-setup/x-prompt-handled:v1:emil', '1');
  expect(await hasHandledXProfilePrompt('emil')).toBe(false);
  // A failed read counts as no answer but isn't remembered as one, so asking again reads again and
  // finds the "1".
  expect(await hasHandledXProfilePrompt('emil')).toBe(true);
});

const MARKETS = '/(tabs)/prediction';
// The query is cut off before a path is compared with the unwanted ones, so `/email-login?again=1`
// is refused like `/email-login`. Of a repeated parameter the first value counts, and blanks
// around a path are dropped.
test.each([
  ['/prediction/a?outcome=1', '/prediction/a?outcome=1'],
  [' /home ', '/home'],
  [['/home', '/sports'], '/home'],
  [undefined, MARKETS],
  ['home', MARKETS],
  ['//x', MARKETS],
  ['/a\\b', MARKETS],
  ['/go?to=https://x.example', MARKETS],
  ['/email-login', MARKETS],
  ['/email-login?again=1', MARKETS],
  ['/seedphrase', MARKETS],
  ['/profile-setup?returnTo=/home', MARKETS],
  ['/input-action/prediction-buy/prediction-buy-old', MARKETS],
  ['/transfer-action?flow=deposit', MARKETS],
])('from the profile screen, %s leads to %s', (returnTo, path) => {
  expect(sanitizeProfileSetupReturnTo(returnTo)).toBe(path);
  // `String` turns undefined and lists into odd paths, which doesn't matter here: only the default
  // of `showX` is checked.
  expect(buildProfileSetupHref(String(returnTo)).params.showX).toBe('true');
});

test('the profile step opens its screen once, and ends only when nothing is missing any more', () => {
  const [at, away] = [{ path: '/profile-setup' }, { path: '/prediction' }];
  const started = { isOpened: true, isReached: false };
  const reached = { isOpened: true, isReached: true };
  // With nothing opened or reached, a mode of "none" ends the step at once, without showing the
  // screen.
  const none = { isOpened: false, isReached: false };
  const free = { isBlocked: false, mode: 'social' } as const;
  expect(getProfileMove(none, { ...away, ...free })).toBe('open');
  expect(getProfileMove(none, { ...away, ...free, isBlocked: true })).toBeNull();
  expect(getProfileMove(none, { ...away, ...free, mode: null })).toBeNull();
  expect(getProfileMove(none, { ...away, ...free, mode: 'none' })).toBe('end');
  // The new screen has not landed yet.
  expect(getProfileMove(started, { ...away, ...free })).toBeNull();
  // Opened but not reached: even "none" must wait, or the step would end while the screen is still
  // on its way.
  expect(getProfileMove(started, { ...away, ...free, mode: 'none' })).toBeNull();
  // Arrival is noted even while something else has the screen, because the path is looked at
  // before `isBlocked`.
  expect(getProfileMove(started, { ...at, ...free, isBlocked: true })).toBe('reach');
  expect(getProfileMove(reached, { ...at, ...free, mode: 'none' })).toBeNull();
  // Whoever left with something still missing is neither led back nor finished; the step stays as
  // it is until the mode becomes "none".
  expect(getProfileMove(reached, { ...away, ...free })).toBeNull();
  expect(getProfileMove(reached, { ...away, ...free, mode: 'none' })).toBe('end');
});
