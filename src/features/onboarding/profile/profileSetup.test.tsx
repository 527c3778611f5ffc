import { renderApp } from '@test/renderApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { ProfileSetupContent } from './ProfileSetupContent';
import type { ProfileSetupRuntime } from './profileSetupRuntime';

test('a name that could not be checked is not called taken, and can be claimed', async () => {
  const updateUsername = jest.fn(async () => true);
  const runtime: ProfileSetupRuntime = {
    user: { id: 1 },
    checkUsername: () => Promise.reject(new Error('Network request failed')),
    updateUsername,
    linkX: async () => null,
    isLinkingX: false,
    markXPromptHandled: async () => undefined,
    finish: jest.fn(),
    track: jest.fn(),
  };
  await renderApp(<ProfileSetupContent showXPrompt={false} referralEntry={null} runtime={runtime} />);
  fireEvent.change(screen.getByTestId('profileSetup.username'), { target: { value: 'ada' } });
  await screen.findByText('This could not be checked just now.');
  expect(screen.queryByText('This name is not available')).toBeNull();
  fireEvent.click(screen.getByTestId('profileSetup.claim'));
  await waitFor(() => expect(updateUsername).toHaveBeenCalledWith('ada'));
});

test('X that was linked although the answer was lost reads as connected, and leads on', async () => {
  const finish = jest.fn();
  const markXPromptHandled = jest.fn(async () => undefined);
  const content = (x: object | null) => {
    const runtime: ProfileSetupRuntime = {
      user: { id: 1, userName: 'ada', x },
      checkUsername: async () => true,
      updateUsername: async () => true,
      linkX: () => Promise.reject(new Error('Network request failed')),
      isLinkingX: false,
      markXPromptHandled,
      finish,
      track: jest.fn(),
    };
    return <ProfileSetupContent showXPrompt referralEntry={null} runtime={runtime} />;
  };
  const { rerender } = await renderApp(content(null));
  fireEvent.click(screen.getByTestId('profileSetup.connectX'));
  await waitFor(() =>
    expect(screen.getByTestId('profileSetup.message')).toHaveTextContent("We couldn't connect X."),
  );
  rerender(content({ id: 'x-1', name: 'Ada', username: 'ada' }));
  expect(screen.queryByTestId('profileSetup.message')).toBeNull();
  expect(screen.getByTestId('profileSetup.connected')).toHaveTextContent('@ada');
  fireEvent.click(screen.getByTestId('profileSetup.continue'));
  await waitFor(() => expect(finish).toHaveBeenCalledTimes(1));
  expect(markXPromptHandled).not.toHaveBeenCalled();
});
