import { lastCodeFor, readyPerson } from '@sandbox/testing/readyPerson.ts';
import { firstSteps } from '@sandbox/world/people/firstSteps.ts';
import { screen, userEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { useAuthStore } from '@/core/auth/authStore';
import { sandbox } from './outside';
import { isDrawn, launch, press, settle, shown, until } from './phone';

const mockListeners = new Set<(link: string) => void>();
jest.mock('@/platform/links', () => ({
  ...jest.requireActual('@/platform/links'),
  subscribeToLinks(listener: (link: string) => void) {
    mockListeners.add(listener);
    return () => mockListeners.delete(listener);
  },
}));

const OUTCOME = /^prediction\.marketCard\.outcome/;
const LINK = '/prediction/who-will-be-the-next-mayor-of-port-halden';

test('a guest who came by a link presses another price, signs in, takes a name and can buy', async () => {
  firstSteps(sandbox).areDue = true;
  const { email } = readyPerson(sandbox, 'nora@example.com');
  await launch();
  await press('onboarding.continueAsGuest');
  await shown(OUTCOME);
  for (const listener of mockListeners) listener(`nuvra:/${LINK}`);
  router.push(LINK);
  await shown('route:prediction/[slug]');
  await settle();
  router.back();
  await press(OUTCOME);
  await userEvent.paste(await shown('signIn.email'), email);
  await press('signIn.sendCode');
  await shown('signIn.verify');
  sandbox.faults.add({ kind: 'late', path: '/api/auth/me', delayMs: 4000 });
  await userEvent.paste(screen.getByLabelText('Verification code'), lastCodeFor(sandbox, email) ?? '');

  // They press once more before anybody knows that they lack a name.
  await until('the prompt is gone', () => !isDrawn('authPrompt'));
  await press(OUTCOME);
  await shown('prediction.buy');
  await until('their profile is here', () => useAuthStore.getState().user);
  await settle();
  await press('input-action.close');

  await userEvent.paste(await shown('profileSetup.username'), 'nora_n');
  await until('the name is free', () => screen.queryByText('This name is free'));
  await press('profileSetup.claim');
  await shown('prediction-interests');
  await userEvent.press(screen.getByRole('button', { name: 'Skip' }));
  await shown('welcome.invitation-modal');
  await userEvent.press(screen.getByRole('button', { name: 'Not now' }));
  await until('the invitation is gone', () => !isDrawn('welcome.invitation-modal'));

  await press(OUTCOME);
  await shown('prediction.buy');
  await press('number-keyboard.5');
  await until('the order has a price', () => screen.queryByText(/Potential payout/));
  await settle();
  await shown('prediction.buy');
  await press('input-action.close');
  await shown(OUTCOME);
});
