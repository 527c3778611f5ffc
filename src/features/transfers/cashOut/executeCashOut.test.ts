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
import { drawPayout } from './cashOutBudget';
import { executeCashOut, resumeCashOut } from './executeCashOut';

const OWNER = `0x${'a1'.repeat(20)}`;
const BRIDGE = `0x${'b2'.repeat(20)}`;
const STRANGER = `0x${'33'.repeat(20)}`;

/** What the person has, by place, in base units. */
const mockHeld = { exchange: 0n, venue: 0n, base: 0n };
jest.mock('@/core/trading/cash/ownHoldings', () => ({
  readVenueHolding: async () => ({ place: 'venue', held: mockHeld.venue }),
  readBaseHolding: async () => ({ place: 'base', held: mockHeld.base }),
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
) {
  const data = await encodeTransfer(toAddress, signed);
  const calls = [{ target: POLYMARKET_CONTRACTS.PUSD, value: '0', data }];
  return {
    kind: 'polymarket_source_transfer',
    authorizationId,
    typedData: { ...depositWalletBatch(OWNER, nonce, '2', calls) },
    ownerAddress: OWNER,
    depositWalletAddress: OWNER,
    nonce,
    deadline: '2',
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
  const [whole, again] = [await transfer('a'), await transfer('b', 1n, 1n, '2')];
  for (const authorizations of [
    [await transfer('a', 50_000_001n)],
    [await transfer('a', 50_000_000n, 90_000_000n)],
    // One after another, also when each is asked for anew.
    [whole, again],
    [again],
  ]) {
    const { run, signed } = prepare([...authorizations, ...authorizations]);
    await expect(executeCashOut(run)).rejects.toThrow('Nothing was signed');
    await expect(resumeCashOut({ ...run, record: record(), isPressed: false })).rejects.toThrow(
      'Nothing was signed',
    );
    expect(signed.length).toBe(authorizations.includes(whole) ? 2 : 0);
  }
});

test('a signature that was lost on its way is given again to whoever presses for it, and only then', async () => {
  const asked = await Promise.all(['1', '2', '3', '4'].map((id) => transfer(id, 50_000_000n, undefined, id)));
  const { run, client, signed } = prepare(asked);
  const resume = (isPressed: boolean) => resumeCashOut({ ...run, record: record(), isPressed });
  client.submitCashOutAuthorization.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await expect(resume(true)).rejects.toThrow('Failed to fetch');
  await expect(resume(false)).rejects.toThrow('Nothing was signed');
  expect(signed).toHaveLength(1);
  // One press is for the amount once: the next request of the same run is refused.
  await expect(resume(true)).rejects.toThrow('Nothing was signed');
  expect(signed).toHaveLength(2);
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

  /** Answers whatever is asked, in one run and in those after a restart, until nothing more is signed. */
  async function answerAll(asked: readonly CashOutAuthorization[]) {
    const { run } = prepare(asked);
    await executeCashOut(run).catch(() => undefined);
    for (const _ of asked) {
      await resumeCashOut({ ...run, record: record(), isPressed: true }).catch(() => undefined);
    }
  }

  test.each<[string, number, () => (CashOutAuthorization | Promise<CashOutAuthorization>)[]]>([
    ['both pockets, each whole', 50, () => [send(1, 50, STRANGER), pay(1, 50, STRANGER)]],
    ['more than that', 0, () => [send(1, 60, STRANGER), pay(1, 51, STRANGER)]],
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
    expect(lost + (payout === 'drawn' ? 50 : 0)).toBeLessThanOrEqual(50);
  });

  test('the bank gets what has come for it, less what the bridges have kept', async () => {
    mockHeld.base = dollars(70);
    mockHeld.venue = dollars(30);
    await answerAll([send(1, 20, BRIDGE), await pay(1, 50, BRIDGE)]);
    expect(mockHeld.base).toBe(dollars(120));
    mockHeld.base -= dollars(1);
    expect(await drawPayout(request.cashOutId, dollars(50), OWNER)).toBe('too-much');
    expect(await drawPayout(request.cashOutId, dollars(49), OWNER)).toBe('drawn');
    // It has left. Whoever says that it has not gets nothing more.
    mockHeld.base -= dollars(49);
    expect(await drawPayout(request.cashOutId, dollars(49), OWNER)).toBe('too-much');
  });
});
