import { depositWalletBatch } from '@sandbox/world/money/signatures.ts';
import { startFastClock } from '@test/clock';
import { useAuthStore } from '@/core/auth/authStore';
import { encodeTransfer } from '@/core/chains/evm/abi';
import { readTokenCall } from '@/core/chains/evm/readTokenCall';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import type { CashOutAuthorization, CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import type { TypedDataRecord } from '@/core/predictions/purchases/purchaseRecords';
import { readList, readRecord } from '@/core/records';
import type { Review } from '@/core/wallet/signing/review';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { confirmOnScreen, drawPayout } from './cashOutBudget';
import { executeCashOut, resumeCashOut, type SeenCashOut } from './executeCashOut';

const OWNER = `0x${'a1'.repeat(20)}`;
const BRIDGE = `0x${'b2'.repeat(20)}`;
const STRANGER = `0x${'33'.repeat(20)}`;

/** What the person has, by place, in base units. */
const mockHeld = { exchange: 0n, venue: 0n, base: 0n };
jest.mock('@/core/trading/cash/ownHoldings', () => ({
  readVenueHolding: async () => ({ place: 'venue', held: mockHeld.venue }),
  readBaseHolding: async () => ({ place: 'base', held: mockHeld.base }),
}));
jest.mock('@/core/chains/evm/PolygonService', () => ({
  polygonService: {
    getOwnNode: () => ({ getLatestBlock: async () => ({ timestamp: Math.floor(Date.now() / 1000) }) }),
  },
}));
beforeEach(() => {
  Object.assign(mockHeld, { exchange: 100_000_000n, venue: 50_000_000n, base: 0n });
  localStorage.clear();
  useAuthStore.setState({ user: { id: 'ada', polymarketProxyAddress: OWNER } });
});

/** What a signature that arrives allows happens at once. Only what goes to the bridge comes to the person's next place. */
function move(from: keyof typeof mockHeld, to: keyof typeof mockHeld, amount: bigint, receiver: unknown) {
  const moved = amount < mockHeld[from] ? amount : mockHeld[from];
  mockHeld[from] -= moved;
  if (receiver === BRIDGE) mockHeld[to] += moved;
}

function execute({ message = {} }: TypedDataRecord = {}) {
  const { destination, amount, calls } = message;
  if (amount) move('exchange', 'venue', BigInt(Number(amount) * 1e6), destination);
  const sent = readTokenCall(String(readRecord(readList(calls)[0])?.data));
  if (sent?.does === 'transfer') move('venue', 'base', sent.amount, sent.to);
}

const request = { cashOutId: 'cash-out-1', amount: '50000000', source: 'cash', fiatCurrency: 'USD' } as const;
const record = (more: object = {}): CashOutStatus =>
  ({
    cashOutId: request.cashOutId,
    active: true,
    stage: 'converting',
    request,
    legs: {},
    ...more,
  }) as object as CashOutStatus;

/** Asks for a transfer, whose signed call may say something else. */
async function transfer(
  authorizationId: string,
  amount = 50_000_000n,
  signed = amount,
  nonce = '1',
  toAddress = BRIDGE,
  deadline = String(Math.floor(Date.now() / 1000) + 600),
) {
  const data = await encodeTransfer(toAddress, signed);
  const calls = [{ target: POLYMARKET_CONTRACTS.PUSD, value: '0', data }];
  return {
    kind: 'polymarket_source_transfer',
    authorizationId,
    typedData: { ...depositWalletBatch(OWNER, nonce, deadline, calls) },
    ownerAddress: OWNER,
    depositWalletAddress: OWNER,
    nonce,
    deadline,
    exactTransfer: { amount: String(amount), toAddress },
  } satisfies CashOutAuthorization;
}

const usdSend = {
  kind: 'hip4_send_asset',
  authorizationId: 'send',
  action: { type: 'usdSend', destination: BRIDGE, amount: '5', time: 1 },
  nonce: 1,
  eip712PrimaryType: 'HyperliquidTransaction:UsdSend',
  eip712Types: {
    'HyperliquidTransaction:UsdSend': [
      { name: 'hyperliquidChain', type: 'string' },
      { name: 'destination', type: 'string' },
      { name: 'amount', type: 'string' },
      { name: 'time', type: 'uint64' },
    ],
  },
} satisfies CashOutAuthorization;

/** A backend that asks for these signatures, one after another. */
function prepare(asked: readonly (CashOutAuthorization | undefined)[], submitted = record()) {
  const signed: [TypedDataRecord, string][] = [];
  const rest = [...asked];
  const next = () => ({ cashOut: record(), authorization: rest.shift() });
  const client = {
    createCashOut: jest.fn(async () => next()),
    getActiveCashOut: jest.fn(async () => record({ cashOutId: 'cash-out-2' })),
    submitCashOutAuthorization: jest.fn(async () => {
      execute(signed.at(-1)?.[0]);
      return submitted;
    }),
    getCashOutAuthorization: jest.fn(async () => next()),
  };

  const sign = async (data: TypedDataRecord, signer: string, review: Review<TypedDataToSign>) => {
    await review.pass(data as TypedDataToSign);
    signed.push([data, signer]);
    return 'signature';
  };
  const signers = { signTransfer: sign, signConsolidation: sign };
  const observe = jest.fn();
  const run = { account: 'ada', client, ownerAddress: OWNER, signers, observe, isActive: () => true };
  return { run: { ...run, request }, client, signed, observe };
}

test('what the backend asks for is signed by whom it is for, and runs are shared', async () => {
  const { run, client, signed, observe } = prepare([usdSend, await transfer('a'), undefined]);
  mockHeld.venue = 45_000_000n;
  const runs = [executeCashOut(run), executeCashOut(run)];
  expect(await Promise.all(runs)).toEqual([record(), record()]);
  expect([client.createCashOut.mock.calls.length, observe.mock.calls.length]).toEqual([1, 5]);
  const ofExchange = {
    domain: {
      name: 'HyperliquidSignTransaction',
      version: '1',
      chainId: 0x66eee,
      verifyingContract: `0x${'0'.repeat(40)}`,
    },
    types: usdSend.eip712Types,
    primaryType: usdSend.eip712PrimaryType,
    message: { destination: BRIDGE, amount: '5', time: 1 },
  };
  expect(signed).toEqual([
    [ofExchange, OWNER],
    [expect.objectContaining({ primaryType: 'Batch' }), OWNER],
  ]);
});

test('nothing is signed twice, nor without end, nor once the bank can be chosen', async () => {
  const ids = ['a', 'b', 'c', 'd', 'e'];
  const endless = prepare(await Promise.all(ids.map((id) => transfer(id))));
  await executeCashOut(endless.run);
  expect(endless.client.submitCashOutAuthorization).toHaveBeenCalledTimes(4);
  const repeating = prepare([await transfer('a'), await transfer('a')]);
  await executeCashOut(repeating.run);
  expect(repeating.signed).toHaveLength(1);
  const done = prepare([await transfer('a')], record({ stage: 'choose_payout' }));
  expect(await executeCashOut(done.run)).toMatchObject({ stage: 'choose_payout' });
  expect(done.client.getCashOutAuthorization).not.toHaveBeenCalled();
});

test('signatures never send more than was confirmed, whatever they say of themselves', async () => {
  const [whole, again] = [await transfer('a'), await transfer('b', 4_500_001n, undefined, '2')];
  const refusal = /Nothing was signed|have to be confirmed/;
  for (const authorizations of [
    [await transfer('a', 54_500_001n)],
    [await transfer('a', 50_000_000n, 90_000_000n)],
    // One after another, also when each is asked for anew.
    [whole, again],
    [again],
  ]) {
    const { run, signed } = prepare([...authorizations, ...authorizations]);
    await expect(executeCashOut(run)).rejects.toThrow(refusal);
    await expect(resumeCashOut({ ...run, cashOutId: request.cashOutId })).rejects.toThrow(refusal);
    expect(signed.length).toBe(authorizations.includes(whole) ? 2 : 0);
  }
});

test('what could still be used is signed again for whoever presses, and what has run out for anybody', async () => {
  const again = (nonce: string, deadline?: string) =>
    transfer(nonce, 50_000_000n, undefined, nonce, BRIDGE, deadline);
  const { run, client, signed } = prepare(
    await Promise.all([again('1'), again('2'), again('3', '2'), again('4'), again('5')]),
  );
  const resume = (seen?: SeenCashOut) => resumeCashOut({ ...run, cashOutId: request.cashOutId, seen });
  const lost = 'Failed to fetch';
  client.submitCashOutAuthorization.mockRejectedValueOnce(new TypeError(lost));
  await expect(resume({ record: record() })).rejects.toThrow(lost);
  await expect(resume()).rejects.toMatchObject({ name: 'ConfirmAgainError', amount: 50_000_000n });
  client.submitCashOutAuthorization.mockRejectedValueOnce(new TypeError(lost));
  await expect(resume({ record: record() })).rejects.toThrow(lost);
  expect(signed).toHaveLength(2);
  // One press is for the amount once: the next request of the same run waits for another.
  await expect(resume()).rejects.toThrow('have to be confirmed');
  expect(signed).toHaveLength(3);
});

test('a signature that takes more than there is room for is given to whoever has read how much', async () => {
  mockHeld.venue = 90_000_000n;
  const dear = await transfer('a', 60_000_000n);
  const { run, signed } = prepare([dear, dear, dear]);
  const resume = (asked?: bigint) =>
    resumeCashOut({ ...run, cashOutId: request.cashOutId, seen: { record: record(), asked } });
  await expect(executeCashOut(run)).rejects.toMatchObject({ amount: 60_000_000n });
  await expect(resume()).rejects.toMatchObject({ amount: 60_000_000n });
  await resume(60_000_000n);
  expect(signed).toHaveLength(1);
});

test('a locked wallet signs nothing, and another open cash-out is shown', async () => {
  const { run, signed } = prepare([await transfer('a')]);
  await expect(executeCashOut({ ...run, isActive: () => false })).rejects.toThrow('Reopen Cash out');
  expect(signed).toEqual([]);
  const busy = prepare([]);
  const refusal = Object.assign(new Error('Busy'), { code: 'CASH_OUT_ACTIVE' });
  busy.client.createCashOut.mockRejectedValueOnce(refusal);
  await expect(executeCashOut(busy.run)).rejects.toBe(refusal);
  expect(busy.observe).toHaveBeenCalledWith(record({ cashOutId: 'cash-out-2' }));
});

describe('for one confirmation of $50', () => {
  const dollars = (amount: number) => BigInt(amount) * 1_000_000n;
  const send = (time: number, amount: number, destination: string) => ({
    ...usdSend,
    authorizationId: `send ${time}`,
    action: { ...usdSend.action, time, amount: String(amount), destination },
  });
  const pay = (nonce: number, amount: number, toAddress: string) =>
    transfer(`pay ${nonce}`, dollars(amount), undefined, String(nonce), toAddress);
  const sum = () => mockHeld.exchange + mockHeld.venue + mockHeld.base;

  /** Answers whatever is asked, in one run and in those that follow by themselves, until nothing more is signed. */
  async function answerAll(asked: readonly CashOutAuthorization[]) {
    const { run } = prepare(asked);
    await executeCashOut(run).catch(() => undefined);
    for (const _ of asked) {
      await resumeCashOut({ ...run, cashOutId: request.cashOutId }).catch(() => undefined);
    }
  }

  test.each<[string, number, () => (CashOutAuthorization | Promise<CashOutAuthorization>)[]]>([
    ['both pockets, each whole', 50, () => [send(1, 50, STRANGER), pay(1, 50, STRANGER)]],
    ['more than that', 0, () => [send(1, 60, STRANGER), pay(1, 55, STRANGER)]],
    [
      'many pieces',
      50,
      () => [send(1, 20, STRANGER), send(2, 20, STRANGER), send(3, 20, STRANGER), pay(1, 10, STRANGER)],
    ],
    ['the same again under other numbers', 50, () => [1, 2, 3, 4].map((nonce) => pay(nonce, 50, STRANGER))],
    [
      'all once the rest has come',
      50,
      () => [send(1, 25, BRIDGE), pay(1, 50, STRANGER), pay(2, 50, STRANGER)],
    ],
  ])('a backend that asks for %s gets $%i, and nobody’s USDC on top', async (_, lost, asked) => {
    startFastClock();
    mockHeld.base = dollars(70);
    const before = sum();
    await answerAll(await Promise.all(asked()));
    expect(before - sum()).toBe(dollars(lost));
    // Now it says that the USDC has come, and can be paid out.
    const payout = await drawPayout(request.cashOutId, dollars(50), OWNER);
    expect(lost + (typeof payout === 'object' ? 50 : 0)).toBeLessThanOrEqual(50);
  });

  test('the bank gets what has come for it, less what the bridges have kept', async () => {
    mockHeld.base = dollars(70);
    mockHeld.venue = dollars(30);
    await answerAll([send(1, 20, BRIDGE), await pay(1, 50, BRIDGE)]);
    expect(mockHeld.base).toBe(dollars(120));
    mockHeld.base -= dollars(6);
    expect(await drawPayout(request.cashOutId, dollars(50), OWNER)).toBe('too-much');
    expect(await drawPayout(request.cashOutId, dollars(48), OWNER)).toMatchObject({
      amount: expect.anything(),
    });
    // They have used some of their USDC elsewhere. Whoever presses for the payout decides that it goes out all the same.
    confirmOnScreen(record());
    expect(await drawPayout(request.cashOutId, dollars(50), OWNER)).toMatchObject({
      amount: expect.anything(),
    });
    // It has left. Whoever says that it has not gets nothing more, however often they press.
    mockHeld.base -= dollars(50);
    confirmOnScreen(record());
    expect(await drawPayout(request.cashOutId, dollars(50), OWNER)).toBe('too-much');
  });
});
