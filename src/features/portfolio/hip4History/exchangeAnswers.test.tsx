import { giveOutcomeTrades } from '@sandbox/world/hyperliquid/outcomeTrades.ts';
import { findCosts } from '@test/altered';
import { startTestApp } from '@test/testApp';
import * as v from 'valibot';
import { deriveHyperliquidSpotBalances } from '@/core/assets/hyperliquid/spotBalances';
import { deriveHyperliquidCashState } from '@/core/hyperliquid/cash/cashState';
import { getInfoClient } from '@/core/hyperliquid/clients';
import { Candles, OrderBook, SpotMarkets, Trades } from '@/core/hyperliquid/marketData/marketRecords';
import { OutcomeMeta } from '@/core/hyperliquid/outcomes/outcomeMeta';
import { resolveHip4OutcomeMetaTemplates } from '@/core/hyperliquid/outcomes/resolveTemplates';
import { HistoricalOrders, OpenOrders, UserFills } from '@/core/hyperliquid/userState/activityState';
import { ClearinghouseState } from '@/core/hyperliquid/userState/perpsState';
import { createUserSpotState, SpotClearinghouseState } from '@/core/hyperliquid/userState/spotState';
import { mapHip4OpenOrders } from '@/core/positions/hip4Positions';
import { HistoryEntryRow } from '@/features/positions/history/HistoryEntryRow';
import { buildHistoryData } from '@/features/positions/history/historyData';
import { presentHistoryData } from '@/features/positions/history/presentHistory';
import { ScoreboardOrderRow } from '../rows/ScoreboardOrderRow';
import { enrichHip4HistoricalOrders, enrichHip4OpenOrders, enrichHip4UserFills } from './enrichActivity';
import { KeptHistory } from './keptHistory';

/** An account that has traded two outcomes, holds shares of them and has an order in each book. */
async function openAccount() {
  const { sandbox, person } = await startTestApp();
  for (const outcomeId of [301, 303]) giveOutcomeTrades(sandbox, person.evm, { outcomeId });
  return { info: getInfoClient(), user: person.evm as `0x${string}` };
}

const reader =
  <Read,>(schema: v.GenericSchema<unknown, Read>) =>
  (answer: unknown) =>
    v.parse(schema, answer);

describe('the portfolio', () => {
  test('names what an account holds by what can be read of the spot markets', async () => {
    const { info, user } = await openAccount();
    const account = reader(SpotClearinghouseState)(await info.spotClearinghouseState({ user }));
    const [meta, contexts] = await info.spotMetaAndAssetCtxs();
    const short = [{ tokens: meta.tokens, universe: meta.universe.slice(0, 2) }, contexts.slice(0, 2)];
    const draw = (markets: SpotMarkets) =>
      deriveHyperliquidSpotBalances(account, markets).hyperliquidSpotTokens;
    expect(await findCosts(short, reader(SpotMarkets), draw)).toEqual({
      all: ['[0].tokens', '[0].universe'],
      record: ['[0].tokens[0].name', '[0].tokens[0].index'],
    });
  });

  test('takes damaged cash for unknown, and leaves out a damaged coin', async () => {
    const { info, user } = await openAccount();
    const answer = await info.spotClearinghouseState({ user });
    const [cash, shares] = answer.balances;
    const draw = (spotState: SpotClearinghouseState) => [
      createUserSpotState({ user, spotState }),
      deriveHyperliquidCashState({ spotState }),
    ];
    const costsOf = (balances: unknown[]) => findCosts({ balances }, reader(SpotClearinghouseState), draw);
    const needed = ['coin', 'total', 'hold'].map((field) => `balances[0].${field}`);
    expect(cash?.coin).toBe('USDC');
    expect(await costsOf([cash, shares])).toEqual({ all: needed, record: [] });
    expect(await costsOf([shares, cash])).toEqual({ all: ['balances'], record: needed });
  });

  test('reads a margin account whole or not at all', async () => {
    const { info, user } = await openAccount();
    const { marginSummary, withdrawable } = await info.clearinghouseState({ user });
    const answer = { marginSummary, withdrawable, assetPositions: [{ position: { szi: '-0.5' } }] };
    const draw = (perpsState: ClearinghouseState) => deriveHyperliquidCashState({ perpsState });
    expect(await findCosts(answer, reader(ClearinghouseState), draw)).toEqual({
      all: [
        'marginSummary.accountValue',
        'marginSummary.totalMarginUsed',
        'withdrawable',
        'assetPositions[0].position.szi',
      ],
      record: [],
    });
  });
});

describe('an outcome', () => {
  test('is called by its number when its name can’t be read', async () => {
    const { info } = await openAccount();
    const { outcomes, questions } = await info.outcomeMeta();
    const answer = { outcomes: outcomes.slice(0, 2), questions: questions.slice(0, 2) };
    const draw = (meta: OutcomeMeta) => resolveHip4OutcomeMetaTemplates(meta, []);
    expect(await findCosts(answer, reader(OutcomeMeta), draw)).toEqual({
      all: ['outcomes'],
      record: ['outcomes[0].outcome', 'questions[0].question'],
    });
  });

  test('shows the levels, trades and candles that can be read', async () => {
    const { info } = await openAccount();
    const coin = '#3010';
    const book = await info.l2Book({ coin });
    const levels = book?.levels.map((side) => side.slice(0, 2));
    expect(await findCosts({ ...book, levels }, reader(OrderBook), JSON.stringify)).toEqual({
      all: [''],
      record: ['levels[0][0].px', 'levels[0][0].sz'],
    });
    const trades = (await info.recentTrades({ coin })).slice(0, 2);
    expect(await findCosts(trades, reader(Trades), JSON.stringify)).toEqual({
      all: [''],
      record: ['[0].px', '[0].sz'],
    });
    const range = { startTime: Date.now() - 3_600_000, endTime: Date.now() };
    const candles = (await info.candleSnapshot({ coin, interval: '1m', ...range })).slice(0, 2);
    expect(await findCosts(candles, reader(Candles), JSON.stringify)).toEqual({
      all: [''],
      record: ['[0].t', '[0].s', '[0].i', '[0].c'],
    });
  });
});

describe('the history', () => {
  const names = { events: [], cachedOutcomes: {} };
  const present = (fills: readonly unknown[], orders: readonly unknown[]) =>
    presentHistoryData(
      buildHistoryData({
        isHistoryTab: true,
        trades: [],
        activity: [],
        comboActivity: [],
        closedPositions: [],
        hyperliquidEnabled: true,
        hip4Fills: enrichHip4UserFills(fills, names),
        hip4HistoricalOrders: enrichHip4HistoricalOrders(orders, names),
      }),
    );
  const drawEntries = (entries: ReturnType<typeof present>) =>
    entries.map((entry) => <HistoryEntryRow key={entry.id} entry={entry} />);

  test('tells fills and orders by what can be read of them', async () => {
    const { info, user } = await openAccount();
    const fills = (await info.userFills({ user })).slice(0, 2);
    const drawFills = (read: UserFills) => drawEntries(present(read, []));
    expect(await findCosts(fills, reader(UserFills), drawFills)).toEqual({ all: [''], record: [] });

    const orders = (await info.historicalOrders({ user })).slice(0, 2);
    const drawOrders = (read: HistoricalOrders) => drawEntries(present([], read));
    expect(await findCosts(orders, reader(HistoricalOrders), drawOrders)).toEqual({ all: [''], record: [] });

    const open = await info.frontendOpenOrders({ user });
    const drawOpen = (read: OpenOrders) =>
      mapHip4OpenOrders(enrichHip4OpenOrders(read, names), [], true).map((order) => (
        <ScoreboardOrderRow key={order.id} order={order} />
      ));
    expect(await findCosts(open, reader(OpenOrders), drawOpen)).toEqual({ all: [''], record: [] });
  });

  test('is read from the device as strictly, and loses only what is damaged', async () => {
    const { info, user } = await openAccount();
    const [fills, orders] = await Promise.all([info.userFills({ user }), info.historicalOrders({ user })]);
    const entries = present(fills, orders);
    const items = ['trade', 'order'].map((kind) => ({ entry: entries.find((entry) => entry.kind === kind) }));
    const kept = JSON.parse(JSON.stringify(items));
    expect(reader(KeptHistory)(kept)).toEqual(kept);
    const draw = (read: v.InferOutput<typeof KeptHistory>) => drawEntries(read.map(({ entry }) => entry));
    const costs = await findCosts(kept, reader(KeptHistory), draw);
    expect(costs.all).toEqual(['']);
    expect(costs.record).toEqual(
      expect.arrayContaining(['[0].entry.id', '[0].entry.title', '[0].entry.timestamp']),
    );
  });
});
