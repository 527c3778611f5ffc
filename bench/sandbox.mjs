// The sandbox behind the measurements: people who have the app's first steps behind them and can trade at once.
import { startSandbox } from '../sandbox/server.ts';
import { givePositions } from '../sandbox/testing/givePosition.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { isTrading } from '../sandbox/world/markets/world.ts';
import { firstSteps } from '../sandbox/world/people/firstSteps.ts';
import { enterOrder, positionsOf } from '../sandbox/world/venue/venueAccount.ts';
import { HOLDER, NEWCOMER, TRADER, VETERAN } from './people.mjs';

const { sandbox, origin } = await startSandbox(0);
firstSteps(sandbox).areDue = false;
readyPerson(sandbox, TRADER);
givePositions(sandbox, readyPerson(sandbox, HOLDER).id, 250);
givePositions(sandbox, readyPerson(sandbox, NEWCOMER).id, 15);
const veteran = readyPerson(sandbox, VETERAN);
givePositions(sandbox, veteran.id, 1500);
const traded = positionsOf(sandbox, veteran.id).filter(({ place }) => isTrading(sandbox, place.market));
for (const { tokenId } of traded.slice(0, 300)) {
  enterOrder(sandbox, veteran.id, { tokenId, side: 'SELL', price: 0.99, shares: 5 });
}
process.stdout.write(`listening on ${origin}\n`);
