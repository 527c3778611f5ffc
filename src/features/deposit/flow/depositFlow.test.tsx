import { depositOptionRecords } from '@sandbox/services/funding/depositRecords.ts';
import { fundedPerson, oldSafePerson } from '@sandbox/testing/readyPerson.ts';
import { type DepositMishap, deposits, payInto, steerDeposits } from '@sandbox/world/money/depositIntents.ts';
import { inBackground } from '@test/background';
import { startFastClock } from '@test/clock';
import { allowConsole } from '@test/console';
import { renderApp } from '@test/renderApp';
import { startTestApp, type TestAppOptions } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useAuthStore } from '@/core/auth/authStore';
import { queryClient } from '@/core/query';
import { useMPCStore } from '@/core/wallet/mpcStore';
import { readLastDepositRoute } from '../data/lastDepositRoute';
import { fundingDepositKeys } from '../fundingDepositKeys';
import { DepositFlowScreen } from './DepositFlowScreen';

const INTENTS = /\/deposit-intents$/;

const openTransfer = (options?: TestAppOptions) =>
  renderApp(<DepositFlowScreen />, {
    path: '/funding/deposit?destination=polymarket&method=transfer',
    ...options,
  });
type App = Awaited<ReturnType<typeof openTransfer>>;

const press = async (testId: string) => fireEvent.click(await screen.findByTestId(testId));
/** The card breaks a long address into lines. */
const shownAddress = () => screen.queryByTestId('funding.address.address')?.textContent?.replace(/\s/g, '');
const intentsOf = ({ sandbox, person }: Pick<App, 'sandbox' | 'person'>) =>
  [...deposits(sandbox).intents.values()].filter(({ ownerId }) => ownerId === person.id);
const addressFor = (app: App, networkKey: string) =>
  intentsOf(app).findLast(({ route }) => route.networkKey === networkKey)?.depositAddress;

const optionsState = () =>
  queryClient.getQueryCache().find({ queryKey: fundingDepositKeys.options(useAuthStore.getState().user?.id) })
    ?.state;

async function chooseNetwork(key: string) {
  await press('funding.route.network');
  await press(`funding.network.${key}`);
}

test('starts with USDC on Solana and remembers what was verified', async () => {
  const app = await openTransfer();
  expect(await screen.findByText('Send USDC on Solana')).toBeVisible();
  expect(shownAddress()).toBe(addressFor(app, 'solana-usdc'));
  await chooseNetwork('base-usdc');
  expect(await screen.findByText('Send USDC on Base')).toBeVisible();
  const base = { optionId: 'polymarket-usdc', networkKey: 'base-usdc' };
  expect(await readLastDepositRoute(app.person.id, 'polymarket')).toEqual(base);
});

test.each<[change: string, make: (app: App) => Promise<unknown>, networkKey: string]>([
  ['network', () => chooseNetwork('base-usdc'), 'base-usdc'],
  [
    'token',
    async () => {
      await press('funding.route.token');
      await press('funding.token.polymarket-sol');
    },
    'solana-sol',
  ],
  ['person', ({ signIn }) => signIn('ben@example.com'), 'solana-usdc'],
])('an answer that comes after a change of %s shows nothing', async (_change, make, networkKey) => {
  const { sandbox } = await startTestApp();
  sandbox.faults.add({ kind: 'late', method: 'POST', path: INTENTS, delayMs: 600 });
  const app = await openTransfer();
  await screen.findByTestId('funding.address.requesting');
  await make(app);
  await waitFor(() => expect(shownAddress()).toBe(addressFor(app, networkKey)));
  await act(() => new Promise((resolve) => setTimeout(resolve, 700)));
  expect(shownAddress()).toBe(addressFor(app, networkKey));
  expect(deposits(sandbox).intents.size).toBe(2);
});

test('an exact amount has an address of its own, which goes with the next key', async () => {
  const app = await openTransfer();
  await press('funding.route.token');
  await press('funding.token.polymarket-usdt');
  await chooseNetwork('bsc-usdt');
  const type = (value: string) =>
    fireEvent.change(screen.getByTestId('funding.amount'), { target: { value } });
  type('10.50');
  await press('funding.amount.request');
  expect(await screen.findByText('10.5 USDT must arrive on BNB Smart Chain')).toBeVisible();
  expect(shownAddress()).toBe(addressFor(app, 'bsc-usdt'));

  type('10.5');
  expect(shownAddress()).toBeUndefined();
  // Nor may the next amount be blamed for what went wrong with this one.
  steerDeposits(app.sandbox, 'malformed-address');
  app.sandbox.faults.add({ kind: 'late', method: 'POST', path: INTENTS, delayMs: 300 });
  await press('funding.amount.request');
  type('20');
  await act(() => new Promise((resolve) => setTimeout(resolve, 400)));
  expect(shownAddress()).toBeUndefined();
  expect(screen.queryByTestId('funding.address.error')).toBeNull();
});

test('an address for an exact amount is shown until it has been paid, and the same amount then gets another', async () => {
  const clock = startFastClock();
  const app = await openTransfer();
  const readAgain = () => act(() => queryClient.invalidateQueries({ queryKey: fundingDepositKeys.all }));
  await press('funding.route.token');
  await press('funding.token.polymarket-usdt');
  await chooseNetwork('bsc-usdt');
  fireEvent.change(screen.getByTestId('funding.amount'), { target: { value: '25' } });
  await press('funding.amount.request');
  await screen.findByText(/in one payment.+add it on top/);
  const first = shownAddress() ?? '';

  // The exchange has taken its fee out of the amount.
  payInto(app.sandbox, first, '24.71');
  clock.skip(13_000);
  await readAgain();
  expect(await screen.findByText('Needs attention')).toBeVisible();
  expect(shownAddress()).toBeUndefined();

  await press('funding.amount.request');
  await waitFor(() => expect(shownAddress()).toBeDefined());
  expect(shownAddress()).not.toBe(first);
  payInto(app.sandbox, shownAddress() ?? '', '25');
  await readAgain();
  expect(await screen.findByText('25 USDT on the way')).toBeVisible();
  clock.skip(13_000);
  await readAgain();
  await waitFor(() => expect(app.pathname()).toBe('/'));
});

test('a later reading of the options that fails leaves what was chosen and typed', async () => {
  const { sandbox } = await openTransfer();
  await press('funding.route.token');
  await press('funding.token.polymarket-usdt');
  await chooseNetwork('bsc-usdt');
  fireEvent.change(screen.getByTestId('funding.amount'), { target: { value: '50' } });
  const readAgain = async () => {
    await act(() => queryClient.refetchQueries({ queryKey: fundingDepositKeys.all }));
    // The screen hears of it a moment later.
    await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  };
  const mend = sandbox.faults.add({
    kind: 'error',
    path: /\/deposit-options$/,
    status: 403,
    times: Infinity,
  });
  await readAgain();
  mend();
  await readAgain();
  expect(screen.getByTestId('funding.amount')).toHaveValue('50');
});

test('starts as soon as there is something to choose, and keeps the address if that ends', async () => {
  const { sandbox } = await startTestApp();
  const path = /\/deposit-options$/;
  const empty = () =>
    sandbox.faults.add({ kind: 'error', path, status: 200, body: { options: [] }, times: Infinity });
  const readAgain = () => act(() => queryClient.refetchQueries({ queryKey: fundingDepositKeys.all }));
  const fill = empty();
  const app = await openTransfer();
  await screen.findByTestId('funding.options.none');
  fill();
  await readAgain();
  await waitFor(() => expect(shownAddress()).toBe(addressFor(app, 'solana-usdc')));

  await chooseNetwork('base-usdc');
  await waitFor(() => expect(shownAddress()).toBe(addressFor(app, 'base-usdc')));
  const fillAgain = empty();
  await readAgain();
  fillAgain();
  await readAgain();
  expect(shownAddress()).toBe(addressFor(app, 'base-usdc'));
  expect(intentsOf(app)).toHaveLength(2);
});

test('what the person holds already is offered with its worth', async () => {
  const { pathname } = await renderApp(<DepositFlowScreen />, {
    path: '/funding/deposit?destination=polymarket',
  });
  const wallet = await screen.findByTestId('funding.predict.wallet');
  await waitFor(() => expect(wallet).toHaveTextContent(/\$[\d,]+\.\d\d\+ available/));
  expect(await screen.findByTestId('funding.predict.hyperliquid')).toHaveTextContent('$40.00 available');
  fireEvent.click(wallet);
  await waitFor(() => expect(pathname()).toBe('/transfer-action'));
});

test('Spot is paid into the person’s own wallet, and no other is shown for it', async () => {
  const { person } = await renderApp(<DepositFlowScreen />, {
    path: '/funding/deposit?destination=crypto&method=transfer',
  });
  await waitFor(() => expect(shownAddress()).toBe(person.solana));
  const other = 'So11111111111111111111111111111111111111112';
  const { user, setUser } = useAuthStore.getState();
  // The profile has no say in it.
  act(() => setUser(user && { ...user, solWallet: other }));
  expect(shownAddress()).toBe(person.solana);
  const { wallets, actions } = useMPCStore.getState();
  const { evm, solana } = wallets;
  act(() => actions.setWallets({ evm, solana: solana && { ...solana, address: other } }));
  expect(screen.getByTestId('funding.address.error')).toHaveTextContent(/could not be verified/);
  expect(shownAddress()).toBeUndefined();
});

test.each<DepositMishap>(['other-person', 'other-network', 'other-destination', 'malformed-address'])(
  'an intent with %s brings a message and no address',
  async (mishap) => {
    const { sandbox, person } = await startTestApp();
    steerDeposits(sandbox, mishap);
    await openTransfer();
    expect(await screen.findByTestId('funding.address.error')).toHaveTextContent(/could not be verified/);
    expect(screen.queryByTestId('funding.address')).toBeNull();
    expect(await readLastDepositRoute(person.id, 'polymarket')).toBeNull();

    steerDeposits(sandbox);
    await press('funding.address.retry');
    expect(await screen.findByTestId('funding.address')).toBeVisible();
  },
);

test('lost answers and a retry make one intent', async () => {
  startFastClock();
  const { sandbox } = await startTestApp();
  sandbox.faults.add({ kind: 'lose-answer', method: 'POST', path: INTENTS, times: 2 });
  const app = await openTransfer();
  await press('funding.address.retry');
  await waitFor(() => expect(shownAddress()).toBe(addressFor(app, 'solana-usdc')));
  expect(intentsOf(app)).toHaveLength(1);
});

test.each([
  ['no account', fundedPerson],
  ['an old Safe', oldSafePerson],
])('somebody with %s sets up trading before any address is asked for', async (_what, make) => {
  const started = await startTestApp({ user: 'signed-out', ready: false });
  make(started.sandbox, 'ada@example.com');
  const fault = { kind: 'error', path: /setup\/execute$/, status: 503, times: Infinity } as const;
  const mend = started.sandbox.faults.add(fault);
  await started.signIn();
  const app = await openTransfer();
  await screen.findByTestId('funding.setup');
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  expect(intentsOf(app)).toHaveLength(0);
  mend();
  await press('funding.setup-primary-action');
  await waitFor(() => expect(shownAddress()).toBe(addressFor(app, 'solana-usdc')), { timeout: 10_000 });
});

test('a changed address in a later read leaves the first one on screen, and the deposit is not called failed', async () => {
  allowConsole(/details changed unexpectedly/);
  const app = await openTransfer();
  await screen.findByTestId('funding.address');
  const first = shownAddress();
  steerDeposits(app.sandbox, 'changed-address');
  await press('funding.receipts.check');
  await screen.findByText('Updates are taking longer than usual. You don’t need to send again.');
  expect(shownAddress()).toBe(first);
  expect(screen.getByTestId('funding.status')).toHaveTextContent('Waiting for deposit');
});

test('does not close while somebody chooses what to send next', async () => {
  const clock = startFastClock();
  const app = await openTransfer();
  await screen.findByTestId('funding.address');
  payInto(app.sandbox, shownAddress() ?? '', '25');
  await press('funding.route.token');
  clock.skip(13_000);
  await act(() => queryClient.invalidateQueries({ queryKey: fundingDepositKeys.all }));
  expect(await screen.findByTestId('funding.status')).toHaveTextContent('ArrivedAdded to Cash');
  await act(() => new Promise((resolve) => setTimeout(resolve, 2500)));
  expect(app.pathname()).toBe('/funding/deposit');
});

test('closes once the money is there, and a failed deposit keeps the screen and needs attention', async () => {
  const clock = startFastClock();
  const app = await openTransfer();
  await screen.findByTestId('funding.address');
  const readAgain = () => act(() => queryClient.invalidateQueries({ queryKey: fundingDepositKeys.all }));

  steerDeposits(app.sandbox, 'fails');
  payInto(app.sandbox, shownAddress() ?? '', '5');
  clock.skip(13_000);
  await readAgain();
  expect(await screen.findByText('Needs attention')).toBeVisible();
  expect(app.pathname()).toBe('/funding/deposit');

  steerDeposits(app.sandbox);
  payInto(app.sandbox, shownAddress() ?? '', '25');
  await readAgain();
  expect(await screen.findByText('25 USDC on the way')).toBeVisible();
  clock.skip(13_000);
  await readAgain();
  await waitFor(() => expect(app.pathname()).toBe('/'));
});

test('after an hour away the limits are those of now, and nothing of a begun deposit is lost', async () => {
  const clock = startFastClock();
  const app = await openTransfer();
  const answerAnew = async (status: number, body: object) => {
    const path = /\/deposit-options$/;
    app.sandbox.faults.add({ kind: 'error', path, status, body, times: Infinity });
    await inBackground(() => clock.skip(3_600_000));
  };
  await press('funding.route.token');
  await press('funding.token.polymarket-usdt');
  await chooseNetwork('bsc-usdt');
  fireEvent.change(await screen.findByTestId('funding.amount'), { target: { value: '50' } });
  await press('funding.amount.request');
  await screen.findByTestId('funding.address');
  const address = shownAddress();

  const text = JSON.stringify({ options: depositOptionRecords() });
  await answerAnew(200, JSON.parse(text.replaceAll('"minAmountUsd":"10"', '"minAmountUsd":"45"')));
  expect(await screen.findByText(/Min \$45/)).toBeVisible();
  app.sandbox.faults.clear();
  await answerAnew(403, { error: { code: 'GEOBLOCK', message: 'Trading restricted in your region' } });
  await waitFor(() => expect(optionsState()).toMatchObject({ status: 'error', fetchStatus: 'idle' }));
  expect(screen.getByTestId('funding.amount')).toHaveValue('50');
  expect(shownAddress()).toBe(address);
});

test('the ways to add Cash end where deposits are refused', async () => {
  const { sandbox } = await startTestApp();
  const body = { error: { code: 'GEOBLOCK', message: 'Trading restricted in your region' } };
  const path = /\/deposit-options$/;
  const mend = sandbox.faults.add({ kind: 'error', path, status: 403, body, times: Infinity });
  await renderApp(<DepositFlowScreen />, { path: '/funding/deposit?destination=polymarket' });
  expect(await screen.findByTestId('funding.predict.region-blocked')).toHaveTextContent(
    'Cash isn’t available where you are',
  );
  const crypto = screen.getByTestId('funding.predict.crypto');
  expect(crypto).toHaveAttribute('aria-disabled', 'true');
  expect(crypto).toHaveTextContent('Unavailable');
  expect(screen.queryByTestId('funding.deposit-history')).toBeNull();

  mend();
  await act(() => queryClient.refetchQueries({ queryKey: fundingDepositKeys.all }));
  expect(await screen.findByText('Deposits you send will show up here.')).toBeVisible();
  await press('funding.predict.crypto');
  await screen.findByTestId('funding.address');
  await press('funding.header.back');
  expect(await screen.findByTestId('funding.predict.method-chooser')).toBeVisible();
});
