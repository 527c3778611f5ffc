import { holdBlocks } from '@sandbox/chains/evm/chain.ts';
import { NETWORKS } from '@sandbox/chains/evm/networks.ts';
import { balanceOf, mint } from '@sandbox/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/chains/tokens.ts';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { signOut } from '@/core/session';
import { signInWithWallets } from '@/core/wallet/signedIn.fixture';
import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox';
import { bnbService } from '../evm/BnbService';
import { canSafelyFallbackFromGasless, getPendingGaslessTxHash } from './gaslessErrors';
import { executeGaslessTokenSend, executeGaslessTransaction } from './gaslessExecution';

const FRIEND = '0x1111111111111111111111111111111111111111';
const INTENTS = '/api/v2/evm-sponsorship/intents';

let mockNow = 0;
jest.mock('../delay', () => ({
  delay: async (ms: number) => {
    mockNow += ms;
  },
}));

let sandbox: ConnectedSandbox;
let sdk: NuvraSDK;
let me: string;

beforeEach(async () => {
  mockNow = Date.UTC(2026, 5, 1);
  jest.spyOn(Date, 'now').mockImplementation(() => mockNow);
  sandbox = connectSandbox();
  ({ sdk, evm: me } = await signInWithWallets(sandbox));
});
afterEach(async () => {
  await signOut();
  sandbox.disconnect();
  jest.restoreAllMocks();
});

const usdt = tokenBySymbol('bsc', 'USDT').asset;
const send = (amount = 10_000n) => executeGaslessTokenSend(sdk, 'bsc', FRIEND, usdt, amount);
const received = () => balanceOf(sandbox, 'bsc', FRIEND, usdt);
const failureOf = (work: Promise<unknown>) =>
  work.then(
    () => Promise.reject(new Error('It did not fail')),
    (error) => error,
  );

// First of all: once it is known, the treasury's address is not asked for again.
test('no fee goes to a treasury that is no address', async () => {
  const create = jest.spyOn(sdk.gasless, 'createEvmSponsorshipIntent');
  jest.spyOn(sdk.gasless, 'getEvmConfig').mockResolvedValue({ treasuryAddress: '0x12' });
  expect(await failureOf(send())).toMatchObject({
    message: 'Gas sponsorship fee configuration is unavailable.',
    safeToFallback: true,
  });
  expect(create).not.toHaveBeenCalled();
});

test.each([
  ['bsc', 'USDT'],
  ['base', 'USDC'],
  ['robinhood', 'USDG'],
] as const)(
  'a person without coins sends tokens on %s, and only the fee is missing',
  async (chain, symbol) => {
    const { asset } = tokenBySymbol(chain, symbol);
    mint(sandbox, chain, me, asset, 50_000n);
    mint(sandbox, chain, me, 'native', -balanceOf(sandbox, chain, me));
    const before = balanceOf(sandbox, chain, me, asset);
    const { treasuryAddress = '' } = await sdk.gasless.getEvmConfig();

    await executeGaslessTokenSend(sdk, chain, FRIEND, asset, 10_000n);
    expect(balanceOf(sandbox, chain, FRIEND, asset)).toBe(9_950n);
    expect(balanceOf(sandbox, chain, treasuryAddress, asset)).toBe(50n);
    // The account runs the sponsor's contract by now; the next send needs no leave for it.
    await executeGaslessTokenSend(sdk, chain, FRIEND, asset, 10_000n, 'add');
    expect(balanceOf(sandbox, chain, FRIEND, asset)).toBe(19_950n);
    await executeGaslessTokenSend(sdk, chain, FRIEND, asset, 199n);
    expect(balanceOf(sandbox, chain, FRIEND, asset)).toBe(20_149n);
    expect(balanceOf(sandbox, chain, me, asset)).toBe(before - 20_149n - 100n);
    expect(balanceOf(sandbox, chain, me)).toBe(0n);
  },
);

test('a sponsor that is away is a safe reason to pay, and the paid way works after a sponsored one', async () => {
  await send();
  sandbox.faults.add({ kind: 'error', path: INTENTS, method: 'POST', status: 503, times: 3 });
  const error = await failureOf(send());
  expect(error).toMatchObject({
    message: 'Gas sponsorship is temporarily unavailable.',
    safeToFallback: true,
  });
  expect(canSafelyFallbackFromGasless(error)).toBe(true);
  await bnbService.sendToken('', FRIEND, '0.00000000000001', usdt);
  expect(received()).toBe(19_950n);
});

test('a preparation without an id has sent nothing, and nobody waits for it', async () => {
  const create = sdk.gasless.createEvmSponsorshipIntent.bind(sdk.gasless);
  jest
    .spyOn(sdk.gasless, 'createEvmSponsorshipIntent')
    .mockImplementation(async (...request) => ({ ...(await create(...request)), intentId: '' }));
  expect(await failureOf(send())).toMatchObject({ safeToFallback: true });
});

test.each<[string, string | RegExp, string, number]>([
  ['the preparation', /intents$/, 'POST', 1],
  ['the submission', /submissions$/, 'POST', 1],
  ['the submission and two read-backs', /intents\/.+/, '', 3],
  ['several statuses', /intents\/[^/]+$/, 'GET', 5],
])('when the answer to %s is lost, the money still moves exactly once', async (_, path, method, times) => {
  sandbox.faults.add({ kind: 'lose-answer', path, method: method || undefined, times });
  await send();
  expect(received()).toBe(9_950n);
});

test('a sponsored transaction that no block takes is unknown: nobody may pay for it again', async () => {
  holdBlocks(sandbox, NETWORKS.bsc, true);
  const error = await failureOf(send());
  expect(error).toMatchObject({
    message: 'The sponsored transaction is still confirming.',
    safeToFallback: false,
  });
  expect(canSafelyFallbackFromGasless(error)).toBe(false);
  holdBlocks(sandbox, NETWORKS.bsc, false);
  await expect(bnbService.confirmTransaction(getPendingGaslessTxHash(error) ?? '')).resolves.toBe(true);
  expect(received()).toBe(9_950n);
});

test('a submission of which nothing is heard again is unknown, without a hash to wait for', async () => {
  sandbox.faults.add({ kind: 'lose-answer', path: /intents\/.+/, times: Number.POSITIVE_INFINITY });
  const error = await failureOf(send());
  expect(error).toMatchObject({
    message: 'The sponsorship submission result is still being reconciled.',
    safeToFallback: false,
    txHash: undefined,
  });
  expect(received()).toBe(9_950n);
});

test('a call that the chain undoes is neither sent again nor paid for', async () => {
  const approveTooMuch = { to: usdt, data: `0x23b872dd${'0'.repeat(192)}` };
  const error = await failureOf(executeGaslessTransaction(sdk, 'bsc', approveTooMuch));
  expect(error).toMatchObject({ code: 'TRANSACTION_REVERTED', safeToFallback: false });
  expect(getPendingGaslessTxHash(error)).toMatch(/^0x/);
});

test('the sponsor reads the coins of a call in one way, however they were written', async () => {
  const create = jest.spyOn(sdk.gasless, 'createEvmSponsorshipIntent');
  for (const value of ['0x0', '0x5', '7', 3n, 2, '', null, undefined]) {
    await executeGaslessTransaction(sdk, 'bsc', { to: FRIEND, value });
  }
  const values = create.mock.calls.map(([, [call]]) => call?.value);
  expect(values).toEqual(['0', '5', '7', '3', '2', '0', '0', '0']);
  expect(balanceOf(sandbox, 'bsc', FRIEND)).toBe(17n);
  for (const value of ['1.5', 1.5, Number.NaN, '-1', 'all']) {
    const error = await failureOf(executeGaslessTransaction(sdk, 'bsc', { to: FRIEND, value }));
    expect(canSafelyFallbackFromGasless(error)).toBe(false);
  }
  expect(create).toHaveBeenCalledTimes(8);
});

test('a transaction that was once named may land, even if the backend no longer names it', async () => {
  const read = sdk.gasless.getEvmSponsorshipIntent.bind(sdk.gasless);
  jest.spyOn(sdk.gasless, 'getEvmSponsorshipIntent').mockImplementation(async (intentId) => ({
    ...(await read(intentId)),
    status: 'FAILED',
    txHash: null,
  }));
  const error = await failureOf(send());
  expect(canSafelyFallbackFromGasless(error)).toBe(false);
  expect(getPendingGaslessTxHash(error)).toMatch(/^0x/);
  expect(received()).toBe(9_950n);
});

test('a wallet that moves on between preparation and submission gets one new intent', async () => {
  const submit = jest.spyOn(sdk.gasless, 'submitEvmSponsorshipIntent');
  submit.mockImplementationOnce(async (...submission) => {
    await bnbService.sendBNB('', FRIEND, '0.001');
    return sdk.gasless.submitEvmSponsorshipIntent(...submission);
  });
  await send();
  expect(new Set(submit.mock.calls.map(([intentId]) => intentId)).size).toBe(2);
  expect(received()).toBe(9_950n);
});

test('what another person started is never signed with the next one’s wallet', async () => {
  const create = sdk.gasless.createEvmSponsorshipIntent.bind(sdk.gasless);
  jest.spyOn(sdk.gasless, 'createEvmSponsorshipIntent').mockImplementation(async (...request) => {
    const intent = await create(...request);
    await signOut();
    return intent;
  });
  const error = await failureOf(send());
  expect(error.name).toBe('OwnerChangedError');
  expect(canSafelyFallbackFromGasless(error)).toBe(false);
});
