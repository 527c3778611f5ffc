import { profileOf } from '@sandbox/world/people/profiles.ts';
import { startFastClock } from '@test/clock';
import { renderApp } from '@test/renderApp';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useAuthStore } from '@/core/auth/authStore';
import { confirmRemoval } from '@/platform/alerts';
import { letWindowOpen } from '@/platform/openedWindow.fixture';
import { renderSettled } from '@/ui/controls/renderSettled';
import * as languages from '@/ui/language';
import { ChangeAvatarSheet } from './avatar/ChangeAvatarSheet';
import { ProfileAvatarSheet } from './avatar/ProfileAvatarSheet';
import { closeThenRun } from './closeThenRun';
import { DeleteAccountSheet } from './DeleteAccountSheet';
import { LanguagePickerScreenContent } from './language/LanguagePicker';
import { useTelegramLink } from './links/useTelegramLink';
import { UsernameSheet } from './username/UsernameSheet';

jest.mock('@/platform/alerts', () => ({ confirmRemoval: jest.fn() }));
afterEach(() => jest.restoreAllMocks());

const press = (testID: string) => act(async () => void fireEvent.click(screen.getByTestId(testID)));

test('coins that could not be loaded can be asked for again', async () => {
  startFastClock();
  const { sandbox } = await startTestApp();
  sandbox.faults.add({ kind: 'error', path: /listedTokens/, times: Number.POSITIVE_INFINITY });
  sandbox.faults.add({ kind: 'error', path: /robinhood/, times: Number.POSITIVE_INFINITY });
  await renderApp(<ChangeAvatarSheet onSelectAvatar={async () => true} onClose={jest.fn()} />);
  const retry = await screen.findByRole('button', { name: 'Try again' }, { timeout: 10_000 });
  expect(screen.queryByText(/still on their way/)).toBeNull();
  sandbox.faults.clear();
  fireEvent.click(retry);
  expect(await screen.findByTestId('avatar.token.SOL')).toBeVisible();
});

test('whoever has no picture sees their initial in its place', async () => {
  await startTestApp();
  await renderApp(<ProfileAvatarSheet onClose={jest.fn()} />);
  expect(screen.getByTestId('avatar.preview')).toHaveTextContent(/^A$/);
});

test('support is asked to delete an account only after a yes', async () => {
  const calls: string[] = [];
  await renderSettled(
    <DeleteAccountSheet onClose={() => calls.push('close')} onDelete={async () => calls.push('ask')} />,
  );
  jest.mocked(confirmRemoval).mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  await press('deleteAccount.ask');
  expect(calls).toEqual([]);
  await press('deleteAccount.ask');
  expect(calls).toEqual(['close', 'ask']);
});

test('a sheet that can’t close still does what was confirmed', async () => {
  const run = jest.fn(async () => undefined);
  await expect(closeThenRun(() => Promise.reject(new Error('stuck')), run)).rejects.toThrow('stuck');
  expect(run).toHaveBeenCalled();
});

test('one language is chosen at a time, and a failure stays to be tried again', async () => {
  let fail = (_error: Error) => {};
  const set = jest.spyOn(languages, 'setAppLanguage').mockImplementationOnce(
    () =>
      new Promise((_resolve, reject) => {
        fail = reject;
      }),
  );
  const close = jest.fn();
  await renderSettled(<LanguagePickerScreenContent onClose={close} />);
  expect(screen.getByRole('radio', { name: 'English' })).toBeChecked();
  await press('language-picker.option.fr');
  await press('language-picker.option.es');
  expect(set.mock.calls).toEqual([['fr']]);
  await act(async () => fail(new Error('no table')));
  expect(screen.getByRole('alert')).toHaveTextContent('Could not change language');
  expect(close).not.toHaveBeenCalled();
  await press('language-picker.option.en');
  expect(close).toHaveBeenCalledTimes(1);
});

test('the word on a name is about the name in the field, and a refused one stays', async () => {
  const { sandbox, person } = await startTestApp();
  const close = jest.fn();
  await renderApp(<UsernameSheet onClose={close} />);
  const type = (value: string) =>
    fireEvent.change(screen.getByTestId('username.field'), { target: { value } });
  const status = () => screen.getByTestId('username.status').textContent;

  sandbox.faults.add({ kind: 'late', path: '/api/check-username', delayMs: 300, times: 1 });
  const asked = jest.spyOn(sandbox.app, 'fetch');
  for (const name of ['may', 'maya']) type(name);
  await waitFor(() => expect(asked).toHaveBeenCalled());
  type('ada_new');
  await waitFor(() => expect(status()).toBe('This name is free'));

  sandbox.faults.add({ kind: 'error', path: '/api/user', method: 'POST', status: 409, times: 2 });
  await press('username.save');
  await screen.findByTestId('username.error');
  expect(close).not.toHaveBeenCalled();
  sandbox.faults.clear();
  await press('username.save');
  await waitFor(() => expect(close).toHaveBeenCalled());
  expect(profileOf(sandbox, person).userName).toBe('ada_new');
});

test('the profile is asked for when somebody comes back from Telegram', async () => {
  const { sandbox } = await startTestApp();
  const { result } = await renderAppHook(() => useTelegramLink());
  const comeBack = () => act(async () => void document.dispatchEvent(new Event('visibilitychange')));
  const telegram = () => useAuthStore.getState().user?.telegram;

  const { open, opened } = letWindowOpen();
  open.mockReturnValueOnce(null);
  await act(() => expect(result.current.linkTelegram()).rejects.toThrow('Telegram could not be connected'));
  expect(result.current.isLinking).toBe(false);

  await act(() => {
    const linking = result.current.linkTelegram();
    // A browser opens none in answer to what the server says.
    expect(open).toHaveBeenCalledTimes(2);
    return linking;
  });
  await comeBack();
  expect(telegram()).toBeFalsy();
  await sandbox.app.request(opened.location.href, { method: 'POST' });
  await comeBack();
  await waitFor(() => expect(telegram()).toEqual({ username: 'ada' }));
});
