/*
 * Runs the hooks for traders against the sandbox of the test app and checks both what they return
 * and which requests went out. `startWithTrader` signs in a guest, picks a wallet with enough
 * history and spies on the sandbox's fetch; the tests then read the requested paths from that spy.
 * They cover the ranking of hot hands, highlights that turn private, the kept page of the official
 * board, its error messages, and which ids lead to a request at all.
 */
import { privateHighlights } from '@sandbox/services/insights/traders/highlights.ts';
import { allRecords } from '@sandbox/world/traders/records.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { readLeaderboardCache, socialDiscoveryCache } from '@/core/sdk/caches/readCaches';
import { useTraderHighlights } from '../highlights/useTraderHighlights';
import { getOfficialPolymarketLeaderboard } from './officialLeaderboard';
import { useBasket, useEmergingWinners, useTraderScore } from './traderIntelligence';
import {
  rankHotHands,
  traderInsightsKeys,
  useHotHandsTraders,
  useOfficialPolymarketLeaderboard,
  useTraderPnlCurve,
} from './traderQueries';
import type { EmergingWinnerTrader, OfficialLeaderboardQuery } from './traderRecords';

const board: OfficialLeaderboardQuery = {
  category: 'OVERALL',
  timePeriod: 'WEEK',
  orderBy: 'PNL',
  limit: 5,
  offset: 0,
};

/** A wallet of the crowd with good and bad calls behind it. */
async function startWithTrader() {
  const app = await startTestApp({ user: 'guest' });
  // More than three wins and more than three closed positions besides them: with 4 wins it takes
  // at least 8 closed ones. That leaves enough for both lists of highlights.
  const record = allRecords(app.sandbox).find(({ closed, wins }) => wins > 3 && closed.length > wins + 3);
  if (!record) throw new Error('Nobody has traded enough');
  // The spy only listens; the sandbox still answers, unless a test puts in an answer of its own.
  const asked = jest.spyOn(app.sandbox, 'fetch');
  // Keeps what follows "/api", with the query string. An address without it gives undefined, hence
  // the `?.` and `??` where the paths are searched.
  const paths = () => asked.mock.calls.map(([request]) => (request as Request).url.split('/api')[1]);
  return { sandbox: app.sandbox, wallet: record.trader.wallet, asked, paths };
}

test('hot hands are the steadiest of twice as many winners', async () => {
  const { paths } = await startWithTrader();
  const { result } = await renderAppHook(() => useHotHandsTraders(5));
  await waitFor(() => expect(result.current.data).toHaveLength(5));
  const ratios = result.current.data?.map(({ sharpeRatio = 0 }) => sharpeRatio) ?? [];
  // Sorts a copy, since sorting in place would make the list equal to itself and prove nothing.
  expect(ratios).toEqual([...ratios].sort((one, other) => other - one));
  // Five were wanted, so ten are asked for and the ranking drops the rest.
  expect(paths()).toContain('/v1/traders/emerging-winners?limit=10&max_trades=200');

  const traders = [undefined, 2, undefined, 3, 2].map((sharpeRatio, place) => ({
    walletAddress: String(place),
    sharpeRatio,
  })) as EmergingWinnerTrader[];
  // Place 3 leads with 3, places 1 and 4 tie at 2 and keep their order, and 0 and 2 have no figure
  // and come last. A limit of 9 is more than there are, so all five stay.
  expect(
    rankHotHands(traders, 9)
      .map(({ walletAddress }) => walletAddress)
      .join(''),
  ).toBe('31402');
});

test('private highlights leave the screen as well as the device, and stay away', async () => {
  const { sandbox, wallet, asked, paths } = await startWithTrader();
  // Made from the wallet as the sandbox writes it, while the hook gets it in capitals. The key
  // puts ids in lower case, so both name the same entry.
  const key = traderInsightsKeys.highlights(wallet, 2);
  const { result } = await renderAppHook(() => {
    // Query renders again only for fields that were read during a render, so these are taken out
    // here rather than first looked at by the assertions.
    const { data, isError, refetch } = useTraderHighlights(wallet.toUpperCase().replace('X', 'x'), 2);
    return { data, isError, refetch };
  });
  await waitFor(() => expect(result.current.data?.best).toHaveLength(2));
  expect(socialDiscoveryCache.read(key)).toBeDefined();

  privateHighlights(sandbox).add(wallet);
  // Forgets the first, successful request, so that the count below is of the refresh alone.
  asked.mockClear();
  await act(() => result.current.refetch());
  await waitFor(() => expect(result.current.isError).toBe(true), { timeout: 5000 });
  // A refusal stays the same however often one asks.
  expect(paths().filter((path) => path?.includes('highlights'))).toHaveLength(1);
  // By default a failed refresh keeps the old data, so this holds only because the hook clears the
  // entry itself.
  expect(result.current.data).toBeUndefined();
  expect(socialDiscoveryCache.read(key)).toBeUndefined();

  // A later refresh that gets no answer must not bring them back.
  sandbox.faults.add({ kind: 'unreachable', path: /highlights/ });
  await act(() => result.current.refetch());
  expect(result.current.data).toBeUndefined();
}, 15_000);

test('the official board shows its last page at once, and a foreign answer does not replace it', async () => {
  const { asked } = await startWithTrader();
  const { result, unmount } = await renderAppHook(() =>
    useOfficialPolymarketLeaderboard({ ...board, user: '' }),
  );
  await waitFor(() => expect(result.current.data?.traders).toHaveLength(5));
  const traders = result.current.data?.traders ?? [];
  expect(traders.some(({ nuvraProfileId }) => nuvraProfileId)).toBe(true);
  unmount();

  // Made from `board` without a user, although the hook was given an empty one. Both must lead to
  // the same key.
  const key = traderInsightsKeys.officialPolymarketLeaderboard(board);
  const kept = readLeaderboardCache(key);
  expect(kept?.data).toMatchObject({ traders: [{ rank: expect.anything() }, {}, {}, {}, {}] });
  // Empties the memory of Query but not the kept page, as after a new start of the app.
  act(() => queryClient.clear());
  // The query is turned off, so what the first render shows can come only from the kept page.
  const { firstResult } = await renderAppHook(() => useOfficialPolymarketLeaderboard(board, false));
  expect(firstResult.data?.traders).toEqual(traders);

  // The login page of a public network, and somebody else's JSON.
  for (const body of ['<html>', '{"welcome":true}']) {
    const again = await renderAppHook(() => {
      const { data, failureReason, refetch } = useOfficialPolymarketLeaderboard(board, false);
      return { data, failureReason, refetch };
    });
    // Replaces one answer only; later requests reach the sandbox again.
    asked.mockResolvedValueOnce(new Response(body));
    // The refetch is not awaited, since its promise settles only after any retries, and a retry
    // that succeeds would clear the failure looked for next.
    await act(async () => void again.result.current.refetch());
    // `failureReason` is set by the first failed attempt, whereas `isError` waits until the
    // retries are used up.
    await waitFor(() => expect(again.result.current.failureReason).not.toBeNull());
    expect(again.result.current.data?.traders).toEqual(traders);
    again.unmount();
  }
  // Neither body passes the parsing, so neither may overwrite the page on the device.
  expect(readLeaderboardCache(key)?.data).toEqual(kept?.data);
});

test('asked for directly, the board says why it failed', async () => {
  const { sandbox, paths } = await startWithTrader();
  await expect(getOfficialPolymarketLeaderboard({ ...board, user: '' }, null)).resolves.toMatchObject({
    traders: [{ rank: expect.anything() }, {}, {}, {}, {}],
  });
  // The empty `user` must not show up in the address.
  expect(paths().at(-1)).toBe(
    '/v1/traders/polymarket-leaderboard?category=OVERALL&timePeriod=WEEK&orderBy=PNL&limit=5&offset=0',
  );
  // Body, status and expected message: `details` goes before `error`, and without either the
  // status has to do.
  const failures: [unknown, number, string][] = [
    [{ details: 'Too fast', error: 'Refused' }, 429, 'Too fast'],
    [{ error: 'Refused' }, 403, 'Refused'],
    ['no JSON', 502, 'Polymarket leaderboard request failed (502)'],
  ];
  for (const [body, status, message] of failures) {
    sandbox.faults.add({ kind: 'error', path: /polymarket-leaderboard/, status, body });
    await expect(getOfficialPolymarketLeaderboard(board, null)).rejects.toMatchObject({ status, message });
  }
});

test('only a wallet address is asked about; a basket may have the number 0', async () => {
  const { wallet, paths } = await startWithTrader();
  const { result } = await renderAppHook(() => ({
    score: useTraderScore(wallet),
    curve: useTraderPnlCurve('../leaderboard?x='),
    nobody: useTraderScore(''),
    basket: useBasket(0),
    one: useEmergingWinners({ limit: 3, maxTrades: 90 }),
    same: useEmergingWinners({ maxTrades: 90, limit: 3 }),
  }));
  await waitFor(() => expect(result.current.score.data?.data.tradeCount).toBeGreaterThan(3));
  await waitFor(() => expect(result.current.one.data?.traders).toHaveLength(3));
  // `toBe` asks for the very same object: the order of the filters' fields makes no second entry.
  expect(result.current.same.data).toBe(result.current.one.data);
  expect(result.current.curve.fetchStatus).toBe('idle');
  const asked = paths().filter((path) => /traders|baskets/.test(path ?? ''));
  // An exact list, so it also proves that `one` and `same` shared a request and that the malformed
  // and the empty address caused none. Both sides are sorted because the requests start together
  // and their order says nothing.
  expect(asked.sort()).toEqual(
    [
      '/v1/baskets/0',
      `/v1/traders/${wallet}/score`,
      '/v1/traders/emerging-winners?limit=3&max_trades=90',
    ].sort(),
  );
});
