import { encodeTransfer } from '@/core/chains/evm/abi';
import type { CashOutAuthorization, CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { executeCashOut, resumeCashOut } from './executeCashOut';

const OWNER = `0x${'a1'.repeat(20)}`;
const BRIDGE = `0x${'b2'.repeat(20)}`;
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
async function transfer(authorizationId: string, amount = 50_000_000n, signed = amount) {
  const data = await encodeTransfer(BRIDGE, signed);
  return {
    kind: 'polymarket_source_transfer',
    authorizationId,
    typedData: { message: { calls: [{ target: OWNER, value: '0', data }] } },
    ownerAddress: OWNER,
    depositWalletAddress: OWNER,
    nonce: '1',
    deadline: '2',
    exactTransfer: { amount: String(amount), toAddress: BRIDGE },
  } satisfies CashOutAuthorization;
}

const usdSend = {
  kind: 'hip4_send_asset',
  authorizationId: 'send',
  action: { type: 'usdSend', destination: BRIDGE, amount: '5', time: 1 },
  nonce: 1,
  eip712PrimaryType: 'HyperliquidTransaction:UsdSend',
  eip712Types: { 'HyperliquidTransaction:UsdSend': [] },
} satisfies CashOutAuthorization;

/** A backend that asks for these signatures, one after another. */
function prepare(asked: readonly (CashOutAuthorization | undefined)[], submitted = record()) {
  const rest = [...asked];
  const next = () => ({ cashOut: record(), authorization: rest.shift() });
  const client = {
    createCashOut: jest.fn(async () => next()),
    getActiveCashOut: jest.fn(async () => record({ cashOutId: 'cash-out-2' })),
    submitCashOutAuthorization: jest.fn(async () => submitted),
    getCashOutAuthorization: jest.fn(async () => next()),
  };
  const signers = {
    signTransfer: jest.fn(async () => 'transfer'),
    signConsolidation: jest.fn(async () => 'consolidation'),
  };
  const observe = jest.fn();
  const run = { account: 'ada', client, ownerAddress: OWNER, signers, observe, isActive: () => true };
  return { run: { ...run, request }, client, signers, observe };
}

test('what the backend asks for is signed by whom it is for, and runs are shared', async () => {
  const { run, client, signers, observe } = prepare([usdSend, await transfer('a'), undefined]);
  const runs = [executeCashOut(run), executeCashOut(run)];
  expect(await Promise.all(runs)).toEqual([record(), record()]);
  expect([client.createCashOut.mock.calls.length, observe.mock.calls.length]).toEqual([1, 5]);
  expect(signers.signTransfer).toHaveBeenCalledWith(expect.anything(), OWNER);
  expect(signers.signConsolidation).toHaveBeenCalledWith(
    {
      domain: {
        name: 'HyperliquidSignTransaction',
        version: '1',
        chainId: 0x66eee,
        verifyingContract: `0x${'0'.repeat(40)}`,
      },
      types: usdSend.eip712Types,
      primaryType: usdSend.eip712PrimaryType,
      message: { destination: BRIDGE, amount: '5', time: 1 },
    },
    OWNER,
  );
});

test('nothing is signed twice, nor without end, nor once the bank can be chosen', async () => {
  const ids = ['a', 'b', 'c', 'd', 'e'];
  const endless = prepare(await Promise.all(ids.map((id) => transfer(id))));
  await executeCashOut(endless.run);
  expect(endless.client.submitCashOutAuthorization).toHaveBeenCalledTimes(4);
  const repeating = prepare([await transfer('a'), await transfer('a')]);
  await executeCashOut(repeating.run);
  expect(repeating.signers.signTransfer).toHaveBeenCalledTimes(1);
  const done = prepare([await transfer('a')], record({ stage: 'choose_payout' }));
  expect(await executeCashOut(done.run)).toMatchObject({ stage: 'choose_payout' });
  expect(done.client.getCashOutAuthorization).not.toHaveBeenCalled();
});

test('a signature never sends more than was confirmed, whatever it says of itself', async () => {
  for (const authorization of [
    await transfer('a', 50_000_001n),
    await transfer('a', 50_000_000n, 90_000_000n),
  ]) {
    const { run, signers } = prepare([authorization, authorization]);
    await expect(executeCashOut(run)).rejects.toThrow('Nothing was signed');
    await expect(resumeCashOut({ ...run, record: record() })).rejects.toThrow('Nothing was signed');
    expect(signers.signTransfer).not.toHaveBeenCalled();
  }
});

test('a locked wallet signs nothing, and another open cash-out is shown', async () => {
  const { run, signers } = prepare([await transfer('a')]);
  await expect(executeCashOut({ ...run, isActive: () => false })).rejects.toThrow('Reopen Cash out');
  expect(signers.signTransfer).not.toHaveBeenCalled();
  const busy = prepare([]);
  const refusal = Object.assign(new Error('Busy'), { code: 'CASH_OUT_ACTIVE' });
  busy.client.createCashOut.mockRejectedValueOnce(refusal);
  await expect(executeCashOut(busy.run)).rejects.toBe(refusal);
  expect(busy.observe).toHaveBeenCalledWith(record({ cashOutId: 'cash-out-2' }));
});
