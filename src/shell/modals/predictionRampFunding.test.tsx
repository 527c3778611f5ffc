import { renderApp } from '@test/renderApp';
import { act, waitFor } from '@testing-library/react';
import { router } from 'expo-router';
import { dismissSource } from './PredictionRampFundingRoute';

test('whoever pays in from the portfolio is back there afterwards', async () => {
  const { pathname } = await renderApp(null, { path: '/home' });
  for (const path of ['/transfer-action', '/funding/predict-cash/a'] as const) {
    act(() => router.push(path));
    await waitFor(() => expect(pathname()).toBe(path));
  }
  await act(dismissSource);
  expect(pathname()).toBe('/home');
});
