import { QueryClientProvider } from '@tanstack/react-query';
import { findCosts } from '@test/altered';
import { type ConnectedSandbox, connectSandbox } from '@test/sandbox';
import type { ReactElement } from 'react';
import * as v from 'valibot';
import { queryClient } from '@/core/query';
import { transformToGroupedFormat } from '@/core/rounds/groupedCatalog';
import { readUpOrDownMarket, UpOrDownCatalog, type UpOrDownMarket } from '@/core/rounds/round';
import { listRoundSeries } from './list/roundSeries';
import { UpDownGridCard } from './list/UpDownGridCard';
import { buildSeriesBookmark } from './list/useUpOrDownBookmarks';
import { toLiveBet } from './live/liveBet';
import { AssetTabs } from './rail/AssetTabs';
import { PastRounds } from './rail/PastRounds';
import { RoundRail } from './rail/RoundRail';
import { BetDetails } from './round/bar/BetDetails';
import { SideChoice } from './round/bar/SideChoice';
import { MarketLiveConsole } from './round/MarketLiveConsole';
import { RoundPriceLine } from './round/RoundPrices';

const ignore = () => undefined;

let sandbox: ConnectedSandbox;
beforeAll(() => {
  sandbox = connectSandbox();
});
afterAll(() => sandbox.disconnect());

const ask = async (path: string) => (await fetch(`http://localhost/api/up-or-down/${path}`)).json();
const inApp = (ui: ReactElement) => <QueryClientProvider client={queryClient}>{ui}</QueryClientProvider>;

function drawRound(round: UpOrDownMarket) {
  const strip = { rounds: [round], shownSlug: round.slug, onSelect: ignore };
  const trade = { betAmount: 10, betSlippage: 5, setBetSlippage: ignore };
  return [
    buildSeriesBookmark(round),
    <PastRounds key="past" {...strip} />,
    <RoundRail key="rail" {...strip} liveSlug={round.slug} />,
    <AssetTabs key="coins" coins={[{ asset: 'BTC', round }]} selected="BTC" onSelect={ignore} />,
    <SideChoice key="sides" market={round} selected="UP" disabled={false} onSelect={ignore} />,
    <BetDetails key="bet" market={round} side="UP" held={undefined} trade={trade} />,
    <RoundPriceLine key="prices" market={round} line={[]} isActive={false} />,
  ];
}

test('a round is drawn from what can be read of it', async () => {
  const { data } = await ask('live');
  const { market } = await ask(`markets/${data[0].current5m.slug}`);
  const read = (answer: unknown) => {
    const round = readUpOrDownMarket(answer);
    if (!round) throw new Error('No round');
    return round;
  };
  expect(await findCosts(market, read, drawRound)).toEqual({
    all: ['slug'],
    record: ['tokenIds.up', 'tokenIds.down'],
  });
});

const drawList = (catalog: UpOrDownCatalog) =>
  listRoundSeries(catalog.data).map((series) =>
    inApp(
      <UpDownGridCard
        key={series.id}
        series={series}
        isActive={false}
        isSaved={false}
        onToggleSaved={ignore}
        onPress={ignore}
        onBet={ignore}
      />,
    ),
  );

test('a series of rounds is drawn from what can be read of it', async () => {
  const { data, ...live } = await ask('live');
  const { current5m, next5m, asset, assetName, icon, binancePair } = data[0];
  const short = { ...live, data: [{ asset, assetName, icon, binancePair, current5m, next5m }] };
  expect(await findCosts(short, transformToGroupedFormat, drawList)).toEqual({
    all: ['data'],
    record: [
      'data[0].asset',
      ...['current5m', 'next5m'].flatMap((round) =>
        ['slug', 'tokenIds.up', 'tokenIds.down'].map((field) => `data[0].${round}.${field}`),
      ),
    ],
  });
});

test('as much is read of a catalogue, whether it has just come or was kept', async () => {
  const { data, ...catalog } = await ask('markets');
  const [{ timeframes, ...group }] = data;
  const short = { ...catalog, data: [{ ...group, timeframes: { '5m': timeframes['5m'] } }] };
  const read = (answer: unknown) => v.parse(UpOrDownCatalog, answer);
  const { all, record } = await findCosts(short, read);
  expect(all).toEqual(['data']);
  expect(record.filter((field) => !/\.(slug|tokenIds\.\w+)$/.test(field))).toEqual(['data[0].asset']);
  expect(read(read(short))).toEqual(read(short));
});

test('a live bet is drawn from what can be read of it', async () => {
  const bet = {
    type: 'LIVE_BET',
    transactionHash: '0x1',
    marketSlug: 'btc-1',
    asset: '1',
    side: 'UP',
    amount: 5,
    price: 0.5,
    timestamp: 1,
    proxyWallet: '0x2',
    name: 'Ada',
    user: { address: '0x2', displayName: 'Ada' },
  };
  expect(
    await findCosts(
      bet,
      (message) => toLiveBet(message as typeof bet),
      (read) => <MarketLiveConsole bets={[read]} />,
    ),
  ).toEqual({ all: [''], record: [] });
});
