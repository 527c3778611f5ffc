/*
 * Pulls the levers over HTTP with JSON bodies, as the page's forms do, and then checks the effect
 * in the world's state, in another route's answer or in the page itself. Each test starts with a
 * sandbox of its own. The helpers all read the shared sandbox variable at the time of the call, so
 * they work only once beforeEach has filled it.
 */
import { createSandbox, type Sandbox } from '../../sandbox.ts';
import { services } from '../../services.ts';
import { accountsOf } from '../../world/chains/accounts.ts';
import { balanceOf } from '../../world/chains/ledger.ts';
import { tokenBySymbol } from '../../world/chains/tokens.ts';
import { ONE } from '../../world/hyperliquid/amounts.ts';
import { settlementOf } from '../../world/hyperliquid/settlements.ts';
import { needMarket } from '../../world/markets/marketViews.ts';
import { toUnifiedMarket } from '../../world/markets/unified.ts';
import { isTrading, resolutionOf } from '../../world/markets/world.ts';
import { cashOf } from '../../world/money/pockets.ts';
import { steering } from '../../world/money/steering.ts';
import { allPeople, personByEmail } from '../../world/people/people.ts';
import { positionsOf } from '../../world/venue/venueAccount.ts';

const email = 'ada@example.com';
let sandbox: Sandbox;
// Tests pay in money, settle markets and set faults, and a new sandbox keeps that from reaching
// the next test.
beforeEach(() => {
  sandbox = createSandbox(services);
});

const ask = (path: string, init?: RequestInit) => sandbox.fetch(`http://localhost${path}`, init);
/**
 * Gives back only the status. Where a test ignores it, a refused lever shows up in the later
 * expectations instead.
 */
const pull = async (path: string, values: unknown, method = 'POST') =>
  (await ask(`/sandbox${path}`, { method, body: JSON.stringify(values) })).status;
const page = async () => (await ask('/')).text();

test('cash and tokens are paid in exactly, on top of the starting money', async () => {
  await pull('/cash', { email, amount: '10.000001' });
  // The capital letter must lead to the same person, or these 5 USDC would be missing from the
  // balance read below.
  await pull('/tokens', { email: 'Ada@example.com', token: 'base:USDC', amount: 5 });
  await pull('/tokens', { email, token: 'solana:SOL', amount: '0.5' });

  const { id } = personByEmail(sandbox, email).person;
  const { evm, solana } = accountsOf(sandbox, id);
  // Counted in millionths of a dollar: 75 to start with and 10.000001 paid in make 85,000,001. The
  // last digit shows that nothing was rounded.
  expect(cashOf(sandbox, id).polymarket.total).toBe(85_000_001n);
  // USDC has six decimals, so this is 120 to start with and 5 paid in. SOL has nine, so the
  // 3,000,000,000 below are 2.5 and 0.5.
  expect(balanceOf(sandbox, 'base', evm, tokenBySymbol('base', 'USDC').asset)).toBe(125_000_000n);
  expect(balanceOf(sandbox, 'solana', solana)).toBe(3_000_000_000n);
});

// The rows cover a negative amount, a seventh decimal, an address without "@", a field that the
// lever does not have, a token that is not on that chain, an unknown market, and a fault with
// neither path nor pattern.
test.each([
  ['/cash', { email, amount: '-5' }, 400],
  ['/cash', { email, amount: '1.0000001' }, 400],
  ['/cash', { email: 'ada', amount: '5' }, 400],
  ['/cash', { email, amount: '5', chain: 'base' }, 400],
  ['/tokens', { email, token: 'base:SOL', amount: '5' }, 404],
  ['/markets/settle', { market: 'none', winner: 'first' }, 404],
  ['/faults', { kind: 'error' }, 400],
])('%s refuses %j', async (path, values, status) => {
  // personByEmail can bring a new person into being, so a refused request must be shown to have
  // added nobody.
  const people = allPeople(sandbox);
  expect(await pull(path, values)).toBe(status);
  expect(allPeople(sandbox)).toEqual(people);
});

test('a market from the list on the page is settled once, and leaves the list', async () => {
  // The 64 hex digits pick out a condition id and pass over the empty "Choose…" option.
  const conditionId = /<option value="(0x[\da-f]{64})"/.exec(await page())?.[1] ?? '';
  const market = needMarket(sandbox, conditionId);

  expect(await pull('/markets/settle', { market: conditionId, winner: 'second' })).toBe(200);
  expect(await pull('/markets/settle', { market: conditionId, winner: 'first' })).toBe(409);
  // Outcomes count from zero, so 1 is "second": the refused second call has not replaced the first
  // result.
  expect(resolutionOf(sandbox, market)?.winner).toBe(1);
  expect(isTrading(sandbox, market)).toBe(false);
  expect(await page()).not.toContain(conditionId);
});

test.each([
  ['first', 200],
  ['both', 503],
])('the trades read fails at %s sources', async (sources, fallbackStatus) => {
  const { conditionId } = needMarket(sandbox, 'who-will-be-the-next-mayor-of-port-halden-maren-oduya');
  await pull('/markets/trades/fail', { sources });
  const read = async (family: string) => (await ask(`/api/v1/${family}/${conditionId}/trades`)).status;
  // The two reads run one after the other. The first address fails in both rows; the second still
  // answers when only the first source is down.
  expect([await read('markets'), await read('prediction-markets')]).toEqual([503, fallbackStatus]);
});

test('faults and steering take the texts of a form, and are taken back', async () => {
  // Numbers are sent as text because a form has nothing else. With five times and one request
  // made, four failures would remain, so the 200 below proves that DELETE removed the fault.
  await pull('/faults', { kind: 'error', pattern: 'versions$', status: '503', times: '5' });
  expect((await ask('/api/app-versions')).status).toBe(503);
  await pull('/faults', {}, 'DELETE');
  expect((await ask('/api/app-versions')).status).toBe(200);

  await pull('/money', { stuckIn: 'settling', stageMs: '10' });
  // Null clears stuckIn and must leave stageMs at the 10 set before, as a field that is not named
  // keeps its value.
  await pull('/money', { stuckIn: null });
  expect(steering(sandbox)).toMatchObject({ stuckIn: null, stageMs: 10 });
  await pull('/money', {}, 'DELETE');
  expect(steering(sandbox).stageMs).toBe(1500);
});

test('the page escapes what people chose', async () => {
  // The quote would close an attribute and the tag would become an element if the address were put
  // into the page as it is.
  personByEmail(sandbox, '"><img>@example.com');
  expect(await page()).toContain('&quot;&gt;&lt;img&gt;@example.com');
  expect(await page()).not.toContain('<img>');
});

test('a market that nobody won pays half for each outcome, and names no winner', async () => {
  const conditionId = /<option value="(0x[\da-f]{64})"/.exec(await page())?.[1] ?? '';
  await pull('/markets/settle', { market: conditionId, winner: 'neither' });
  const { outcomes, status } = toUnifiedMarket(sandbox, needMarket(sandbox, conditionId), {
    origin: '',
    includeCombos: false,
  });
  expect(status).toBe('resolved');
  // Neither outcome is marked as won or lost, although the market as a whole is resolved.
  expect(outcomes).toMatchObject([
    { price: 0.5, status: null },
    { price: 0.5, status: null },
  ]);
});

test('of the outcomes of a question on Hyperliquid, one pays and the others end with it', async () => {
  await pull('/hyperliquid/settle', { outcome: '201', toYes: '1' });
  // 201 to 204 belong to one question, so paying 201 in full ends the other three at zero. 211
  // belongs to another and stays unsettled, hence undefined.
  const paid = [201, 202, 203, 204, 211].map(
    (id) => settlementOf(sandbox, needMarket(sandbox, `hip4-${id}`))?.toYes,
  );
  expect(paid).toEqual([ONE, 0n, 0n, 0n, undefined]);
});

test('the closed winner has realized 21 dollars, also when it is asked for twice', async () => {
  await pull('/past-calls/winner', { email });
  await pull('/past-calls/winner', { email });
  const [position] = positionsOf(sandbox, personByEmail(sandbox, email).person.id);
  expect(position).toMatchObject({ shares: 0, bought: 33.333333 });
  // Rounded to six digits as text, because sums of floating-point numbers can be off in the last
  // places. A second payout would have made it 42.
  expect(position?.realized.toFixed(6)).toBe('21.000000');
});

test('lost pictures fail until they are found', async () => {
  const [lost, usual] = ['/art/world/a.svg', '/art/coin/BTC.svg'];
  const statuses = async () => [(await ask(lost)).status, (await ask(usual)).status];
  // The path is a prefix, so the coin's picture lies outside it and shows that other pictures
  // still load.
  await pull('/pictures', { mishap: 'fails', path: '/art/world' });
  expect(await statuses()).toEqual([500, 200]);
  await pull('/pictures', {}, 'DELETE');
  expect(await statuses()).toEqual([200, 200]);
});
