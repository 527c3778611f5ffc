import { mint } from '@sandbox/world/chains/ledger.ts';
import { type ChainName, tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { alterAnswers } from '@test/alterAnswers';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp, type TestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { useConvertRouteStore } from '@/features/transfers/convert/convertRouteStore';
import { BLOCKED_REASON_LABEL, toAssetRowProps } from './assetRowProps';
import { PATIENT, usePortfolioVisit, visit } from './portfolioVisit.fixture';

jest.setTimeout(30_000);

let app: TestApp;
beforeEach(async () => {
  startFastClock();
  app = await startTestApp();
});

/** Dollars, as stablecoins of six decimals. */
function payIn(chain: ChainName, symbol: string, dollars: number) {
  const { asset } = tokenBySymbol(chain, symbol);
  mint(app.sandbox, chain, app.person.evm, asset, BigInt(dollars) * 1_000_000n);
}

test('a token that lands between two visits is told once, to its owner, until it is dismissed', async () => {
  const first = await visit();
  expect(first.landed()).toEqual([]);
  first.unmount();

  payIn('base', 'USDC', 25);
  const second = await visit();
  expect(second.landed()).toEqual([['base', 'USDC', 25]]);
  second.unmount();
  const third = await visit();
  expect(third.landed()).toEqual([]);

  payIn('base', 'USDC', 5);
  third.unmount();
  const fourth = await visit();
  expect(fourth.landed()).toEqual([['base', 'USDC', 5]]);
  const [arrival] = fourth.result.current.arrivals;
  act(() => arrival && fourth.result.current.dismiss(arrival.asset));
  expect(fourth.landed()).toEqual([]);

  // The screen stays where it is while somebody else signs in.
  await fourth.signOut();
  await fourth.signIn('bob@example.com');
  await waitFor(() => expect(fourth.result.current.isReady).toBe(true), PATIENT);
  expect(fourth.landed()).toEqual([]);
});

test('a chain that the backend can’t reach for once loses nothing, and brings nothing afterwards', async () => {
  const first = await visit();
  first.unmount();
  const send = globalThis.fetch;
  alterAnswers(/v2\/portfolio/, ({ snapshots, ...rest }) => ({
    ...rest,
    snapshots: snapshots.filter(({ chain }: { chain: string }) => chain !== 'base'),
  }));
  const second = await visit();
  const held = ({ result }: typeof first) => result.current.ready.map(({ assetKey }) => assetKey).sort();
  expect(held(second)).toEqual(held(first));
  second.unmount();
  globalThis.fetch = send;
  expect((await visit()).landed()).toEqual([]);
});

test('the wallet without spam; a coin without a price is not taken for worthless', async () => {
  const { unmount, result } = await visit();
  const { ready, blocked, readyTotalUsd } = result.current;
  const symbols = [...ready, ...blocked.map(({ asset }) => asset)].map(({ symbol }) => symbol);
  expect(symbols).toContain('SEED');
  expect(symbols).not.toContain('GIFT');
  expect(symbols).not.toContain('OLDC');
  const pol = ready.find(({ symbol }) => symbol === 'POL');
  expect(pol).toMatchObject({ chainID: 'polygon', valueUsd: undefined });
  expect(readyTotalUsd).toBeGreaterThan(0);

  const [first] = ready;
  if (!first) throw new Error('The person holds nothing');
  act(() => useConvertRouteStore.getState().markBlocked(first.assetKey, 'unsupported-route'));
  expect(result.current.blocked[0]).toEqual({ asset: first, reason: 'unsupported-route' });
  act(() => useConvertRouteStore.getState().unblock(first.assetKey));
  expect(result.current.ready[0]).toEqual(first);
  unmount();
});

test('a chain that could not be read is not empty: nothing lands because it can be read again', async () => {
  const repair = app.sandbox.faults.add({
    kind: 'error',
    path: '/rpc/polygon',
    status: 500,
    times: Infinity,
  });
  const first = await renderAppHook(usePortfolioVisit);
  await waitFor(() => expect(first.result.current.hasEachSourceTried).toBe(true), PATIENT);
  expect(first.result.current.isReady).toBe(false);
  first.unmount();

  repair();
  const second = await visit();
  expect(second.result.current.ready.some(({ chainID }) => chainID === 'polygon')).toBe(true);
  expect(second.landed()).toEqual([]);
});

test('a row always tells the amount, and what it is worth only while balances show', async () => {
  const { result } = await visit();
  const pol = result.current.ready.find(({ symbol }) => symbol === 'POL');
  if (!pol) throw new Error('The person has no POL');
  const speck = { ...pol, uiAmount: 0.00005, valueUsd: 12.3 };
  expect(toAssetRowProps(speck, false)).toMatchObject({ detail: '<0.0001 POL · Polygon', value: '≈ $12.30' });
  expect(toAssetRowProps(pol, false).value).toBe('—');
  expect(toAssetRowProps(pol, true).value).toBe('••••');
  expect(BLOCKED_REASON_LABEL['below-minimum']).toBe('Below $1 minimum');
});
