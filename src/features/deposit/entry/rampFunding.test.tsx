import { type DepositMishap, deposits, steerDeposits } from '@sandbox/world/money/depositIntents.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useAuthStore } from '@/core/auth/authStore';
import { queryClient } from '@/core/query';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { fundingDepositKeys } from '../fundingDepositKeys';
import { LocalCurrencyOption } from './chooser/LocalCurrencyOption';
import { usePredictionRampFundingModalStore } from './predictionRampFundingModalStore';

const INTENTS = '/api/v1/funding/deposit-intents';

const payloads = () => [...usePredictionRampFundingModalStore.getState().payloads];
const option = () => screen.getByTestId('predict-funding.entry.ramp');

async function openOption(offered?: object) {
  const app = await startTestApp();
  const { sandbox, person } = app;
  if (offered) {
    const path = '/api/v1/funding/deposit-options';
    sandbox.faults.add({ kind: 'error', path, status: 200, body: offered, times: Number.POSITIVE_INFINITY });
  }
  const { pathname } = await renderApp(<LocalCurrencyOption />);
  const key = fundingDepositKeys.options(person.id);
  await waitFor(() => expect(queryClient.getQueryData(key)).toBeDefined());
  return { app, pathname, created: () => deposits(sandbox).intents.size };
}

test('a card pays into the person’s own Cash, and one press makes one intent', async () => {
  const { app, pathname, created } = await openOption();
  app.sandbox.faults.add({ kind: 'late', path: INTENTS, delayMs: 200 });
  fireEvent.click(option());
  // At once: on a busy machine the answer may be here after any wait.
  expect(option()).toHaveTextContent('Preparing…');
  expect(option()).toHaveAttribute('aria-busy', 'true');
  fireEvent.click(option());

  await waitFor(() =>
    expect(pathname()).toMatch(/^\/funding\/predict-cash\/predict-cash-[\da-z]+-[\da-z]+$/),
  );
  const { id, venue } = app.person;
  const route = { purpose: 'fiat_checkout', provider: 'polymarket-bridge', originAddressFamily: 'svm' };
  expect(payloads()).toEqual([
    [
      pathname().split('/').at(-1),
      { fundingIntent: expect.objectContaining({ userId: id, destinationAddress: venue, ...route }) },
    ],
  ]);
  expect(created()).toBe(1);
});

test.each<DepositMishap>(['other-person', 'other-network', 'other-destination', 'malformed-address'])(
  'an intent with the mishap "%s" is never paid into',
  async (mishap) => {
    const { app, pathname } = await openOption();
    steerDeposits(app.sandbox, mishap);
    fireEvent.click(option());
    await screen.findByText('The exact Solana USDC funding route could not be verified.');
    expect([pathname(), payloads()]).toEqual(['/', []]);
  },
);

test('no other network takes the place of the one that is not offered', async () => {
  const { created } = await openOption({ options: [] });
  fireEvent.click(option());
  await screen.findByText('Solana USDC funding is unavailable right now. No other network was selected.');
  expect(created()).toBe(0);
});

test.each([
  ['no account', { polymarketProxyAddress: undefined }],
  ['an old Safe', { polymarketWalletType: 'safe' }],
])('somebody with %s is led through the trading setup first', async (_what, profile) => {
  const { created } = await openOption();
  const { user, setUser } = useAuthStore.getState();
  act(() => setUser(user && { ...user, ...profile }));
  fireEvent.click(option());
  await waitFor(() =>
    expect(useSheetPayloadStore.getState().openSheets.has(SHEET_IDS.TRADING_SETUP)).toBe(true),
  );
  expect(created()).toBe(0);
});

test('the next person’s card does not pay into the last one’s Cash', async () => {
  const { app, pathname, created } = await openOption();
  // The answer comes only when the next person is there, however long that takes.
  const arrival = Promise.withResolvers<void>();
  const { fetch: send } = app.sandbox;
  jest.spyOn(app.sandbox, 'fetch').mockImplementation(async (request) => {
    const response = await send(request);
    if (request instanceof Request && request.url.endsWith(INTENTS)) await arrival.promise;
    return response;
  });
  fireEvent.click(option());
  await waitFor(() => expect(created()).toBe(1));
  await act(() => app.signOut());
  await act(() => app.signIn('ben@example.com'));
  arrival.resolve();
  await act(() => new Promise((resolve) => setTimeout(resolve, 100)));
  expect([pathname(), payloads()]).toEqual(['/', []]);
});
