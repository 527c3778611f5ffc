import { holdBlocks } from '@sandbox/world/chains/evm/chain.ts';
import { NETWORKS } from '@sandbox/world/chains/evm/networks.ts';
import { balanceOf, mint } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { anything } from '@test/anything';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { signOut } from '@/core/session';
import { type ConnectedSandbox, connectSandbox } from '../../../../../jest/sandbox';
import { useMPCStore } from '../../mpcStore';
import { signInWithWallets } from '../../signedIn.fixture';
import { NotReviewedError } from '../../signing/review';
import { sendEvmAsset, sendEvmTransaction } from './sendEvm';
import {
  sendPolygonAsset,
  sendPolygonTransaction,
  sendWalletOnlyEvmAsset,
  sendWalletOnlyEvmTransaction,
} from './sendPaidEvm';

const FRIEND = '0x1111111111111111111111111111111111111111';
const review = anything;
const INTENTS = '/api/v2/evm-sponsorship/intents';

let mockNow = 0;
jest.mock('@/core/chains/delay', () => ({
  delay: async (ms: number) => {
    mockNow += ms;
  },
}));

let sandbox: ConnectedSandbox;
let sdk: NuvraSDK;
let me: string;
/** What the app has asked the chains' nodes. */
let asked: string[];
let onAsked: (method: string) => void;
let lostAnswers: number;

beforeEach(async () => {
  mockNow = Date.UTC(2026, 5, 1);
  jest.spyOn(Date, 'now').mockImplementation(() => mockNow);
  sandbox = connectSandbox();
  ({ sdk, evm: me } = await signInWithWallets(sandbox));
  asked = [];
  onAsked = () => undefined;
  lostAnswers = 0;
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    const method = /"method":"(eth_\w+)"/.exec(String(init?.body))?.[1];
    if (method) {
      asked.push(method);
      onAsked(method);
    }
    return send(input, init).catch((error) => {
      lostAnswers += 1;
      throw error;
    });
  };
});
afterEach(async () => {
  await signOut();
  sandbox.disconnect();
  jest.restoreAllMocks();
});

const { asset: usdc } = tokenBySymbol('base', 'USDC');
const received = () => balanceOf(sandbox, 'base', FRIEND, usdc);
/** Transactions that the person has paid for. */
const paid = () => asked.filter((method) => method === 'eth_sendRawTransaction').length;
const sendUsdc = (amount: string | number = '1') =>
  sendEvmAsset({ sdk, chain: 'base', recipient: FRIEND, amount, tokenAddress: usdc });

test('the sponsor sends tokens, in the decimals that their contract names', async () => {
  const hash = await sendUsdc('1');
  expect(hash).toMatch(/^0x[\da-f]{64}$/);
  expect(received()).toBe(995_000n);
  await sendEvmAsset({
    sdk,
    chain: 'base',
    recipient: FRIEND,
    amount: '1',
    tokenAddress: usdc,
    decimals: 6,
    gaslessFeeTreatment: 'add',
  });
  expect(received()).toBe(1_995_000n);
  expect(paid()).toBe(0);
  await expect(sendUsdc('0.0000001')).rejects.toThrow('Token amount exceeds 6 decimal places');
  expect(received()).toBe(1_995_000n);
});

test.each([
  [
    'base',
    () =>
      sendEvmAsset({ sdk, chain: 'base', recipient: FRIEND, amount: '1', tokenAddress: usdc, decimals: 8 }),
  ],
  [
    'polygon',
    () =>
      sendPolygonAsset({
        recipient: FRIEND,
        amount: '1',
        tokenAddress: tokenBySymbol('polygon', 'USDC.e').asset,
        decimals: 4,
      }),
  ],
])('an amount that was read in other decimals than the token’s is not sent on %s', async (_, send) => {
  await expect(send()).rejects.toThrow(NotReviewedError);
  expect([paid(), received()]).toEqual([0, 0n]);
});

test('people pay for coins themselves, and for tokens when the sponsor is surely not sending', async () => {
  await sendEvmAsset({ sdk, chain: 'bsc', recipient: FRIEND, amount: '0.001' });
  await sendEvmAsset({ sdk, chain: 'robinhood', recipient: FRIEND, amount: '0.002' });
  expect(balanceOf(sandbox, 'bsc', FRIEND)).toBe(10n ** 15n);
  expect(balanceOf(sandbox, 'robinhood', FRIEND)).toBe(2n * 10n ** 15n);
  expect(paid()).toBe(2);
  sandbox.faults.add({ kind: 'error', path: INTENTS, method: 'POST', status: 503, times: 3 });
  await sendUsdc('1');
  expect(paid()).toBe(3);
  // Without a sponsor there is no fee.
  expect(received()).toBe(1_000_000n);
});

test('a call without coins is sponsored, also when its zero is written in hex', async () => {
  const data = `0x095ea7b3${FRIEND.slice(2).padStart(64, '0')}${'5'.padStart(64, '0')}`;
  await sendEvmTransaction({ sdk, chain: 'base', payload: { to: usdc, data, value: '0x0' }, review });
  expect(paid()).toBe(0);
});

test.each<[string, RegExp, string | undefined, number]>([
  ['the preparation', /intents$/, 'POST', 1],
  ['the signature', /\/sign/, 'POST', 1],
  ['the submission', /submissions$/, 'POST', 1],
  ['the submission and its read-backs', /intents\/.+/, undefined, 4],
  ['several statuses', /intents\/[^/]+$/, 'GET', 3],
])('when the answer to %s is lost, the money moves once', async (_, path, method, times) => {
  sandbox.faults.add({ kind: 'lose-answer', path, method, times });
  await sendUsdc();
  expect(lostAnswers).toBe(times);
  // One of the two: sponsored, less the fee, or paid.
  expect(received()).toBe(paid() === 0 ? 995_000n : 1_000_000n);
});

describe('a sponsored transaction of which nobody knows the end', () => {
  test('is waited for on chain, and is the result when it arrives', async () => {
    holdBlocks(sandbox, NETWORKS.base, true);
    onAsked = (method) => {
      if (method === 'eth_getTransactionReceipt') holdBlocks(sandbox, NETWORKS.base, false);
    };
    const call = { to: FRIEND, data: '0x', value: '5' };
    // 0 confirmations are enough for a paid one only.
    const hash = await sendEvmTransaction({ sdk, chain: 'base', payload: call, review, confirmations: 0 });
    expect(hash).toMatch(/^0x[\da-f]{64}$/);
    expect(balanceOf(sandbox, 'base', FRIEND)).toBe(5n);
    expect(paid()).toBe(0);
  });

  test('is not paid for again, with or without its hash', async () => {
    holdBlocks(sandbox, NETWORKS.base, true);
    const waiting = await sendUsdc().catch((error) => error);
    expect(waiting).toMatchObject({ safeToFallback: false, txHash: expect.stringMatching(/^0x/) });
    holdBlocks(sandbox, NETWORKS.base, false);
    expect(received()).toBe(995_000n);
    sandbox.faults.add({ kind: 'lose-answer', path: /intents\/.+/, times: Number.POSITIVE_INFINITY });
    const silent = await sendUsdc().catch((error) => error);
    expect(silent).toMatchObject({ safeToFallback: false, txHash: undefined });
    expect(received()).toBe(1_990_000n);
    expect(paid()).toBe(0);
  });

  test('is not paid for when the chain has undone it', async () => {
    const payload = { to: usdc, data: `0x23b872dd${'0'.repeat(192)}` };
    const error = await sendEvmTransaction({ sdk, chain: 'base', payload, review }).catch((thrown) => thrown);
    expect(error).toMatchObject({ code: 'TRANSACTION_REVERTED', safeToFallback: false });
    expect(paid()).toBe(0);
  });
});

test('the next person does not pay for what somebody else had sponsored', async () => {
  jest.spyOn(sdk.gasless, 'createEvmSponsorshipIntent').mockImplementation(async () => {
    await signOut();
    throw new Error('away');
  });
  await expect(sendUsdc()).rejects.toThrow('The signed-in person changed');
  expect(paid()).toBe(0);
});

test('on Polygon and Arbitrum people always pay', async () => {
  const dollars = tokenBySymbol('polygon', 'USDC.e').asset;
  mint(sandbox, 'polygon', me, dollars, 1_000_000n);
  await sendPolygonAsset({ recipient: FRIEND, amount: '0.5', tokenAddress: dollars });
  await sendPolygonAsset({ recipient: FRIEND, amount: '0.001' });
  await sendPolygonTransaction({ payload: { to: FRIEND, value: '7' }, review });
  expect(balanceOf(sandbox, 'polygon', FRIEND, dollars)).toBe(500_000n);
  expect(balanceOf(sandbox, 'polygon', FRIEND)).toBe(10n ** 15n + 7n);
  const there = tokenBySymbol('arbitrum', 'USDC').asset;
  mint(sandbox, 'arbitrum', me, there, 1_000_000n);
  const chain = 'arbitrum';
  await sendWalletOnlyEvmAsset({ chain, recipient: FRIEND, amount: '0.5', tokenAddress: there });
  await sendWalletOnlyEvmAsset({ chain, recipient: FRIEND, amount: '0.001' });
  await sendWalletOnlyEvmTransaction({
    chain,
    payload: { to: FRIEND, value: '7' },
    review,
    confirmations: 0,
  });
  expect(balanceOf(sandbox, 'arbitrum', FRIEND, there)).toBe(500_000n);
  expect(balanceOf(sandbox, 'arbitrum', FRIEND)).toBe(10n ** 15n + 7n);
  expect(paid()).toBe(6);
});

test('an unknown chain and a missing wallet are told before anybody is asked', async () => {
  const payload = { to: FRIEND };
  const requests = jest.spyOn(globalThis, 'fetch');
  for (const chain of ['polygon', 'toString']) {
    await expect(sendEvmTransaction({ sdk, chain, payload, review })).rejects.toThrow(
      `Unsupported EVM chain: ${chain}`,
    );
  }
  await expect(sendWalletOnlyEvmTransaction({ chain: 'base', payload, review })).rejects.toThrow(
    'Unsupported wallet-only EVM chain: base',
  );
  useMPCStore.getState().actions.reset();
  for (const send of [
    () => sendEvmTransaction({ sdk, chain: 'base', payload, review }),
    () => sendPolygonTransaction({ payload, review }),
    () => sendWalletOnlyEvmTransaction({ chain: 'arbitrum', payload, review }),
  ]) {
    await expect(send()).rejects.toThrow('Seed-phrase wallets are no longer supported');
  }
  expect(requests).not.toHaveBeenCalled();
});
