// The sandbox behind the measurements: two people who have the app's first steps behind them and can trade at once.
import { startSandbox } from '../sandbox/server.ts';
import { givePositions } from '../sandbox/testing/givePosition.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { firstSteps } from '../sandbox/world/people/firstSteps.ts';
import { HOLDER, TRADER } from './people.mjs';

const { sandbox, origin } = await startSandbox(0);
firstSteps(sandbox).areDue = false;
readyPerson(sandbox, TRADER);
givePositions(sandbox, readyPerson(sandbox, HOLDER).id, 250);
process.stdout.write(`listening on ${origin}\n`);
