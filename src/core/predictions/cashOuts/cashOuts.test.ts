/*
 * Takes cash-outs through their stages against the sandbox backend, then feeds hand-made records
 * to the readers. The first tests share one pattern: create, sign the authorization that comes
 * back, let time pass and ask again. Later ones start from one valid record and damage a single
 * part of it, so that a refusal can be traced to that part. The last test puts sound records
 * behind the wrong calls, to show that the client also compares an answer with what it asked for.
 */
import { orderPayout, payDeposit } from '../../../../sandbox/testing/payout.ts';
import { steerMoney } from '../../../../sandbox/world/money/steering.ts';
import { connectTrader, type Trader } from '../trader.fixture';
import { parseCashOutAuthorization, parseCashOutEnvelope, parseCashOutStatus } from './cashOutReaders';
import type { CashOutAuthorization, CreateCashOutRequest } from './cashOutRecords';

/**
 * Made anew before each test and disconnected after it, so money moved or faults set in one test
 * do not reach the next.
 */
let trader: Trader;
beforeEach(() => {
  trader = connectTrader();
});
afterEach(() => trader.sandbox.disconnect());

/**
 * The amount is in USDC base units, with six decimals: 50000000 is 50 dollars.
 */
const request: CreateCashOutRequest = {
  cashOutId: 'cash-out-0001',
  amount: '50000000',
  source: 'cash',
  fiatCurrency: 'USD',
};

/** Signs what the backend asks for and sends it back. */
async function authorize(authorization: CashOutAuthorization | undefined, cashOutId = request.cashOutId) {
  // An absent authorization means that no signature is needed, so a test that gets here without
  // one has taken a wrong turn.
  if (!authorization) throw new Error('Nothing to sign');
  const { kind, authorizationId } = authorization;
  let typedData: object;
  if (kind === 'polymarket_source_transfer') typedData = authorization.typedData;
  else {
    // The type is taken out of the action before signing. The primary type and the type table,
    // both from the authorization, describe the fields that remain.
    const { type, ...message } = authorization.action;
    typedData = {
      domain: {
        name: 'HyperliquidSignTransaction',
        version: '1',
        chainId: 421614,
        verifyingContract: '0x0000000000000000000000000000000000000000',
      },
      types: authorization.eip712Types,
      primaryType: authorization.eip712PrimaryType,
      message,
    };
  }
  const signature = await trader.sign(typedData);
  return trader.client.submitCashOutAuthorization(cashOutId, { kind, authorizationId, signature });
}

// The order of calls matters here, because a report moves the cash-out on only when the sandbox
// already holds what is reported.
test('a cash-out is signed, converted, paid out and settled', async () => {
  const { client } = trader;
  const created = await client.createCashOut(request);
  expect(created.cashOut).toMatchObject({
    stage: 'awaiting_transfer_signature',
    nextAction: 'SIGN_TRANSFER',
  });
  expect((await authorize(created.authorization)).stage).toBe('converting');
  trader.pass(1500);
  // Once the transfer has been converted there is nothing left to sign, and the person's choice of
  // a payout is awaited.
  expect((await client.getCashOutAuthorization(request.cashOutId)).authorization).toBeUndefined();
  expect((await client.getActiveCashOut())?.stage).toBe('choose_payout');

  // Nobody has chosen a bank yet.
  expect((await client.reportCashOutPayout(request.cashOutId)).stage).toBe('choose_payout');
  // The payout order is placed under the cash-out's own id, which is how the next report finds it
  // and moves on to "finish_sending".
  const sale = orderPayout(trader.sandbox, trader.personId, request.cashOutId, '50');
  const { stage, legs } = await client.reportCashOutPayout(request.cashOutId);
  expect(stage).toBe('finish_sending');
  expect(legs.payout).toMatchObject({ partnerOrderId: request.cashOutId, depositAmount: '50.00000000' });
  // A hash with no deposit behind it is refused, so the real deposit has to be paid before it is
  // reported.
  await expect(client.reportCashOutDeposit(request.cashOutId, { txHash: '0xabc' })).rejects.toMatchObject({
    code: 'CASH_OUT_DEPOSIT_NOT_FOUND',
  });
  const txHash = payDeposit(trader.sandbox, sale);
  const sent = await client.reportCashOutDeposit(request.cashOutId, { txHash });
  expect(sent).toMatchObject({ state: 'sent', active: true });
  // Once the money is sent, giving up is no longer possible, though the cash-out is still active.
  await expect(client.abandonCashOut(request.cashOutId)).rejects.toMatchObject({
    status: 409,
    code: 'CASH_OUT_ALREADY_SENT',
  });
  trader.pass(1500);
  expect(await client.getCashOut(request.cashOutId)).toMatchObject({ state: 'settled', active: false });
  expect(await client.getActiveCashOut()).toBeUndefined();
  expect((await client.getPredictionCash()).availableTotalUsd).toBe('65');
});

// The amount is 100 dollars, more than can be taken without the cash on Hyperliquid. That makes
// two signatures necessary: the first brings the cash over, and the second, offered only after the
// wait, starts the transfer that the first test begins with.
test('cash on Hyperliquid is brought over first, when it is needed', async () => {
  const { client } = trader;
  const created = await client.createCashOut({ ...request, amount: '100000000' });
  expect(created.cashOut).toMatchObject({ stage: 'consolidating', nextAction: 'SIGN_CONSOLIDATION' });
  expect(created.authorization?.kind).toBe('hip4_send_asset');
  expect(await authorize(created.authorization)).toMatchObject({
    stage: 'consolidating',
    nextAction: 'WAIT',
  });
  trader.pass(1500);
  const next = await client.getCashOutAuthorization(request.cashOutId);
  expect(next.authorization?.kind).toBe('polymarket_source_transfer');
  expect((await authorize(next.authorization)).stage).toBe('converting');
});

test('a second cash-out waits, an abandoned one is followed while money is under way', async () => {
  const { client, sandbox } = trader;
  const { authorization } = await client.createCashOut(request);
  await expect(client.createCashOut({ ...request, cashOutId: 'cash-out-0002' })).rejects.toMatchObject({
    code: 'CASH_OUT_ACTIVE',
  });
  // Holds the conversion where it is, so that even after a long wait the money is still under way
  // when the cash-out is abandoned.
  steerMoney(sandbox, { stuckIn: 'converting' });
  await authorize(authorization);
  trader.pass(60_000);
  // Abandoning here only dismisses the cash-out for the person. Its stage stays "converting" and
  // it is still tracked.
  expect(await client.abandonCashOut(request.cashOutId)).toMatchObject({
    stillTracking: true,
    cashOut: { stage: 'converting', clientDismissed: true },
  });
  // The refused second request left no record behind.
  await expect(client.getCashOut('cash-out-0002')).rejects.toMatchObject({ status: 404 });
});

/**
 * The total comes as a decimal text and is made a number so that amounts can be subtracted from
 * it.
 */
const available = async () => Number((await trader.client.getPredictionCash()).availableTotalUsd);

test('cash that does not reach the bank is still there, wherever the cash-out ended', async () => {
  const { client, sandbox } = trader;
  const before = await available();
  const create = (cashOutId: string) => client.createCashOut({ ...request, cashOutId, amount: '100000000' });

  // Given up after the cash came over from the other venue.
  const first = await create(request.cashOutId);
  await authorize(first.authorization);
  // Bringing cash over from the other venue moves it within the total, so the sum must not change,
  // neither now nor after the cash-out is abandoned.
  expect(await available()).toBe(before);
  trader.pass(1500);
  const { authorization } = await client.getCashOutAuthorization(request.cashOutId);
  await client.abandonCashOut(request.cashOutId);
  expect(await available()).toBe(before);
  // This authorization was handed out before the cash-out was abandoned, so its signature comes
  // too late and must not move money.
  await expect(authorize(authorization)).rejects.toMatchObject({ code: 'CASH_OUT_AUTHORIZATION_STALE' });

  // Failed on its way, signed for twice at once.
  steerMoney(sandbox, { endsIn: 'failed' });
  const { authorization: asked, cashOut } = await create('cash-out-0003');
  // Both signatures go out together and allSettled waits for the two results, where Promise.all
  // would reject at the first failure. Either may win, hence the sorted statuses. The total then
  // falls by 100 and not by 200, which shows that the transfer was taken once.
  const signing = await Promise.allSettled([1, 2].map(() => authorize(asked, cashOut.cashOutId)));
  expect(signing.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected']);
  expect(await available()).toBe(before - 100);
  trader.pass(1500);
  expect(await client.getCashOut(cashOut.cashOutId)).toMatchObject({ state: 'failed' });
  // The failed cash-out gives its 100 dollars back.
  expect(await available()).toBe(before);
});

const now = '2026-03-02T12:00:00Z';
/**
 * A valid record that the cases below spread and change. While the state is "owed" the stage may
 * differ from it, as "converting" does here.
 */
const owed = {
  version: 'cash-out-v1',
  cashOutId: 'cash-out-0001',
  state: 'owed',
  stage: 'converting',
  active: true,
  clientDismissed: false,
  revision: 2,
  createdAt: now,
  updatedAt: now,
  nextAction: 'WAIT',
  request: { amount: '50000000', source: 'cash', recipientAddress: '0xabc' },
  legs: {},
};
const payout = { partnerOrderId: 'cash-out-0001', providerOrderId: 'order-1' };
/**
 * Beyond "owed", state and stage must be the same, and "sent" also needs the provider's order id
 * that this payout carries.
 */
const sent = { ...owed, state: 'sent', stage: 'sent', legs: { payout } };
const consolidation = {
  relayRequestId: '',
  sourceDebitRaw: '1',
  minimumCreditUsd: '0.5',
  quoteExpiresAt: now,
};
const invalid = { status: 502, code: 'INVALID_RESPONSE', message: 'Invalid cash-out response' };

// Several cases break a rule between fields rather than a field. "Settled in the stage before" has
// the state "settled" but keeps the stage "sent". An active record must have a next action, and an
// inactive one must be settled or failed, so "owed" with active set to false is refused.
test.each<[string, unknown, boolean]>([
  ['owed', owed, true],
  ['owed with a leg', { ...owed, legs: { consolidation } }, true],
  ['sent', sent, true],
  ['settled', { ...sent, state: 'settled', stage: 'settled', active: false, nextAction: 'NONE' }, true],
  ['settled in the stage before', { ...sent, state: 'settled', active: false, nextAction: 'NONE' }, false],
  ['owed but inactive', { ...owed, active: false }, false],
  ['active with nothing to do', { ...owed, nextAction: 'NONE' }, false],
  ['sent without the provider’s order', { ...sent, legs: { payout: { partnerOrderId: 'x' } } }, false],
  [
    'sent with an empty provider’s order',
    { ...sent, legs: { payout: { ...payout, providerOrderId: '' } } },
    false,
  ],
  ['with a payout that names no order', { ...owed, legs: { payout: { depositAmount: '1' } } }, false],
  ['with a list for legs', { ...owed, legs: [] }, false],
  ['without legs', { ...owed, legs: undefined }, false],
  [
    'with an unreadable date',
    { ...owed, legs: { consolidation: { ...consolidation, creditedAt: 'soon' } } },
    false,
  ],
  ['with a fraction of a base unit', { ...owed, request: { ...owed.request, amount: '50.5' } }, false],
  ['with a leading zero', { ...owed, request: { ...owed.request, amount: '050' } }, false],
  ['without a revision', { ...owed, revision: undefined }, false],
])('a cash-out that is %s is read or refused', (_, value, isGood) => {
  // With toBe the reader must return the very object it was given, which holds because these
  // records contain no null to remove.
  if (isGood) expect(parseCashOutStatus(value)).toBe(value);
  else expect(() => parseCashOutStatus(value)).toThrow(expect.objectContaining(invalid));
});

// Nulls are removed at any depth before the schema is applied: the transfer goes, and so does the
// date inside the consolidation. The undefined payout is allowed by the schema and ignored by
// toEqual.
test('what a cash-out has not got yet may be null', () => {
  const legs = { consolidation: { ...consolidation, creditedAt: null }, transfer: null, payout: undefined };
  expect(parseCashOutStatus({ ...owed, legs })).toEqual({ ...owed, legs: { consolidation } });
});

/**
 * The smallest authorization of its kind. The type table must hold a list under the name of the
 * primary type, but that list may be empty.
 */
const usdSend = {
  kind: 'hip4_send_asset',
  authorizationId: 'a',
  action: {},
  nonce: 1,
  eip712PrimaryType: 'HyperliquidTransaction:UsdSend',
  eip712Types: { 'HyperliquidTransaction:UsdSend': [] },
};

test('an authorization is complete, or absent, or refused', () => {
  expect(parseCashOutEnvelope({ cashOut: owed })).toEqual({ cashOut: owed, authorization: undefined });
  expect(parseCashOutAuthorization(usdSend)).toBe(usdSend);
  // In turn: a nonce that is not positive, a type table without the primary type, a kind nobody
  // knows, and a known kind whose own fields are missing.
  for (const damaged of [
    { ...usdSend, nonce: 0 },
    { ...usdSend, eip712Types: {} },
    { ...usdSend, kind: 'another' },
    { ...usdSend, kind: 'polymarket_source_transfer' },
  ]) {
    expect(() => parseCashOutAuthorization(damaged)).toThrow(expect.objectContaining(invalid));
  }
});

test('an answer about another cash-out, or another amount, is refused', async () => {
  const { client, sandbox } = trader;
  const answerWith = (body: unknown) =>
    sandbox.faults.add({ kind: 'error', status: 200, path: '/api/v1/funding/cash-outs', body });
  // The code is the one the readers use, but the message is different. The record itself reads
  // well, and it is the comparison with the request that fails.
  const refused = {
    code: 'INVALID_RESPONSE',
    message: expect.stringContaining('invalid prediction execution'),
  };
  // The answer is about "cash-out-0001" and 50000000 base units. The first call asks for 50 base
  // units, the others name another cash-out.
  const calls = [
    () => client.createCashOut({ ...request, amount: '50' }),
    () => client.createCashOut({ ...request, cashOutId: 'cash-out-0002' }),
    () => client.getCashOutAuthorization('cash-out-0002'),
    () => client.reportCashOutPayout('cash-out-0002'),
  ];
  for (const call of calls) {
    answerWith({ cashOut: owed });
    await expect(call()).rejects.toMatchObject(refused);
  }
  // The text "true" is not the boolean, so it does not count as still tracking. The cash-out
  // itself is accepted, as it is the one asked about.
  answerWith({ cashOut: owed, stillTracking: 'true' });
  expect((await client.abandonCashOut('cash-out-0001')).stillTracking).toBe(false);
});
