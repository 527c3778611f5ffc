import { linkTestAccounts } from '@sandbox/testing/linkTestAccounts.ts';
import { alterAnswers } from '@test/alterAnswers';
import { startFastClock } from '@test/clock';
import { linkAccounts } from '@test/linkedAccounts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { formatUsd } from '@/core/figures';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { Read } from '@/core/query/readState';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { useGlobalDockValue } from '@/features/dock/useGlobalDockValue';
import type { PositionPriceEntry } from '@/features/positions/prices/positionPrices';
import { getPortfolioDataStatus } from './portfolioDataStatus';
import { getPortfolioTotals, sumCash } from './portfolioTotals';
import { useLinkedPredictionAccountsBalance } from './useLinkedPredictionAccountsBalance';
import { usePortfolioCash } from './usePortfolioCash';

const loaded = { data: 1, isError: false };
const old = { data: 1, isError: true };
const awaited = { data: undefined, isError: false };
const failed = { data: undefined, isError: true };
const nowhereToAsk = { ...failed, isEnabled: false };

test.each<[Read[], string]>([
  [[], 'ready'],
  [[loaded, nowhereToAsk], 'ready'],
  [[loaded, old], 'stale'],
  [[loaded, awaited], 'loading'],
  [[old, awaited], 'loading'],
  [[loaded, awaited, failed], 'unavailable'],
])('reads %j make a figure %s', (reads, status) => {
  expect(getPortfolioDataStatus(reads)).toBe(status);
});

test('cash is known once every account has been read', () => {
  const read = (data: number | undefined, isError = false) => ({ data, isError });
  expect(sumCash([read(10.1), read(0.2)])).toEqual({ cash: 10.3, status: 'ready' });
  expect(sumCash([read(10)], true)).toEqual({ cash: 10, status: 'partial' });
  expect(sumCash([read(1.008)])).toEqual({ cash: 1, status: 'ready' });
  expect(sumCash([read(10), read(5, true)]).status).toBe('stale');
  expect(sumCash([read(10), read(undefined)]).status).toBe('loading');
  expect(sumCash([read(10), read(undefined, true)]).status).toBe('unavailable');
});

test('the total is cash and what the listed positions are worth, to the cent', () => {
  const position = (fields: Partial<PredictionPosition>) =>
    ({
      status: 'open',
      size: 10,
      curPrice: 0.5,
      potentialPayout: 5,
      stake: 4,
      ...fields,
    }) as PredictionPosition;
  const entry = (bestBid: string): PositionPriceEntry => ({ assetId: '', bestBid, bestAsk: '' });
  const prices = new Map([
    ['live', entry('0.60333')],
    ['decided', entry('0.97')],
  ]);
  const positions = [
    position({ tokenId: 'live' }),
    position({ tokenId: 'quiet' }),
    position({ id: 'decided', tokenId: 'decided', status: 'resolved', curPrice: 1, potentialPayout: 10 }),
    position({ size: undefined, curPrice: undefined, valueUnavailable: true }),
  ];
  const cash = { cash: 100.01, status: 'ready', inOrders: 0 } as const;
  const totals = (reads: Read[], given = cash as Parameters<typeof getPortfolioTotals>[0]['cash']) =>
    getPortfolioTotals({ cash: given, positions, prices, status: getPortfolioDataStatus(reads) });
  // The worth of the last one is not known.
  expect(totals([loaded])).toEqual({ inPlay: 21.03, totalValue: 121.04, totalValueStatus: 'partial' });
  expect(totals([loaded], { ...cash, cash: 60.01, inOrders: 40 })).toMatchObject({
    inPlay: 61.03,
    totalValue: 121.04,
  });
  // What is being collected is still the person's, and no longer in play.
  expect(
    getPortfolioTotals({ cash, positions, collecting: ['decided'], prices, status: 'ready' }),
  ).toMatchObject({ inPlay: 11.03, totalValue: 121.04 });
  expect(totals([old])).toMatchObject({ totalValue: 121.04, totalValueStatus: 'stale' });
  // A part of the positions is no figure.
  expect(totals([loaded, awaited])).toMatchObject({ inPlay: undefined, totalValueStatus: 'loading' });
  expect(totals([loaded], { cash: 0, status: 'unavailable', inOrders: undefined })).toMatchObject({
    inPlay: undefined,
    totalValueStatus: 'unavailable',
  });
  expect(totals([failed], { ...cash, status: 'loading' }).totalValueStatus).toBe('unavailable');
});

const renderCash = (selection: string) =>
  renderAppHook(
    (shown: string) => ({ ...usePortfolioCash(shown), dock: useGlobalDockValue(true)?.balanceLabel }),
    { initialProps: selection },
  );

test('each account shows the figure of its dock, and "All accounts" adds them', async () => {
  const app = await startTestApp();
  const accounts = await linkAccounts(app);
  const { result, rerender, firstResult } = await renderCash('all');
  expect(firstResult.status).toBe('loading');
  await waitFor(() => expect(result.current.status).toBe('ready'));
  const all = result.current.cash;

  rerender('mpc');
  const managed = result.current.cash;
  expect(formatUsd(managed)).toBe(result.current.dock);
  expect(all).toBeCloseTo(managed + 165, 2);

  const { accounts: listed, selectTradingAccount } = useLinkedPredictionAccountStore.getState();
  act(() => selectTradingAccount(listed[0] as (typeof listed)[number]));
  rerender(accounts[0].accountId);
  await waitFor(() => expect(result.current).toMatchObject({ cash: 120, status: 'ready', dock: '$120.00' }));
  expect(result.current.cashBySelection).toEqual({
    all,
    mpc: managed,
    [accounts[0].accountId]: 120,
    [accounts[1].accountId]: 45,
  });
  rerender('unlinked');
  expect(result.current.cash).toBe(all);
});

test('the linked accounts’ cash is also told by account and as a sum', async () => {
  const app = await startTestApp();
  const [first, second] = await linkAccounts(app);
  const { result } = await renderAppHook(() => useLinkedPredictionAccountsBalance());
  await waitFor(() => expect(result.current.isLoaded).toBe(true));
  expect(result.current).toMatchObject({
    balances: { [first.accountId]: 120, [second.accountId]: 45 },
    balance: 165,
    hasBalance: true,
    isLoading: false,
    isError: false,
  });
});

test('a pocket that the answer leaves out holds nothing back', async () => {
  await startTestApp();
  alterAnswers(/predictions\/cash$/, (cash) => ({ ...cash, pockets: cash.pockets.slice(0, 1) }));
  const { result } = await renderAppHook(() => usePortfolioCash('mpc', { hasPolymarket: false }));
  await waitFor(() => expect(result.current).toMatchObject({ status: 'ready', inOrders: 0 }));
});

test('what is pending is no cash yet, but it is there', async () => {
  await startTestApp();
  alterAnswers(/predictions\/cash$/, (cash) => ({ ...cash, availableTotalUsd: '85', pendingTotalUsd: '30' }));
  const { result } = await renderAppHook(() => usePortfolioCash('mpc'));
  await waitFor(() => expect(result.current).toMatchObject({ cash: 85, inOrders: 30 }));
});

test('a balance that nobody could read is no amount, and an old one says so', async () => {
  startFastClock();
  const app = await startTestApp();
  await linkAccounts(app);
  const isDown = { kind: 'error', path: /rpc\/polygon/, times: Number.POSITIVE_INFINITY } as const;
  const mend = app.sandbox.faults.add(isDown);
  const { result, rerender } = await renderCash('all');
  await waitFor(() => expect(result.current.status).toBe('unavailable'));
  expect(result.current.cashBySelection.all).toBeUndefined();
  rerender('mpc');
  expect(result.current.status).toBe('ready');

  mend();
  rerender('all');
  await act(() => result.current.refetch());
  await waitFor(() => expect(result.current.status).toBe('ready'));
  const { cash } = result.current;
  app.sandbox.faults.add({ kind: 'error', path: /predictions\/cash$/, times: 9 });
  await act(() => result.current.refetch());
  await waitFor(() => expect(result.current).toMatchObject({ cash, status: 'stale' }));
});

test('the cash of "All accounts" is unknown until the linked accounts are listed', async () => {
  startFastClock();
  const { sandbox, person } = await startTestApp();
  linkTestAccounts(sandbox, person.id);
  const isDown = { kind: 'error', path: /linked-accounts$/, times: Number.POSITIVE_INFINITY } as const;
  const mend = sandbox.faults.add(isDown);
  const known = new Set<number>();
  const { result } = await renderAppHook(() => {
    const all = usePortfolioCash('all');
    if (all.status === 'ready') known.add(all.cash);
    return all;
  });
  await waitFor(() => expect(result.current.status).toBe('unavailable'));
  const { mpc: managed = Number.NaN } = result.current.cashBySelection;
  mend();
  await act(() => result.current.refetch());
  await waitFor(() => expect(result.current.status).toBe('ready'));
  expect([...known]).toEqual([managed + 165]);
});

test('people without linked accounts see their cash at once after a restart', async () => {
  const { sandbox } = await startTestApp();
  const { accounts, setAccounts, reset } = useLinkedPredictionAccountStore.getState();
  setAccounts('1', accounts);
  const { hadNone } = useLinkedPredictionAccountStore.getState();
  reset();
  useLinkedPredictionAccountStore.setState({ hadNone });
  sandbox.faults.add({ kind: 'error', path: /linked-accounts$/, times: Number.POSITIVE_INFINITY });
  const { result } = await renderCash('all');
  await waitFor(() => expect(result.current.status).toBe('ready'));
});
