import { bookOf } from '@sandbox/world/markets/quotes.ts';
import { allGames } from '@sandbox/world/markets/scoreboard.ts';
import { closeMarket } from '@sandbox/world/markets/world.ts';
import { placeOrder, venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { startFastClock } from '@test/clock';
import { linkAccounts } from '@test/linkedAccounts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { parse } from 'valibot';
import { HubGame } from '@/core/sports/hubGame';
import { hubGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { useSportsMarketPriceStore } from '@/core/sports/live/sportsPrices';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { linkedPredictionAccountSigner } from '@/core/trading/linked/signer/linkedPredictionAccountSigner';
import { vaultError } from '@/core/trading/linked/signer/vaultErrors';
import { EsportsMarkets } from './EsportsMarkets';
import { LiveIndicator } from './EsportsMatchCard';
import { EsportsOrders } from './EsportsOrders';
import { TeamRow } from './TeamRow';

const SLOW = { timeout: 15_000 };

/** A match of Counter-Strike that is still to come, in a world whose prices stand still. */
async function start(user: 'guest' | 'ada@example.com' = 'ada@example.com') {
  const stoppedAt = Date.now();
  const app = await startTestApp({ user, now: () => stoppedAt });
  const match = allGames(app.sandbox).find(
    ({ league, startsAt }) => league.id === 'cs2' && startsAt > stoppedAt,
  );
  if (!match) throw new Error('No match is to come');
  const read = async () =>
    parse(HubGame, await (await fetch(`http://localhost/api/sports/games/${match.plan.gameId}`)).json());
  return { app, sandbox: app.sandbox, match, read, game: await read() };
}

const last = (name: string) => screen.getByTestId(`sports.${name}`);
const outcomes = () => screen.getAllByTestId(/^sports\.esports\.outcome\./);

describe('the markets of a match', () => {
  test('each outcome costs the best ask of its own book, and is what is bought', async () => {
    const { sandbox, match, game, read } = await start();
    const markets = match.events.flatMap((event) => event.markets);
    const second = markets.filter(({ esports }) => esports?.scope.number === 2);
    const [closed, ...open] = second;
    if (!closed) throw new Error('The second map has no markets');
    closeMarket(sandbox, closed);
    const onSelect = jest.fn();
    const { rerender } = await renderApp(
      <EsportsMarkets game={await read()} onSelect={onSelect} onInspect={jest.fn()} />,
    );
    expect(screen.getByTestId('sports.esports.gameMarkets')).toHaveTextContent(/^Best of 3Series/);
    fireEvent.click(screen.getByTestId('sports.esports.scope.map-2'));

    const asks = open.flatMap((market) =>
      ([0, 1] as const).map((outcome) => {
        const price = bookOf(market, outcome, sandbox.now()).asks[0]?.price ?? 0;
        return `${market.outcomes[outcome]}, buy ask ${(price * 100).toFixed(1)} cents`;
      }),
    );
    const unavailable = closed.outcomes.map((name) => `${name}, quote unavailable`);
    await waitFor(
      () =>
        expect(outcomes().map((one) => one.getAttribute('aria-label'))).toEqual([...unavailable, ...asks]),
      SLOW,
    );
    expect(screen.getAllByText('Trading unavailable')).toHaveLength(1);
    for (const button of outcomes()) fireEvent.click(button);
    expect(onSelect.mock.calls.map(([{ conditionId }, side]) => [conditionId, side])).toEqual(
      open.flatMap(({ conditionId }) => [
        [conditionId, 'YES'],
        [conditionId, 'NO'],
      ]),
    );

    // The feed knows better than a book that was read before.
    const [tokenId = ''] = open[0]?.tokenIds ?? [];
    const { setConnected, batchUpdatePrices } = useSportsMarketPriceStore.getState();
    const tell = (price: number | null) => act(() => batchUpdatePrices({ [tokenId]: price }));
    act(() => setConnected(true));
    tell(0.123);
    await waitFor(() => expect(outcomes()[2]).toHaveTextContent('12.3¢'), SLOW);
    tell(null);
    await waitFor(() => expect(outcomes()[2]).toHaveTextContent('—'), SLOW);
    expect(outcomes()[2]).toHaveAttribute('aria-disabled', 'true');

    // Without markets on the series the first scope is shown, until they come back.
    fireEvent.click(screen.getByTestId('sports.esports.scope.series'));
    const without = game.markets.filter(({ esports }) => esports?.scope.kind !== 'series');
    rerender(
      <EsportsMarkets game={{ ...game, markets: without }} onSelect={onSelect} onInspect={jest.fn()} />,
    );
    expect(screen.getByText('Series markets unavailable')).toBeTruthy();
    expect(screen.getByTestId('sports.esports.scope.map-1')).toHaveAttribute('aria-pressed', 'true');
    rerender(<EsportsMarkets game={game} onSelect={onSelect} onInspect={jest.fn()} />);
    expect(screen.getByTestId('sports.esports.scope.series')).toHaveAttribute('aria-pressed', 'true');
  }, 40_000);

  test('a guest who presses a price of the book is asked to sign in', async () => {
    const { match, game } = await start('guest');
    const onInspect = jest.fn();
    const { pathname } = await renderApp(
      <EsportsMarkets game={game} onSelect={jest.fn()} onInspect={onInspect} />,
    );
    fireEvent.click(screen.getAllByTestId('sports.esports.inspect')[0] as HTMLElement);
    expect(onInspect).toHaveBeenCalledWith(game.markets[0]);
    fireEvent.click(screen.getByTestId('sports.esports.book.NO'));
    await waitFor(() => expect(last('depth.header')).toHaveTextContent(match.plan.away), SLOW);
    await waitFor(() => last('depth.bid.0'), SLOW);
    fireEvent.click(last('depth.bid.0'));
    const prompt = () => screen.getAllByText(/trade esports predictions/i);
    await waitFor(() => expect(prompt().length).toBeGreaterThan(0), SLOW);
    expect(pathname()).toBe('/');
  }, 30_000);
});

test('a team is backed on its own side of the market, and only at a price', async () => {
  await startTestApp({ user: 'guest' });
  const market = sportsMarket('m', { acceptingOrders: true });
  const { homeTeam, awayTeam } = hubGame();
  const onSelect = jest.fn();
  const rows = (
    <>
      <TeamRow team={homeTeam} market={market} onSelect={onSelect} />
      <TeamRow team={awayTeam} market={market} score="2" priceFormat="return" onSelect={onSelect} />
      <TeamRow team={{ id: 3, name: 'Bulls' }} market={market} onSelect={onSelect} />
      <LiveIndicator />
      <LiveIndicator label="Game 2 of 3" />
    </>
  );
  await renderApp(rows);
  const quotes = () => screen.getAllByTestId('sports.esports.quote');
  const texts = () => quotes().map((quote) => quote.textContent);
  const tell = (prices: Record<string, number>) =>
    act(() => useSportsMarketPriceStore.getState().batchUpdatePrices(prices));
  act(() => useSportsMarketPriceStore.getState().setConnected(true));
  tell({ 'm-yes': 0.455, 'm-no': 0.25 });
  await waitFor(() => expect(texts()).toEqual(['45.5¢', '4.00×', '—']), SLOW);
  for (const quote of quotes()) fireEvent.click(quote);
  expect(onSelect.mock.calls).toEqual([
    [market, 'YES'],
    [market, 'NO'],
  ]);
  expect(quotes().map((quote) => quote.getAttribute('aria-label'))).toEqual([
    'Los Angeles Lakers, buy ask 45.5 cents',
    'Boston Celtics, buy ask 25.0 cents',
    'Bulls, quote unavailable',
  ]);
  expect(screen.getByText('BU')).toBeTruthy();
  expect(screen.getAllByTestId('sports.esports.live').map((one) => one.getAttribute('aria-label'))).toEqual([
    'Live',
    'Live · Game 2 of 3',
  ]);
  // A decided market.
  tell({ 'm-yes': 1, 'm-no': 0 });
  await waitFor(() => expect(texts()).toEqual(['—', '—', '—']), SLOW);
}, 30_000);

describe('the orders on a match', () => {
  /** Somebody bids so little that nobody sells. */
  async function startWithOrder(kind: 'managed' | 'linked' = 'managed') {
    const { app, sandbox, match, game } = await start();
    const [linked] = kind === 'linked' ? await linkAccounts(app) : [];
    if (linked) act(() => useLinkedPredictionAccountStore.getState().selectTradingAccount(linked));
    const holder = linked?.holder ?? app.person.id;
    const [market] = match.events.flatMap((event) => event.markets);
    const request = { tokenId: market?.tokenIds[0] ?? '', side: 'BUY', price: 0.01, shares: 20 } as const;
    const { id } = placeOrder(sandbox, holder, request, true);
    await renderApp(<EsportsOrders markets={game.markets} enabled />);
    const row = () => screen.getByTestId(`sports.esports.order.${id}`);
    await waitFor(row, SLOW);
    const sent = jest.spyOn(sandbox, 'fetch');
    const cancellations = () =>
      sent.mock.calls.filter(([request]) => (request as Request).url.endsWith('/orders/cancel')).length;
    const status = () => venueAccountOf(sandbox, holder).orders.find((order) => order.id === id)?.status;
    const cancel = () => fireEvent.click(screen.getByTestId('sports.esports.order.cancel'));
    const refresh = () => fireEvent.click(screen.getByTestId('sports.esports.orders.refresh'));
    return { app, sandbox, row, cancellations, status, cancel, refresh };
  }

  test('a cancelled order stays in sight until its end is known', async () => {
    const { row, status, refresh, cancellations } = await startWithOrder();
    expect(row()).toHaveTextContent('buy · open0 of 20 shares filled · 1.0¢ limitCancel remaining 20 shares');
    const button = screen.getByTestId('sports.esports.order.cancel');
    // A phone that is busy hands over both taps before it draws again.
    act(() => {
      button.click();
      button.click();
    });
    expect(row()).toHaveTextContent('Cancellation pending');
    await waitFor(() => expect(status()).toBe('CANCELLED'), SLOW);
    await act(() => new Promise((resolve) => setTimeout(resolve, 300)));
    expect(row()).toHaveTextContent('Cancellation pending');
    refresh();
    await waitFor(() => expect(row()).toHaveTextContent('buy · cancelled'), SLOW);
    expect(row()).not.toHaveTextContent('Checking');
    expect(cancellations()).toBe(1);
  }, 30_000);

  test('what was cancelled in one account is forgotten in the next', async () => {
    const { app, row, status, cancel } = await startWithOrder();
    const [linked] = await linkAccounts(app);
    const { selectTradingAccount, useMpcForTrading: selectManagedAccount } =
      useLinkedPredictionAccountStore.getState();
    cancel();
    await waitFor(() => expect(status()).toBe('CANCELLED'), SLOW);
    await waitFor(() => expect(row()).toHaveTextContent('Cancellation pending'), SLOW);
    act(() => selectTradingAccount(linked));
    await waitFor(() => expect(screen.getByText('No matching orders returned.')).toBeTruthy(), SLOW);
    act(selectManagedAccount);
    await waitFor(() => expect(screen.getByText('No matching orders returned.')).toBeTruthy(), SLOW);
  }, 30_000);

  test('after a dismissed prompt the order can be cancelled, though the list can’t be read', async () => {
    const { sandbox, row, status, cancel, cancellations } = await startWithOrder('linked');
    const mend = sandbox.faults.add({
      kind: 'error',
      status: 400,
      path: /\/orders$/,
      times: Number.POSITIVE_INFINITY,
    });
    jest
      .spyOn(linkedPredictionAccountSigner, 'confirmCancellation')
      .mockRejectedValueOnce(vaultError('cancelled'));
    cancel();
    expect(row()).toHaveTextContent('Cancellation pending');
    await waitFor(() => expect(row()).toHaveTextContent('buy · open'), SLOW);
    expect([status(), cancellations()]).toEqual(['LIVE', 0]);
    mend();
    cancel();
    await waitFor(() => expect(status()).toBe('CANCELLED'), SLOW);
    expect(cancellations()).toBe(1);
  }, 30_000);

  test('with the answer lost nothing is sent again, and a refresh tells the truth', async () => {
    const { sandbox, row, status, cancel, refresh, cancellations } = await startWithOrder();
    sandbox.faults.add({ kind: 'lose-answer', path: /\/orders\/cancel$/ });
    cancel();
    await waitFor(() => expect(row()).toHaveTextContent('Cancellation status unknown'), SLOW);
    expect(status()).toBe('CANCELLED');
    for (const button of screen.queryAllByTestId('sports.esports.order.cancel')) fireEvent.click(button);
    refresh();
    await waitFor(() => expect(row()).toHaveTextContent('buy · cancelled'), SLOW);
    expect(cancellations()).toBe(1);
  }, 30_000);

  test.each([200, 422, 503])(
    'after a failure with status %d the list has the last word',
    async (status) => {
      // Without a clear refusal it is looked at for half a minute.
      startFastClock();
      const { sandbox, row, cancel } = await startWithOrder();
      sandbox.faults.add({ kind: 'error', status, body: { success: false }, path: /\/orders\/cancel$/ });
      cancel();
      expect(await screen.findByText(/was not cancelled/, undefined, SLOW)).toBeTruthy();
      expect(row()).toHaveTextContent('buy · open');
    },
    30_000,
  );

  test('a failed one is not taken for done because another account has no such order', async () => {
    startFastClock();
    const { app, sandbox, row, status, cancel } = await startWithOrder();
    const [linked] = await linkAccounts(app);
    sandbox.faults.add({ kind: 'error', status: 503, path: /\/orders\/cancel$/ });
    cancel();
    await waitFor(() => expect(row()).toHaveTextContent('Cancellation status unknown'), SLOW);
    act(() => useLinkedPredictionAccountStore.getState().selectTradingAccount(linked));
    expect(await screen.findByText(/couldn't confirm the cancellation/, undefined, SLOW)).toBeTruthy();
    expect(status()).toBe('LIVE');
  }, 30_000);

  test.each(['at once', 'after the list could not be read either'])(
    'an order that still stands after a failure can be cancelled once more, %s',
    async (when) => {
      const { sandbox, row, status, cancel, refresh, cancellations } = await startWithOrder();
      sandbox.faults.add({ kind: 'error', status: 400, path: /\/orders\/cancel$/ });
      if (when !== 'at once') {
        const mend = sandbox.faults.add({
          kind: 'error',
          status: 400,
          path: /\/predictions\/orders$/,
          times: Number.POSITIVE_INFINITY,
        });
        cancel();
        await waitFor(() => expect(row()).toHaveTextContent('Cancellation status unknown'), SLOW);
        expect(screen.getByTestId('sports.esports.order.cancel')).toHaveAttribute('aria-disabled', 'true');
        mend();
        refresh();
      } else {
        cancel();
      }
      await waitFor(() => expect(row()).toHaveTextContent('buy · open'), SLOW);
      expect(status()).toBe('LIVE');
      await waitFor(
        () =>
          expect(screen.getByTestId('sports.esports.order.cancel')).not.toHaveAttribute(
            'aria-disabled',
            'true',
          ),
        SLOW,
      );
      cancel();
      await waitFor(() => expect(status()).toBe('CANCELLED'), SLOW);
      expect(cancellations()).toBe(2);
    },
    30_000,
  );
});
