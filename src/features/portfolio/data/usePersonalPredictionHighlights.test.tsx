import { givePastCalls } from '@sandbox/world/venue/pastCalls.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { useAuthStore } from '@/core/auth/authStore';
import { usePersonalPredictionHighlights } from './usePersonalPredictionHighlights';

const setProfileAddress = (polymarketProxyAddress: string) => {
  const { user } = useAuthStore.getState();
  useAuthStore.setState({ user: user && { ...user, polymarketProxyAddress } });
};

test.each([
  ['the profile', (venue: string) => ` ${venue.replace('0x', '').toUpperCase().padStart(42, '0x')} `, 0],
  ['the account itself, when the profile has no address', () => '0x12', 1],
])('their own best and worst calls are found through %s', async (_, written, setupReads) => {
  const { sandbox, person } = await startTestApp();
  givePastCalls(sandbox, person.id, 12);
  act(() => setProfileAddress(written(person.venue)));
  const requests = jest.spyOn(sandbox, 'fetch');
  const { result } = await renderAppHook(() => usePersonalPredictionHighlights({ limit: 2 }));
  await waitFor(() => expect(result.current.data?.best).toHaveLength(2));
  expect(result.current.data?.worst?.[0]?.realizedPnlUsd).toBeLessThan(0);
  expect(result.current).toMatchObject({ address: person.venue.toLowerCase(), isAddressLoading: false });
  const asked = requests.mock.calls.map(([request]) => (request as Request).url);
  expect(asked.filter((url) => url.includes('setup/status'))).toHaveLength(setupReads);
});

test('a guest has none, and nobody is asked', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const requests = jest.spyOn(sandbox, 'fetch');
  const { result } = await renderAppHook(() => usePersonalPredictionHighlights());
  expect(result.current).toMatchObject({ address: undefined, data: undefined, isAddressLoading: false });
  expect(
    requests.mock.calls.filter(([request]) => /highlights|setup/.test((request as Request).url)),
  ).toEqual([]);
});
