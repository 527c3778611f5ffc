/*
 * Runs the client's account, position and approval operations against a sandbox and checks both
 * ends: what leaves through `fetch` and what the client makes of the answers. Each test gets a
 * fresh trader, and those that look at requests call `watch` before their first call. The cash
 * tests at the end need no requests; they give values straight to `parsePredictionCash`.
 */
import { settleMarket } from '../../../../sandbox/world/markets/world.ts';
import { connectTrader, type Trader, told } from '../trader.fixture';
import { parsePredictionCash } from './positionsAndCash';

let trader: Trader;
beforeEach(() => {
  trader = connectTrader();
});
afterEach(() => trader.sandbox.disconnect());

/**
 * The slash and the question mark are there on purpose: unescaped, they would split the path or
 * begin a query.
 */
const account = { predictionAccountId: 'managed/?1', predictionAccountRevision: 7 };

/** Notes every request on its way to the sandbox. */
function watch() {
  const sent: { url: URL; body: unknown; headers: Headers }[] = [];
  // Keeps the `fetch` in place at this moment and forwards to it, so `watch` has to run after the
  // trader is connected.
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    // A request without a text body is noted with `undefined`, as reads are.
    const body = typeof init?.body === 'string' ? JSON.parse(init.body) : undefined;
    sent.push({ url: new URL(String(input)), body, headers: new Headers(init?.headers) });
    return send(input, init);
  };
  return sent;
}

// Follows one funding through its five calls. The order matters: the id from the prepared
// operation is part of every later path, and `sent[0]` to `sent[2]` count on the requests going
// out in this sequence.
test('a funding operation is prepared, allowed, submitted and followed', async () => {
  const { client } = trader;
  const sent = watch();
  const wallet = { walletAccountId: 'wallet-1', walletAccountRevision: 3 };
  expect(await client.getPredictionRelayFundingReadiness({ ...account, ...wallet })).toMatchObject({
    ready: true,
  });
  expect(sent[0]?.url.pathname).toBe('/api/v2/prediction-accounts/managed%2F%3F1/funding-readiness');
  expect(sent[0]?.url.searchParams.get('predictionAccountRevision')).toBe('7');

  type Operation = { operationId: string; state: string };
  const prepared = await told<Operation>(
    client.preparePredictionRelayFunding({ ...account, amount: '5' }, 'key-1'),
  );
  // The account id has gone into the path and must not appear in the body again.
  expect(sent[1]?.body).toEqual({ predictionAccountRevision: 7, amount: '5' });
  const operation = { ...account, fundingOperationId: prepared.operationId };
  await client.createPredictionRelayFundingSigningCapability({ ...operation, scope: 'send' }, 'key-2');
  expect(sent[2]?.body).toEqual({ predictionAccountRevision: 7, scope: 'send' });
  expect(await client.submitPredictionRelayFunding(operation, 'key-3')).toMatchObject({ state: 'submitted' });
  trader.pass(3000);
  // The read wants the wallet's revision as well, which the writes before it did without.
  const read = { ...operation, walletAccountRevision: 3 };
  expect(await client.getPredictionRelayFundingOperation(read)).toMatchObject({ state: 'confirmed' });
  // A set of one value shows that all five requests named the same contract version.
  const contracts = new Set(sent.map(({ headers }) => headers.get('x-nuvra-contract-version')));
  expect(contracts.size).toBe(1);
});

test('readiness and settlements are submitted with what was signed', async () => {
  const { client, sandbox } = trader;
  const readiness = { ...account, operationId: 'readiness-1' };
  await client.submitAccountReadinessOperation({ ...readiness, signedTransactions: ['0x1'] }, 'key-1');
  expect(await client.getAccountReadinessOperationSubmission(readiness)).toMatchObject({
    transactionCount: 1,
  });

  const market = trader.market();
  const condition = { conditionId: market.conditionId, outcomeTokenId: market.tokenIds[0] };
  // The market is still open here, so preparing is refused with 409. After `settleMarket` the same
  // condition is accepted, under a new key.
  await expect(
    client.preparePredictionConditionSettlement({ ...account, ...condition }, 'key-2'),
  ).rejects.toMatchObject({ status: 409, code: 'CONDITION_NOT_RESOLVED' });
  settleMarket(sandbox, market, 0);
  const { operationId } = await told<{ operationId: string }>(
    client.preparePredictionConditionSettlement({ ...account, ...condition }, 'key-3'),
  );
  const settlement = { ...account, settlementOperationId: operationId };
  await client.submitPredictionConditionSettlement({ ...settlement, signedTransactions: [] }, 'key-4');
  trader.pass(3000);
  expect(await client.getPredictionConditionSettlement(settlement)).toMatchObject({ state: 'confirmed' });
});

// Options left out must leave no empty parameter behind, while `offset: 0` is a real value and has
// to arrive as '0'. `user` goes out as `address`, and a list of states as one text with commas.
// The fourth request is made but not compared.
test('position reads send what was asked for and nothing else', async () => {
  const { client } = trader;
  const sent = watch();
  await client.getPositions('polymarket', '0xabc');
  await client.getPositions('polymarket', '0xabc', { offset: 0, includeArchived: true });
  await client.getComboPositions({ user: '0xabc', status: ['OPEN', 'PARTIAL'] });
  await client.getMarketPositions({ market: trader.market().conditionId, limit: 5 });
  expect(sent.slice(0, 3).map(({ url }) => Object.fromEntries(url.searchParams))).toEqual([
    { platform: 'polymarket', address: '0xabc' },
    { platform: 'polymarket', address: '0xabc', offset: '0', includeArchived: 'true' },
    { address: '0xabc', status: 'OPEN,PARTIAL' },
  ]);
});

test('the same signed approval always has the same key', async () => {
  const sent = watch();
  const body = { signature: '0x1', address: '0xabc', proxyAddress: '0xABC', nonce: '0', deadline: '99' };
  const { deadline, ...incomplete } = body;
  // Three cases: a key derived from the body, a key of the caller's that wins over it, and a body
  // without a deadline, from which no key can be derived.
  for (const [record, key] of [[body], [body, 'own'], [incomplete]] as const) {
    // The answer does not matter, as only the headers sent are compared, so a refusal is
    // swallowed.
    await trader.client.executeApprovals(record, key).catch(() => undefined);
  }
  expect(sent.map(({ headers }) => headers.get('x-idempotency-key'))).toEqual([
    'approval:0xabc:0:99',
    'own',
    null,
  ]);
});

const pocket = {
  pocket: 'polymarket_managed_pusd',
  availableUsd: null,
  reservedUsd: '0',
  pendingUsd: '0',
  state: 'partial',
  observedAt: null,
};
const cash = {
  version: 'prediction-cash-v1',
  nominalTotalUsd: '1.0123456789',
  availableTotalUsd: null,
  reservedTotalUsd: '0',
  pendingTotalUsd: '0',
  pockets: [pocket],
};

// 1e-7 is the telling case: plain conversion to text would give '1e-7', which is no valid amount.
// `places` stays a number because its name does not end in `Usd`.
test('cash that is told in numbers is read as the same texts', () => {
  const inNumbers = {
    ...cash,
    nominalTotalUsd: 1.0123456789,
    reservedTotalUsd: 0,
    pockets: [{ ...pocket, availableUsd: 12.5, pendingUsd: 1e-7, places: 6 }],
  };
  expect(parsePredictionCash(inNumbers)).toEqual({
    ...cash,
    pockets: [{ ...pocket, availableUsd: '12.5', pendingUsd: '0.0000001', places: 6 }],
  });
});

// A missing total is refused although null is accepted: unknown has to be said outright. The
// negative number shows that writing amounts out as texts does not get them past the check.
test.each<[string, unknown, boolean]>([
  ['complete', cash, true],
  ['of another version', { ...cash, version: 'v2' }, false],
  ['without its available total', { ...cash, availableTotalUsd: undefined }, false],
  ['negative', { ...cash, reservedTotalUsd: '-1' }, false],
  ['a negative number', { ...cash, reservedTotalUsd: -1 }, false],
  ['in an unknown pocket', { ...cash, pockets: [{ ...pocket, pocket: 'purse' }] }, false],
  ['observed at no time', { ...cash, pockets: [{ ...pocket, observedAt: '' }] }, false],
  ['a list', [cash], false],
])('cash that is %s is read or refused', (_, value, isGood) => {
  // `toBe` asks for the very same object: cash that is already in good form is returned without a
  // copy.
  if (isGood) expect(parsePredictionCash(value)).toBe(value);
  else
    expect(() => parsePredictionCash(value)).toThrow(
      expect.objectContaining({ status: 502, code: 'INVALID_RESPONSE' }),
    );
});
