import type { HubGame } from '@/core/sports/hubGame';
import { getLeagueDisplay } from '@/core/sports/leagues';
import { getSportsTokenPrice } from '@/core/sports/live/sportsPrices';
import { inEnglish } from '@/core/translate';
import type { MarketSignalShareInput } from '@/features/share/cards/marketSignalCard';
import { buildWinnerOutcomes, getWinnerPairs } from '../winner/winnerOutcomes';

/** The shared card has colours of its own. */
const NO_COLORS = { home: '', away: '', draw: '', other: '' };

/**
 * Who is likely to win, at the prices that the page shows just now, or who has won. In English, as the rest of the card,
 * which knows the draw by its name.
 */
export function describeSharedGame(game: HubGame): MarketSignalShareInput {
  const { gameId, slug, league, homeTeam, awayTeam } = game;
  const prices = new Map(getWinnerPairs(game).map(({ tokenId }) => [tokenId, getSportsTokenPrice(tokenId)]));
  const results = buildWinnerOutcomes(game, prices, NO_COLORS, inEnglish);
  const isOver = results.length > 0 && results.every(({ market }) => market.closed);
  const outcomes = results.map(({ label, price, market, index }) => ({
    label,
    // Nobody bids in a market that has closed. Its record says what it pays.
    probability: isOver ? market.outcomePrices[index] : price,
    tokenId: market.clobTokenIds[index],
  }));
  const isDecided = outcomes.some(({ probability }) => probability === 1);
  return {
    slug: slug || gameId,
    sportsGameId: gameId,
    question: `${homeTeam.name} vs ${awayTeam.name}`,
    category: getLeagueDisplay(league).name,
    status: isOver ? (isDecided ? 'resolved' : 'closed') : 'open',
    outcomes,
    route: { type: 'sportsGame', gameId },
  };
}
