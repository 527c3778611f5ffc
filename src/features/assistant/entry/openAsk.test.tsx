import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { router } from 'expo-router';
import { useDevFeatureFlagStore } from '@/core/sdk/featureFlags';
import { useAskAbout } from './openAsk';
import { buildSportsGameAskParams } from './privateContext';

test('a screen can ask about what it shows while the assistant is on, once for a double tap', async () => {
  const push = jest.spyOn(router, 'push').mockImplementation(() => undefined);
  const { result, rerender } = await renderAppHook(
    (label: string) => useAskAbout(() => buildSportsGameAskParams({ gameId: '7', label })),
    { initialProps: 'Lakers vs Celtics' },
  );
  await waitFor(() => expect(result.current).toBeDefined());
  result.current?.();
  result.current?.();
  const params = { contextKind: 'sports_game', gameId: '7', label: 'Lakers vs Celtics' };
  expect(push.mock.calls).toEqual([[{ pathname: '/ask', params: expect.objectContaining(params) }]]);

  act(() => useDevFeatureFlagStore.getState().setOverride('askNuvra', false));
  expect(result.current).toBeUndefined();
  act(() => useDevFeatureFlagStore.getState().setOverride('askNuvra', undefined));
  rerender('');
  expect(result.current).toBeUndefined();
});
