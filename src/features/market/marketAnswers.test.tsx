import { needMarket } from '@sandbox/world/markets/marketViews.ts';
import { settleMarket } from '@sandbox/world/markets/world.ts';
import { findCosts } from '@test/altered';
import { type ConnectedSandbox, connectSandbox } from '@test/sandbox';
import * as v from 'valibot';
import { getUnifiedNavigationPath } from '@/core/markets/platformRules';
import {
  MarketActivityTrades,
  MarketHolders,
  MarketResolutions,
} from '@/core/predictions/discovery/marketDetail';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { UnifiedEventRecord } from '@/core/predictions/unifiedRecords';
import { readUnifiedOrderBook } from '@/core/realtime/orderBook/useUnifiedOrderBook';
import { inEnglish } from '@/core/translate';
import { CompactMarketCard } from '@/features/cards/CompactMarketCard';
import { describeEvent, getDetailOutcomes } from './model/eventReading';
import { buildOrderBookTokens } from './model/selection';
import { buildBookLadder, describeSpread } from './summaries/bookLadder';
import {
  buildHolderSides,
  describeHolder,
  describeHolderSide,
  getBigMoneySummary,
  getHolderShare,
} from './summaries/holderSides';
import { summarizeResolution } from './summaries/resolutionSummary';
import { describeTrade, mapActivityTrades, summarizeMoneyFlow } from './summaries/tradeRows';

const MAYOR = 'who-will-be-the-next-mayor-of-port-halden';
const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';

let sandbox: ConnectedSandbox;
beforeAll(() => {
  sandbox = connectSandbox();
});
afterAll(() => sandbox.disconnect());

const read = async (path: string) => (await fetch(`http://localhost/api/v1${path}`)).json();
const within = (place: string, fields: readonly string[]) => fields.map((field) => `${place}.${field}`);

/** Orders name an outcome by its place: a market that has lost one can't be traded. */
const MARKET = ['id', 'outcomes[0].name', 'chain'];
const COMBO = ['state', 'catalogStatus', 'comboPositionIds[0]', 'revision', 'checkedAt'];

test.each([
  ['one question', TURNOUT],
  ['several answers', MAYOR],
])('an event with %s is drawn from what can be read of it', async (_, slug) => {
  const event = await read(`/events/polymarket:${slug}?includeCombos=true`);
  const short = { ...event, markets: event.markets.slice(0, 2) };
  const costs = await findCosts(
    short,
    (answer) => v.parse(UnifiedEventRecord, answer),
    (event) => [
      <CompactMarketCard key="card" event={event} index={0} onPress={() => {}} />,
      describeEvent(event, sandbox.now(), inEnglish),
      getDetailOutcomes(event),
      buildOrderBookTokens(event.markets, inEnglish),
      getUnifiedNavigationPath(event),
    ],
  );
  expect(costs).toEqual({
    all: ['id', ...(slug === MAYOR ? ['title'] : [])],
    record: [...within('markets[0]', MARKET), ...within('markets[0].comboEligibility', COMBO)],
  });
});

test('what the market page says of holders, trades, results, books and the past', async () => {
  const { conditionId, id, tokenIds, event } = needMarket(sandbox, `${MAYOR}-maren-oduya`);
  const holders = await discoveryClient.getMarketHolders(conditionId, { limit: 2 });
  const sides = await findCosts(
    holders,
    (answer) => v.parse(MarketHolders, answer),
    (answer) => {
      const { yes, no } = buildHolderSides(answer);
      return [
        getBigMoneySummary({ yes, no }),
        getHolderShare({ yes, no }),
        [yes, no].map(describeHolderSide),
        yes.holders.map(describeHolder),
      ];
    },
  );
  expect(sides).toEqual({
    all: ['outcomes'],
    record: [
      'outcomes[0].tokenId',
      ...within('outcomes[0].holders[0]', ['wallet', 'shares']),
      'totals[0].tokenId',
    ],
  });

  const trades = await findCosts(
    await discoveryClient.getMarketActivityTrades(conditionId, { limit: 2 }),
    (answer) => v.parse(MarketActivityTrades, answer),
    ({ items }) => {
      const rows = mapActivityTrades(items);
      return [rows.map(describeTrade), summarizeMoneyFlow(undefined, rows)];
    },
  );
  const TRADE = ['side', 'shares', 'price', 'timestamp'];
  expect(trades).toEqual({ all: ['items'], record: within('items[0]', TRADE) });

  const book = await findCosts(
    await discoveryClient.getMarketOrderbook(`polymarket:${id}`),
    (answer) => readUnifiedOrderBook(answer, tokenIds[0]),
    (read) => [buildBookLadder(read), describeSpread(buildBookLadder(read))],
  );
  const SIDES = ['bids', 'asks'];
  expect(book).toEqual({
    all: within('outcomes[0]', ['tokenId', ...SIDES]),
    record: SIDES.flatMap((side) => within(`outcomes[0].${side}[0]`, ['price', 'size'])),
  });

  for (const market of event.markets)
    settleMarket(sandbox, market, market.conditionId === conditionId ? 0 : 1);
  const results = await findCosts(
    await discoveryClient.getMarketResolutions({ eventId: event.id }),
    (answer) => v.parse(MarketResolutions, answer),
    ({ items }) => summarizeResolution(items, 'closed', event.markets.length),
  );
  expect(results).toEqual({ all: ['items'], record: ['items[0].status'] });
});
