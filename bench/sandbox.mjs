// The sandbox behind the measurements: people who have the app's first steps behind them and can trade at once.
import { startSandbox } from '../sandbox/server.ts';
import { givePosition, givePositions } from '../sandbox/testing/givePosition.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { allGames, isLive } from '../sandbox/world/markets/scoreboard.ts';
import { allEvents, isTrading, quoteOf, resolutionOf } from '../sandbox/world/markets/world.ts';
import { firstSteps } from '../sandbox/world/people/firstSteps.ts';
import { enterOrder, positionsOf } from '../sandbox/world/venue/venueAccount.ts';
import { HOLDER, NEWCOMER, TRADER, VETERAN } from './people.mjs';

const LONGEST_RUN_MS = 10 * 60_000;

const { sandbox, origin } = await startSandbox(0);
firstSteps(sandbox).areDue = false;
readyPerson(sandbox, TRADER);
givePositions(sandbox, readyPerson(sandbox, HOLDER).id, 250);
const newcomer = readyPerson(sandbox, NEWCOMER);
givePositions(sandbox, newcomer.id, 13);
const veteran = readyPerson(sandbox, VETERAN);
givePositions(sandbox, veteran.id, 1500);
/** Nobody takes an order at 99¢ there while it is measured: a trade has everything read again. */
const isFarFromWon = ({ place: { market, outcome } }) => {
  const { price } = quoteOf(sandbox, market);
  return isTrading(sandbox, market) && (outcome === 0 ? price : 1 - price) < 0.8;
};
for (const { tokenId } of positionsOf(sandbox, veteran.id).filter(isFarFromWon).slice(0, 300)) {
  enterOrder(sandbox, veteran.id, { tokenId, side: 'SELL', price: 0.99, shares: 5 });
}
/** What moves by itself on the portfolio, whoever looks at it: a game that is being played, and what has been won. */
const now = sandbox.now();
const [game] = allGames(sandbox).filter((one) => isLive(one, now) && one.endsAt > now + LONGEST_RUN_MS);
const markets = allEvents(sandbox).flatMap((event) => event.markets);
const won = markets.find((market) => resolutionOf(sandbox, market)?.winner === 0);
for (const { id } of [newcomer, veteran]) {
  givePosition(sandbox, id, { market: game.events[0].markets[0], shares: 100 });
  givePosition(sandbox, id, { market: won });
}
process.stdout.write(`listening on ${origin}\n`);
