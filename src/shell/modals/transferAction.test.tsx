import { startFastClock } from '@test/clock';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { router } from 'expo-router';
import { Hip4EventScreen } from '@/features/hip4/event/Hip4EventScreen';
import { PredictionPositionsScreen } from '@/features/portfolio/PredictionPositionsScreen';
import { TransferActionRoute } from './TransferActionRoute';

const SLOW = { timeout: 20_000 };
const openRoute = (query: string) =>
  renderApp(<TransferActionRoute />, { path: `/transfer-action?${query}`, route: 'transfer-action' });
const part = (name: string) => screen.getByTestId(`predict-funding.entry.${name}`);

test('the chooser tells the cash and leads on, with the sheets above it', async () => {
  const { pathname } = await openRoute('flow=predict-funding');
  await waitFor(
    () => expect(part('intro')).toHaveTextContent(/^Add to Cash · \$\d+\.\d\d available now\. New funds/),
    SLOW,
  );
  expect(part('ramp')).toHaveTextContent('Pay with local currency');

  fireEvent.click(part('deposit-crypto'));
  await waitFor(() => expect(pathname()).toBe('/funding/deposit'));
  act(() => router.back());
  await waitFor(() => expect(pathname()).toBe('/transfer-action'));

  fireEvent.click(part('move-between-accounts'));
  await screen.findByTestId('accountTransfer', undefined, SLOW);
  expect(screen.getByTestId('transferAction')).toHaveAttribute('inert');
  expect(screen.getByTestId('app.screens')).not.toHaveAttribute('inert');
});

test('cash that can’t be read is no $0.00', async () => {
  startFastClock();
  const { sandbox } = await startTestApp();
  const isDown = { kind: 'error', status: 500, times: Number.POSITIVE_INFINITY } as const;
  sandbox.faults.add({ ...isDown, path: /rpc\/polygon/ });
  await openRoute('flow=predict-funding');
  for (let reading = 0; reading < 10; reading += 1) {
    expect(part('intro')).toHaveTextContent(/^Add to Cash\. New funds are available after settlement\.$/);
    await new Promise((resolve) => setTimeout(resolve, 1000));
  }
});

test('a plain withdrawal begins with a choice, and comes back to it from the bank', async () => {
  const { pathname } = await openRoute('flow=prediction-withdraw&platform=polymarket');
  const entry = (name: string) => screen.getByTestId(`withdraw.entry.${name}`);
  await waitFor(
    () =>
      expect(entry('intro')).toHaveTextContent(
        /^From Cash · \$\d+\.\d\d available\. You always type dollars\.$/,
      ),
    SLOW,
  );
  fireEvent.click(entry('cash-out-crypto'));
  await screen.findByTestId('cashout.amount', undefined, SLOW);
  fireEvent.click(screen.getByTestId('transfer.header.back'));
  fireEvent.click(entry('send-crypto'));
  await waitFor(() => expect(pathname()).toBe('/send'));
});

test.each([
  ['flow=prediction-withdraw&destinationChainId=137', 'withdraw.form'],
  ['flow=prediction-withdraw&platform=hyperliquid', 'withdraw.form'],
  ['flow=prediction-withdraw&mode=moveToDeposit', 'moveToDeposit'],
  ['flow=prediction-deposit&platform=hyperliquid', 'venueDeposit.form'],
])('the link "%s" opens %s at once, and puts no words into the app’s mouth', async (query, sheet) => {
  const words = ['sourceLabel', 'targetLabel', 'destinationLabel', 'notice'].map((name) => `${name}=Eve`);
  await openRoute([query, ...words].join('&'));
  expect(await screen.findByTestId(sheet, undefined, SLOW)).toBeInTheDocument();
  expect(document.body).not.toHaveTextContent('Eve');
});

test.each([
  '',
  'flow=Cash-Out',
  `flow=prediction-deposit&recipientOverride=0x${'e'.repeat(40)}`,
  `flow=prediction-withdraw&mode=moveToDeposit&targetProxyAddress=0x${'e'.repeat(40)}`,
])('the link "%s" leads to no flow', async (query) => {
  await openRoute(query);
  expect(await screen.findByText('This funding flow is not available.')).toBeInTheDocument();
});

describe('the dollars on Hyperliquid', () => {
  const POSITIONS = '/prediction/positions?platform=hyperliquid';
  const watchPushes = () => jest.spyOn(router, 'push').mockReturnValue(undefined);
  afterEach(() => jest.restoreAllMocks());

  test('are found from the page of any of its markets', async () => {
    await renderApp(<Hip4EventScreen />, { path: '/hip4/outcome-301', route: 'hip4/[eventId]' });
    const push = watchPushes();
    fireEvent.click(await screen.findByRole('button', { name: 'Your positions' }, SLOW));
    expect(push).toHaveBeenCalledWith(POSITIONS);
  }, 60_000);

  test('are taken out there', async () => {
    await renderApp(<PredictionPositionsScreen />, { path: POSITIONS });
    const push = watchPushes();
    await screen.findByText('Hyperliquid predictions', undefined, SLOW);
    const [withdraw] = await screen.findAllByTestId('portfolio.cash.withdraw', undefined, SLOW);
    fireEvent.click(withdraw as HTMLElement);
    const params = expect.objectContaining({ flow: 'prediction-withdraw', platform: 'hyperliquid' });
    expect(push).toHaveBeenLastCalledWith({ pathname: '/transfer-action', params });
  }, 60_000);
});
