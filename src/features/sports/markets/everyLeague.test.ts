import { LEAGUES } from '@sandbox/world/markets/catalogue/leagues.ts';
import { findToken } from '@sandbox/world/markets/world.ts';
import { type ConnectedSandbox, connectSandbox } from '@test/sandbox';
import { readSports } from '@/core/sports/data/readSports';
import { SportsGameList } from '@/core/sports/data/sportsViews';
import type { HubGame } from '@/core/sports/hubGame';
import { type GameResult, getMoneylineOdds } from '@/core/sports/moneyline';
import { inEnglish } from '@/core/translate';
import { esportsSideIndex, seriesWinner } from '../esports/scopes';
import { buildOutcomesFromMarkets } from '../terminal/chart/outcomes';
import { buildWinnerOutcomes } from '../terminal/winner/winnerOutcomes';
import { buildSportsPredictionBuy } from './openSportsBetSlip';
import { getMoneylineOutcome, getQuickBetMoneylineSelection } from './quickBet';

let sandbox: ConnectedSandbox;
beforeEach(() => {
  sandbox = connectSandbox();
});
afterEach(() => sandbox.disconnect());

/** The result for which this token pays. */
function paidFor(tokenId: string | undefined): GameResult | undefined {
  const place = findToken(sandbox, tokenId ?? '');
  if (place?.market.event.odds.kind !== 'game') return undefined;
  const line = place.market.event.odds.game.lines[place.market.index];
  const pays = (home: number, away: number) => line?.isWon(home, away) === (place.outcome === 0);
  if (pays(2, 1) === pays(1, 2)) return 'draw';
  return pays(2, 1) ? 'home' : 'away';
}

const COLORS = { home: 'home', away: 'away', draw: 'draw', other: 'other' };
const PALETTE = { homeColor: 'home', awayColor: 'away', drawColor: 'draw' };

/** What the app takes each result for: what its buttons buy, its tile, its line in the chart, its row in esports. */
function readResults(game: HubGame) {
  const odds = getMoneylineOdds(game);
  const tiles = buildWinnerOutcomes(game, new Map(), COLORS, inEnglish);
  const lines = buildOutcomesFromMarkets(game, null, inEnglish, PALETTE);
  return tiles.map(({ color, kind, price, market, index }, place) => {
    const side = kind as GameResult;
    const bet = getQuickBetMoneylineSelection(game, side, 'Draw');
    const slip = bet && buildSportsPredictionBuy({ ...bet, game });
    const series = seriesWinner(game);
    return {
      color,
      pays: [
        market.clobTokenIds[index],
        slip?.tokenId,
        getMoneylineOutcome(game, side)?.tokenId,
        lines.find((line) => line.color === color)?.tokenId,
        ...(series && side !== 'draw' ? [series.clobTokenIds[esportsSideIndex(series, side, game)]] : []),
      ].map(paidFor),
      isPriced: price === odds[`${side}Price`],
      isInPlace: game.markets.length > 2 && tiles.length > 2 ? true : lines[place]?.color === color,
    };
  });
}

test('in every league each team’s buttons, prices and lines stand for what pays when it wins', async () => {
  const answer = await (await fetch('http://localhost/api/sports/upcoming')).json();
  const { games } = readSports(SportsGameList, answer);
  expect(new Set(games.map(({ league }) => league))).toEqual(new Set(LEAGUES.map(({ id }) => id)));
  for (const game of games) {
    const name = `${game.league}: ${game.homeTeam.name} against ${game.awayTeam.name}`;
    const results = game.markets[0]?.negRisk ? ['home', 'draw', 'away'] : ['home', 'away'];
    expect([name, readResults(game)]).toEqual([
      name,
      results.map((result) => ({
        color: result,
        pays: Array(game.esports ? 5 : 4).fill(result),
        isPriced: true,
        isInPlace: true,
      })),
    ]);
  }
});
