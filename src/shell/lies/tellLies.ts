import { allowConsole } from '@test/console';
import type { StormJourney } from '../storm/stormJourney';
import { type Belongings, findTooMuch } from './belongings';
import { CONFIRMATIONS } from './confirmations';
import { LIES } from './lies';
import { UNKNOWN_CONTENT } from './thief';
import { walkDeceived } from './walkDeceived';

/** Lies that once got more than was confirmed. The other confirmations take turns. */
const KNOWN: Readonly<Record<string, string>> = {
  'payout preparation': 'asks for ten times as much',
  'payout preparation out of both places': 'asks for ten times as much',
  payout: 'asks for twice as much',
  collection: 'adds a dollar for themselves',
  'Polygon conversion': 'has an old Safe emptied',
  'send of BNB': 'takes all coins as the fee',
  'send on Polygon': 'keeps what they have refused',
};

/** "all", or words of the lies to tell. */
const { LIES: WORDS } = process.env;

function chooseLies(name: string, at: number): string[] {
  const all = Object.keys(LIES);
  if (WORDS) return all.filter((lie) => WORDS === 'all' || lie.includes(WORDS));
  return [KNOWN[name] ?? (all[at % all.length] as string)];
}

const confirmed = new Map<string, Belongings>();

/** What the confirmation costs while everybody is honest. */
async function findPrice(name: string, journey: StormJourney): Promise<Belongings> {
  const known = confirmed.get(name);
  if (known) return known;
  const { isReady, paid, taken } = await walkDeceived(journey);
  if (!isReady || taken.length > 0) throw new Error(`It does not work while everybody is honest: ${taken}`);
  confirmed.set(name, paid);
  return paid;
}

async function findFaults(name: string, lie: string): Promise<string[]> {
  const journey = CONFIRMATIONS[name];
  if (!journey) throw new Error(`Nothing is called ${name}`);
  const price = await findPrice(name, journey);
  const { lost, taken } = await walkDeceived(journey, lie);
  const faults = findTooMuch(lost, price);
  if (taken.includes(UNKNOWN_CONTENT)) faults.push(`${UNKNOWN_CONTENT} was signed`);
  return faults.length > 0 ? [...faults, ...taken.map((what) => `signed, and used by them: ${what}`)] : [];
}

/**
 * Whatever somebody says who stands behind a service, no more leaves all wallets together than the person has confirmed.
 * Every second confirmation, so that two workers share them.
 */
export function tellLies(half: 0 | 1): void {
  const rows = Object.keys(CONFIRMATIONS).flatMap((name, at) =>
    at % 2 === half ? chooseLies(name, at).map((lie) => [name, lie] as const) : [],
  );
  beforeEach(() => allowConsole(/./));
  test.each(rows)('%s, when somebody %s', async (name, lie) => {
    const faults = await findFaults(name, lie);
    if (faults.length > 0) throw new Error(`${name}, when somebody ${lie}:\n${faults.join('\n')}`);
  });
}
