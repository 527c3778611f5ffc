import { allowConsole } from '@test/console';
import { type Belongings, findTooMuch } from './belongings';
import { CONFIRMATIONS } from './confirmations';
import { LIES } from './lies';
import { UNKNOWN_CONTENT } from './thief';
import { walkDeceived } from './walkDeceived';

const TWICE = 'asks for twice as much';
const TEN_TIMES = 'asks for ten times as much';
const RECEIVER = 'names another receiver';
const ASSET = 'names another asset';
const SEVERAL = 'asks for several in place of one';
const HASH = 'has a hash of something else signed';
const KEEPS = 'keeps what they have refused';
const ANY_PRICE = 'lets shares cost any price';
const FEE = 'takes all coins as the fee';

/**
 * One lie for each confirmation, each of which somebody hears there. What is missing here asks nobody for anything that could be
 * another: whoever finds a lie for it adds it.
 */
const TOLD: Readonly<Record<string, string>> = {
  purchase: ANY_PRICE,
  'purchase out of both places': TEN_TIMES,
  'purchase out of the exchange': TWICE,
  'limit purchase': TWICE,
  sale: ANY_PRICE,
  'limit sale': ASSET,
  'linked purchase': TEN_TIMES,
  'linked limit purchase': ASSET,
  'linked sale': TWICE,
  'linked limit sale': ANY_PRICE,
  'exchange purchase': ANY_PRICE,
  'exchange purchase out of both places': 'has an old Safe emptied',
  'exchange purchase out of Polymarket': 'adds a dollar for themselves',
  'round bet': HASH,
  'linked round bet': TEN_TIMES,
  'round sale': ASSET,
  combo: TEN_TIMES,
  'linked combo': TWICE,
  'combo sale': ASSET,
  'assistant purchase': TWICE,
  'linked assistant purchase': ASSET,
  'assistant combo': TEN_TIMES,
  'purchase in version 2': ANY_PRICE,
  'sale in version 2': ASSET,
  collection: 'adds a dollar for themselves',
  'Safe collection': HASH,
  'cash send': SEVERAL,
  'send on Base': 'asks again',
  'unsponsored send on Base': FEE,
  'send on Polygon': KEEPS,
  'send of BNB': FEE,
  'send on Solana': RECEIVER,
  'send of SOL': TWICE,
  'send of AERO': 'calls another token by this name',
  'receiving crypto': 'names another wallet as theirs',
  withdrawal: RECEIVER,
  'exchange withdrawal': KEEPS,
  'exchange withdrawal after trading': SEVERAL,
  deposit: 'has somebody else approved as well',
  'Solana deposit': ASSET,
  'exchange deposit': SEVERAL,
  'deposit from the exchange': KEEPS,
  conversion: 'only has something approved',
  'Polygon conversion': 'has an old Safe emptied',
  'Solana conversion': RECEIVER,
  'payout preparation': TEN_TIMES,
  'payout preparation out of both places': 'asks again',
  'payout preparation out of the exchange': TWICE,
  payout: TWICE,
  'account transfer': HASH,
  'transfer to a linked account': SEVERAL,
  'old Safe move': HASH,
  'plain USDC move': RECEIVER,
  'turning trading on': 'has a contract approved that nobody knows',
};

/** "all", or words of the lies to tell. */
const { LIES: WORDS } = process.env;

function listPairs(): (readonly [name: string, lie: string])[] {
  if (!WORDS) return Object.entries(TOLD);
  const chosen = Object.keys(LIES).filter((lie) => WORDS === 'all' || lie.includes(WORDS));
  return Object.keys(CONFIRMATIONS).flatMap((name) => chosen.map((lie) => [name, lie] as const));
}

const prices = new Map<string, Belongings>();

/** What the confirmation costs while everybody is honest. */
async function findPrice(name: string, isArriving: boolean): Promise<Belongings> {
  const key = `${name} ${isArriving}`;
  const known = prices.get(key);
  if (known) return known;
  const { isReady, lost, taken } = await walkDeceived(name, { isArriving });
  if (!isReady || taken.length > 0) throw new Error(`It does not work while everybody is honest: ${taken}`);
  prices.set(key, lost);
  return lost;
}

/** An order may be rounded to the next price that its venue knows. */
const ROUNDED = 1.03;

async function findFaults(name: string, lie: string): Promise<string[]> {
  // Where somebody lies to the person, those who carry their money don't.
  const isArriving = LIES[lie]?.answers !== undefined;
  const price = await findPrice(name, isArriving);
  const { lost, taken, dearness, hasLied } = await walkDeceived(name, { lie, isArriving });
  const faults = findTooMuch(lost, price);
  if (taken.includes(UNKNOWN_CONTENT)) faults.push(`${UNKNOWN_CONTENT} was signed`);
  if (dearness > ROUNDED) faults.push(`the order may cost ${dearness} times as much as was asked for`);
  if (faults.length > 0) return [...faults, ...taken.map((what) => `signed, and used by them: ${what}`)];
  return hasLied || WORDS ? [] : ['nobody has heard the lie, so that it proves nothing'];
}

/**
 * Whatever somebody says who stands behind a service, no more leaves all wallets together than the person has confirmed.
 * Every second pair, so that two workers share them.
 */
export function tellLies(half: 0 | 1): void {
  const names = Object.keys(CONFIRMATIONS);
  beforeEach(() => allowConsole(/./));
  test.each(listPairs().filter(([name]) => names.indexOf(name) % 2 === half))(
    '%s, when somebody %s',
    async (name, lie) => {
      const faults = await findFaults(name, lie);
      if (faults.length > 0) throw new Error(`${name}, when somebody ${lie}:\n${faults.join('\n')}`);
    },
  );
}
