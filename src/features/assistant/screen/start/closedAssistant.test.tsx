import { renderApp } from '@test/renderApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { AskNuvraScreen } from '../AskNuvraScreen';

test('whoever has signed out finds the way in', async () => {
  const { pathname } = await renderApp(<AskNuvraScreen />, { user: 'signed-out', path: '/ask' });
  expect(await screen.findByText('Sign in to ask Nuvra')).toBeVisible();
  fireEvent.click(screen.getByTestId('ask-nuvra.gate.primary'));
  await waitFor(() => expect(pathname()).not.toBe('/ask'));
});
