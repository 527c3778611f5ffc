/*
 * Checks through the sandbox's HTTP routes that two views of the same markets agree: the
 * exchange's info endpoint and the app's catalogue. The clock is fixed, so prices and candle
 * ranges refer to one moment in both tests. Each test takes its coins from the catalogue and then
 * asks the exchange about them.
 */
import type { Hip4EventDto } from '../../../../src/core/predictions/discovery/hip4Contract.ts';
import { createSandbox } from '../../../sandbox.ts';
import { services } from '../../../services.ts';

const sandbox = createSandbox(services, { now: () => Date.parse('2026-03-02T12:00:00Z') });

async function ask(request: object) {
  const answer = await sandbox.fetch(
    new Request('http://sandbox/hyperliquid/info', { method: 'POST', body: JSON.stringify(request) }),
  );
  return answer.json();
}

async function readCatalogue(): Promise<Hip4EventDto[]> {
  const answer = await sandbox.fetch(new Request('http://sandbox/api/v1/hip4/events'));
  return (await answer.json()).data;
}

test('the exchange prices every outcome as the catalogue does', async () => {
  const [, contexts] = await ask({ type: 'spotMetaAndAssetCtxs' });
  const marks = new Map(contexts.map(({ coin, markPx }: Record<string, string>) => [coin, markPx]));
  const markets = (await readCatalogue()).flatMap((event) => event.markets);
  const sides = markets
    .filter(({ status }) => status === 'open')
    .flatMap((market) => market.sides)
    .filter(({ markPrice }) => markPrice !== null);
  expect(sides.length).toBeGreaterThan(40);
  // The coin stands on both sides of the comparison so that a failure names it. A coin the
  // exchange doesn't list becomes NaN and fails as well.
  for (const { coin, markPrice } of sides) {
    expect([coin, Number(marks.get(coin))]).toEqual([coin, expect.closeTo(Number(markPrice), 3)]);
  }
});

test('what price questions ask about is priced, traded and charted, also on another dex', async () => {
  const payoffs = (await readCatalogue()).flatMap(({ markets }) => markets.map(({ payoff }) => payoff));
  // Payoffs without an underlying add nothing, and the set asks about each coin once.
  const underlyings = new Set(payoffs.flatMap((payoff) => ('underlying' in payoff ? payoff.underlying : [])));
  expect([...underlyings]).toContain('xyz:GOLD');
  for (const coin of underlyings) {
    // "xyz:GOLD" is asked for on dex "xyz", yet looked up in the universe by its full name.
    const [dex] = coin.includes(':') ? coin.split(':') : [''];
    const [{ universe }, contexts] = await ask({ type: 'metaAndAssetCtxs', dex });
    // Contexts carry no name here: they are matched to the universe by position.
    const mark = Number(contexts[universe.findIndex(({ name }: { name: string }) => name === coin)].markPx);
    const endTime = sandbox.now();
    const range = { coin, interval: '1m', startTime: endTime - 3_600_000, endTime };
    const candles = await ask({ type: 'candleSnapshot', req: range });
    // An hour holds about 60 one-minute candles; the bound leaves room at the edges.
    expect(candles.length).toBeGreaterThan(58);
    expect(candles.at(-1)).toMatchObject({ s: coin, i: '1m' });
    const [latest] = await ask({ type: 'recentTrades', coin });
    for (const price of [candles.at(-1).c, latest.px]) {
      // Allows less than 0.1 percent: with a mark of 100, a price of 100.05 passes and 100.2
      // fails.
      expect([coin, Math.abs(Number(price) / mark - 1) < 0.001]).toEqual([coin, true]);
    }
  }
});
