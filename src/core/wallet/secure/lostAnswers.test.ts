import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { Keypair } from '@solana/web3.js';
import { decodeFunctionData, erc20Abi, type Hex } from 'viem';
import { connectChain } from '@/core/chains/solana/connectedChain.fixture';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { signOut } from '@/core/session';
import { signInWithWallets } from '../signedIn.fixture';
import { secureCoreService } from './secureCoreService';
import { secureTransferService as service } from './secureTransferService';

// Waiting takes no time here: the chain's clock is put forward instead.
let mockSkipTime: (milliseconds: number) => void = () => undefined;
jest.mock('@/core/chains/delay', () => ({ delay: async (ms: number) => mockSkipTime(ms) }));

let chain: Awaited<ReturnType<typeof connectChain>>;
let sdk: NuvraSDK;
let senderAddress: string;
let friend: string;
let lostAnswers: number;
beforeEach(async () => {
  localStorage.clear();
  chain = await connectChain();
  mockSkipTime = chain.skipTime;
  ({ sdk, solana: senderAddress } = await signInWithWallets(chain.sandbox));
  friend = Keypair.generate().publicKey.toBase58();
  secureCoreService.initialize(sdk);
  lostAnswers = 0;
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) =>
    send(input, init).catch((error) => {
      lostAnswers += 1;
      throw error;
    });
});
afterEach(async () => {
  jest.restoreAllMocks();
  await signOut();
  await chain.disconnect();
});

const USDC = tokenBySymbol('solana', 'USDC');
const received = () => balanceOf(chain.sandbox, 'solana', friend, USDC.asset);
const transfer = () => ({
  token: { chainID: 'solana', address: USDC.asset, decimals: USDC.decimals },
  amount: '5',
  senderAddress,
  recipientAddress: friend,
});

test.each([
  ['the preparation', /\/v2\/operations\/solana\/transfers$/],
  ['the signature', /\/wallets\/[^/]+\/sign$/],
])('without the answer to %s nothing is sent, and trying again sends it once', async (_, path) => {
  chain.sandbox.faults.add({ kind: 'lose-answer', path });
  // A failure to sign is thrown; every other one is a record.
  const failure = await service.executeSecureTransfer(transfer()).catch(() => ({ broadcast: false }));
  expect([lostAnswers, failure.broadcast, received()]).toEqual([1, false, 0n]);
  expect(await service.executeSecureTransfer(transfer())).toMatchObject({ success: true });
  expect(received()).toBe(5_000_000n);
});

test('a preparation that arrives without its operation has sent nothing', async () => {
  for (const body of [{}, null]) {
    const answer = jest.spyOn(sdk.chainPlatform, 'post').mockResolvedValueOnce(body);
    expect(await service.executeSecureTransfer(transfer())).toEqual({
      success: false,
      error: 'The Solana transfer could not be prepared. Please try again.',
      broadcast: false,
    });
    answer.mockRestore();
  }
  expect(await service.executeSecureTransfer(transfer())).toMatchObject({ success: true });
  expect(received()).toBe(5_000_000n);
});

test.each([
  ['the submission', 'POST', /\/v2\/operations\/[^/]+\/.+/, true],
  ['a status', 'GET', /\/v2\/operations\/[^/]+$/, false],
])('without the answer to %s nobody says that it failed', async (_, method, path, isKnown) => {
  const review = await service.prepareSolanaTransferForReview(transfer(), { sendMax: false });
  chain.sandbox.faults.add({ kind: 'lose-answer', path, method });
  const result = await service.executeSecureTransfer({ ...transfer(), preparedSolanaTransfer: review });
  expect([lostAnswers, received()]).toEqual([1, 5_000_000n]);
  // The operation itself tells what became of a submission.
  expect(result).toMatchObject(isKnown ? { success: true } : { broadcast: true, safeToRetry: false });
  if (isKnown) return;
  expect(await service.executeSecureTransfer(transfer())).toMatchObject({ success: true });
  expect(received()).toBe(5_000_000n);
});

test('the usual spender gets an approval only when none is named', async () => {
  const { asset: address, decimals } = tokenBySymbol('base', 'USDC');
  const token = { chainID: 'base', address, decimals };
  const sponsor = jest.spyOn(sdk.gasless, 'createEvmSponsorshipIntent');
  expect(await service.executeEvmTokenApproval(token, 0, '0x1234')).toEqual({
    success: false,
    error: 'Failed to prepare approve data',
    broadcast: false,
  });
  expect(sponsor).not.toHaveBeenCalled();
  expect(await service.executeEvmTokenApproval(token, 0)).toMatchObject({ success: true });
  const data = sponsor.mock.calls[0]?.[1][0]?.data as Hex;
  expect(decodeFunctionData({ abi: erc20Abi, data })).toEqual({
    functionName: 'approve',
    args: ['0xcF77a3Ba9A5CA399B7c97c74d54e5b1Beb874E43', 0n],
  });
});

test('a preparation that expired unheard of is followed by one transfer, even when pressed twice', async () => {
  chain.sandbox.faults.add({ kind: 'lose-answer', path: /\/v2\/operations\/solana\/transfers$/ });
  expect(await service.executeSecureTransfer(transfer())).toMatchObject({ success: false, broadcast: false });
  const now = Date.now;
  jest.spyOn(Date, 'now').mockImplementation(() => now() + 90_000);
  const presses = [service.executeSecureTransfer(transfer()), service.executeSecureTransfer(transfer())];
  expect(await Promise.all(presses)).toMatchObject([{ success: true }, { success: true }]);
  expect(received()).toBe(5_000_000n);
});

test('a submission that may still arrive is not safe to repeat, whatever its operation says', async () => {
  const { chainPlatform } = sdk;
  const submit = chainPlatform.submitOperationStep.bind(chainPlatform);
  let arrive = async () => {};
  jest.spyOn(chainPlatform, 'submitOperationStep').mockImplementationOnce(async (...submission) => {
    arrive = async () => void (await submit(...submission));
    throw new TypeError('Lost');
  });
  const read = chainPlatform.getOperation.bind(chainPlatform);
  jest.spyOn(chainPlatform, 'getOperation').mockImplementation(async (id) => {
    const operation = await read(id);
    return { ...operation, safeToRetry: operation.state === 'PREPARED' };
  });
  const unclear = await service.executeSecureTransfer(transfer());
  expect(unclear).toMatchObject({ success: false, broadcast: true, safeToRetry: false });
  await service.executeSecureTransfer(transfer());
  await arrive();
  expect(received()).toBe(5_000_000n);
});

test('pressed twice on a phone whose clock is fast, a transfer is made once', async () => {
  // By this clock every preparation has expired on arrival.
  chain.skipTime(-300_000);
  const send = globalThis.fetch;
  let second: Promise<unknown> | undefined;
  globalThis.fetch = async (input, init) => {
    if (!second && /\/sign$/.test(String(input))) {
      const prepared = jest.spyOn(sdk.chainPlatform, 'prepareSolanaTransfer');
      second = service.executeSecureTransfer(transfer());
      while (prepared.mock.results.length === 0) await new Promise((resolve) => setTimeout(resolve, 5));
    }
    return send(input, init);
  };
  expect(await service.executeSecureTransfer(transfer())).toMatchObject({ success: true });
  expect(await second).toMatchObject({ success: true });
  expect(received()).toBe(5_000_000n);
});
