import type { Sandbox } from '@sandbox/sandbox.ts';
import { PARTLY_RESOLVED_SLUG } from '@sandbox/world/markets/catalogue/standing.ts';
import { needMarket } from '@sandbox/world/markets/marketViews.ts';
import { allEvents, quoteOf, settleMarket } from '@sandbox/world/markets/world.ts';
import { steerLists } from '@sandbox/world/venue/listings.ts';
import { placeOrder } from '@sandbox/world/venue/venueAccount.ts';
import { inBackground } from '@test/background';
import { startFastClock } from '@test/clock';
import { linkAccounts } from '@test/linkedAccounts';
import { renderApp } from '@test/renderApp';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import * as v from 'valibot';
import { MarketResolutions } from '@/core/predictions/discovery/marketDetail';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { useLiveOddsStore } from '@/core/realtime/liveOdds/liveOddsStore';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { usePredictionBuyInputActionStore } from '@/features/trade/predictionBuy';
import { summarizeResolution } from '../summaries/resolutionSummary';
import { isPredictionDetailOutcomeUnavailable } from './eventReading';
import { type PredictionDetail, usePredictionDetail } from './usePredictionDetail';

const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';
const MAYOR = 'who-will-be-the-next-mayor-of-port-halden';
const [ODUYA, CARVALHO] = [`${MAYOR}-maren-oduya`, `${MAYOR}-ines-carvalho`];
const SLOW = { timeout: 15_000 };

function need<Value>(value: Value | undefined): Value {
  if (value === undefined) throw new Error('Missing');
  return value;
}

async function openDetail(slug: string) {
  const { result } = await renderAppHook(() => usePredictionDetail({ slug }));
  await waitFor(() => expect(result.current.loadState).not.toBe('loading'), SLOW);
  return result;
}

const labelled = ({ outcomes }: PredictionDetail, name: string) =>
  need(outcomes.find(({ label }) => label === name));

async function resolutionOf({ event, status }: PredictionDetail) {
  const { id, markets } = need(event);
  const { items } = v.parse(MarketResolutions, await discoveryClient.getMarketResolutions({ eventId: id }));
  return summarizeResolution(items, status, markets.length);
}

const pull = (sandbox: Sandbox, lever: string, values: object) =>
  sandbox.fetch(`http://localhost/sandbox/markets/${lever}`, {
    method: 'POST',
    body: JSON.stringify(values),
  });

/** So long ago that the lists of positions know it. */
function buy(sandbox: Sandbox, holder: string, market: string, side: 0 | 1, shares: number) {
  steerLists(sandbox, { lagMs: 0 });
  const tokenId = needMarket(sandbox, market).tokenIds[side];
  placeOrder(sandbox, holder, { tokenId, side: 'BUY', price: 0.999, shares }, false);
}

function Page({ slug, onDetail }: { slug: string; onDetail(detail: PredictionDetail): unknown }) {
  onDetail(usePredictionDetail({ slug }));
  return null;
}

/** Prices stand still. */
const stoppedClock = () => {
  const at = Date.now();
  return { now: () => at };
};

test('No is selected and bought by its own token, while book and prices stay on Yes', async () => {
  const { sandbox } = await startTestApp(stoppedClock());
  // No is the likelier side here, so it is the first outcome.
  const market = need(allEvents(sandbox).find(({ title }) => title.startsWith('Voting age'))?.markets[0]);
  let detail = {} as PredictionDetail;
  await renderApp(<Page slug={market.slug} onDetail={(latest) => (detail = latest)} />);
  await waitFor(() => expect(detail.orderBook?.tickSize).toBeDefined(), SLOW);
  const [yes, no] = market.tokenIds;
  expect(detail).toMatchObject({
    hasBinaryYesNo: true,
    noTrading: false,
    yesOutcome: { tokenId: yes },
    leadingOutcome: { tokenId: no },
  });

  act(() => detail.setSelectedTokenId(no));
  const { bid, ask } = quoteOf(sandbox, market);
  expect(detail).toMatchObject({
    focusedOutcome: { tokenId: yes },
    orderBookTokenPair: { tokenId: yes, noTokenId: no, activeSide: 'NO' },
    buyPrices: { yes: ask, no: 1 - Number(bid) },
  });

  act(() => detail.openTradeSheet(need(detail.noOutcome), 'NO', { limitPrice: 0.8 }));
  expect([...usePredictionBuyInputActionStore.getState().payloads.values()]).toMatchObject([
    {
      side: 'NO',
      tokenId: no,
      outcome: { label: 'No', tokenId: yes },
      conditionId: market.conditionId,
      initialLimitPrice: 0.8,
      comboSourceId: market.slug,
    },
  ]);
});

test("among several outcomes the book is the chosen one's; a condition id finds the event and chooses", async () => {
  const { sandbox } = await startTestApp({ user: 'guest', ...stoppedClock() });
  const [first, third] = [needMarket(sandbox, ODUYA), needMarket(sandbox, CARVALHO)];
  const detail = await openDetail(third.conditionId);
  expect(detail.current).toMatchObject({
    event: { slug: MAYOR },
    isMultiOutcome: true,
    hasExplicitOutcomeSelection: true,
    selectedTokenLabel: 'Ines Carvalho · Yes',
  });
  await waitFor(() => expect(detail.current.bestAsk).toBe(quoteOf(sandbox, third).ask), SLOW);

  act(() => detail.current.handleOutcomeCardPress(labelled(detail.current, 'Maren Oduya')));
  expect(detail.current.orderBookTokenPair.tokenId).toBe(first.tokenIds[0]);
  await waitFor(() => expect(detail.current.bestAsk).toBe(quoteOf(sandbox, first).ask), SLOW);
});

test('an event with one answer ruled out stays tradable and names no winner', async () => {
  await startTestApp({ user: 'guest' });
  const { current: detail } = await openDetail(PARTLY_RESOLVED_SLUG);
  expect(detail).toMatchObject({ status: 'open', noTrading: false, showDisputeWarning: false });
  const unavailable = detail.outcomes.filter((one) =>
    isPredictionDetailOutcomeUnavailable(need(detail.event), one),
  );
  expect(unavailable).toMatchObject([{ label: 'Jonas Berg', probability: 0 }]);
  expect(await resolutionOf(detail)).toEqual({ phase: 'open', disputed: false });
});

test('a level that was reached early is no longer what the page is about', async () => {
  const { sandbox, person } = await startTestApp();
  const { markets } = need(allEvents(sandbox).find(({ title }) => title.startsWith('Annual inflation')));
  const [reached, next] = [need(markets[0]), need(markets[1])];
  buy(sandbox, person.id, reached.slug, 0, 20);
  settleMarket(sandbox, reached, 0);
  const detail = await openDetail(reached.event.slug);
  await waitFor(() => expect(detail.current.redeemablePositions).toHaveLength(1), SLOW);
  expect(detail.current).toMatchObject({
    noTrading: false,
    leadingOutcome: { tokenId: next.tokenIds[0] },
    focusedOutcome: { tokenId: next.tokenIds[0] },
  });
  expect(detail.current.outcomes).toHaveLength(markets.length);
  await waitFor(() => expect(detail.current.orderBook).toBeDefined(), SLOW);
});

test('a proposed or disputed market is closed, and resolved only once it is settled', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const detail = await openDetail(TURNOUT);
  expect((await pull(sandbox, 'dispute', { market: TURNOUT })).status).toBe(409);
  for (const [lever, values, status, statusText] of [
    ['propose', { winner: 'first' }, 'closed', 'Proposed · no disputes'],
    ['dispute', {}, 'closed', 'Disputed'],
    ['settle', { winner: 'second' }, 'resolved', 'Resolved: No'],
  ] as const) {
    await pull(sandbox, lever, { market: TURNOUT, ...values });
    await act(() => detail.current.eventQuery.refetch());
    await waitFor(() =>
      expect(detail.current).toMatchObject({ status, noTrading: true, orderBook: undefined }),
    );
    expect(await resolutionOf(detail.current)).toMatchObject({
      statusText,
      lead: { updatedAt: expect.any(String) },
    });
  }
});

test("a live verdict resolves the page; the managed account's winners come first, from any market", async () => {
  const { sandbox, person } = await startTestApp({ sockets: true });
  buy(sandbox, person.id, ODUYA, 0, 20);
  buy(sandbox, person.id, CARVALHO, 0, 8.2);
  buy(sandbox, person.id, TURNOUT, 0, 10);
  settleMarket(sandbox, needMarket(sandbox, TURNOUT), 0);
  const detail = await openDetail(MAYOR);
  await waitFor(
    () =>
      expect(detail.current.getOutcomePosition(labelled(detail.current, 'Ines Carvalho'))?.shares).toBe(8.2),
    SLOW,
  );
  // A book from the socket: the subscription stands.
  const firstBook = await waitFor(() => need(detail.current.orderBook), SLOW);
  await waitFor(
    () => expect(detail.current.orderBook?.timestamp).toBeGreaterThan(firstBook.timestamp + 500),
    SLOW,
  );
  expect(detail.current.hasRedeemablePosition).toBe(false);

  const [winner, loser] = [needMarket(sandbox, CARVALHO), needMarket(sandbox, ODUYA)];
  settleMarket(sandbox, winner, 0);
  await waitFor(
    () => expect(detail.current).toMatchObject({ status: 'resolved', hasRedeemablePosition: true }),
    SLOW,
  );
  expect(detail.current.outcomes).toHaveLength(4);
  expect(detail.current.leadingOutcome).toMatchObject({ label: 'Ines Carvalho', probability: 1 });
  expect(detail.current.redeemablePositions).toMatchObject([
    { conditionId: winner.conditionId, size: 8.2, value: 8.2, indexSet: 1, negativeRisk: true },
    { conditionId: loser.conditionId, size: 20, value: 0 },
  ]);
}, 60_000);

test('a position names the account that holds it, and a linked one is never redeemable here', async () => {
  const app = await startTestApp();
  const linked = need((await linkAccounts(app))[0]);
  buy(app.sandbox, app.person.id, ODUYA, 0, 10);
  buy(app.sandbox, linked.holder, CARVALHO, 0, 30);
  settleMarket(app.sandbox, needMarket(app.sandbox, CARVALHO), 0);
  useLinkedPredictionAccountStore.getState().selectTradingAccount(linked);

  const detail = await openDetail(MAYOR);
  const held = (name: string) => detail.current.getOutcomePosition(labelled(detail.current, name));
  await waitFor(() => {
    expect(held('Maren Oduya')).toMatchObject({
      shares: 10,
      side: 'YES',
      predictionAccount: { accountId: 'mpc' },
    });
    expect(held('Ines Carvalho')).toMatchObject({
      shares: 30,
      predictionAccount: { accountId: linked.accountId },
    });
  }, SLOW);
  expect(detail.current.redeemablePositions).toMatchObject([{ size: 10, value: 0 }]);
});

test.each([
  ['another screen', false],
  ['the background', true],
])('a market that was decided while the page was behind %s reads so at once', async (_, isAppAway) => {
  const clock = startFastClock();
  const { sandbox } = await startTestApp();
  const { result, rerender } = await renderAppHook(
    (isActive: boolean) => usePredictionDetail({ slug: TURNOUT, isActive }),
    { initialProps: true },
  );
  await waitFor(() => expect(result.current.status).toBe('open'), SLOW);
  const decide = () => {
    settleMarket(sandbox, needMarket(sandbox, TURNOUT), 0);
    clock.skip(3_600_000);
  };
  if (isAppAway) await inBackground(decide);
  else {
    rerender(false);
    decide();
    rerender(true);
  }
  // Long before the next poll.
  await waitFor(() => expect(result.current.status).toBe('resolved'), { timeout: 5000 });
});

test('an old record that comes after the verdict does not open the market again', async () => {
  startFastClock();
  const { sandbox } = await startTestApp();
  const detail = await openDetail(TURNOUT);
  const market = needMarket(sandbox, TURNOUT);
  const before = await discoveryClient.getEvent(need(detail.current.event).id);
  settleMarket(sandbox, market, 0);
  const read = jest.spyOn(discoveryClient, 'getEvent').mockResolvedValueOnce(before);
  const [winningAssetId = ''] = market.tokenIds;
  const verdict = {
    market: market.conditionId,
    assetIds: market.tokenIds,
    winningAssetId,
    winningOutcome: 'Yes',
  };
  act(() => useLiveOddsStore.getState().resolveMarket({ ...verdict, updatedAt: Date.now() }));
  await waitFor(() => expect(detail.current.status).toBe('resolved'), SLOW);
  expect(read).toHaveBeenCalledTimes(2);
  read.mockRestore();
});

test('an unknown slug is not found; a failed load can be tried again; a failed refresh keeps the event', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  expect((await openDetail('no-such-market')).current.loadState).toBe('not_found');

  const refuseOnce = () => sandbox.faults.add({ kind: 'error', status: 429, path: '/api/v1/events/' });
  refuseOnce();
  const detail = await openDetail(TURNOUT);
  expect(detail.current.loadState).toBe('failed');
  await act(() => detail.current.eventQuery.refetch());
  await waitFor(() => expect(detail.current).toMatchObject({ loadState: 'ready', hasRefreshFailed: false }));

  refuseOnce();
  await act(() => detail.current.eventQuery.refetch());
  await waitFor(() => expect(detail.current).toMatchObject({ loadState: 'ready', hasRefreshFailed: true }));
});
