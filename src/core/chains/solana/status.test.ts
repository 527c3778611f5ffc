import { Keypair } from '@solana/web3.js';
import { connectChain } from './connectedChain.fixture';
import { solanaService } from './SolanaService';
import { formatSolanaError } from './solanaError';

const PHRASE = `${'abandon '.repeat(11)}about`;
const SENDER = 'HAgk14JpMQLgt6rVgv7cBQFJWFto5Dqxi472uT3DKpqk';
const USDC = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';

let chain: Awaited<ReturnType<typeof connectChain>>;
beforeEach(async () => {
  chain = await connectChain();
  chain.give(SENDER, 2_000_000_000n);
  chain.give(SENDER, 5n, USDC);
});
afterEach(async () => {
  jest.restoreAllMocks();
  await chain.disconnect();
});

const someone = () => Keypair.generate().publicKey.toBase58();

test('listeners hear each step, latecomers hear what they missed, and later steps include earlier ones', async () => {
  const signature = await solanaService.sendSol(PHRASE, someone(), 1);
  const heard: string[] = [];
  const stop = solanaService.onTransactionStatus(signature, (status) => heard.push(status));
  expect(heard).toEqual(['processed']);
  chain.skipTime(1000);
  await solanaService.waitForStatus(signature, 'confirmed');
  chain.skipTime(15_000);
  await solanaService.waitForStatus(signature, 'finalized');
  expect(new Set(heard)).toEqual(new Set(['processed', 'confirmed', 'finalized']));
  stop();

  // The nodes changed: nothing is remembered, and whoever asks first hears the last step first.
  solanaService.setRpcEndpoints([' ', chain.endpoint, 7]);
  expect(solanaService.rpcUrls).toEqual([chain.endpoint]);
  await solanaService.waitForStatus(signature, 'finalized');
  await solanaService.waitForProcessed(signature);
  solanaService.setRpcEndpoints(['', 'ws://nowhere']);
  expect(solanaService.getCurrentRpcUrl()).toBe(chain.endpoint);
});

test('what the chain itself calls failed, fails', async () => {
  const sending = solanaService.sendToken({
    wallet: PHRASE,
    destination: someone(),
    amount: 6n,
    mint: { address: USDC, decimals: 6 },
  });
  await expect(sending).rejects.toThrow('Instruction 3 failed: Custom (1)');
});

test('a transaction that cannot be confirmed any more is not called failed for it', async () => {
  const heard: string[] = [];
  const signature = await solanaService.sendSol(PHRASE, someone(), 1);
  solanaService.onTransactionStatus(signature, (status) => heard.push(status));
  const expired = { blockhash: someone(), lastValidBlockHeight: 0 };
  chain.strike('getSignatureStatuses', 'never arrives');
  expect(await solanaService.confirmTransaction(expired, signature)).toBe(false);
  chain.recover();
  chain.skipTime(1000);
  expect(await solanaService.confirmTransaction(expired, signature)).toBe(true);
  expect(heard).not.toContain('error');
  expect(await solanaService.confirmTransaction(expired, '')).toBe(false);
});

test.each([
  [{ InstructionError: [2, { Custom: 1 }] }, 'Instruction 2 failed: Custom (1)'],
  [{ InstructionError: [0, 'InvalidAccountData'] }, 'Instruction 0 failed: "InvalidAccountData"'],
  ['BlockhashNotFound', 'BlockhashNotFound'],
  [new Error('No network'), 'No network'],
  [{ InsufficientFundsForRent: { account_index: 1 } }, '{"InsufficientFundsForRent":{"account_index":1}}'],
  [undefined, 'Transaction failed'],
])('%j reads as "%s"', (error, text) => {
  expect(formatSolanaError(error)).toBe(text);
});

test('fees for being fast are asked for once in ten seconds, and guessed when nobody answers', async () => {
  const { getPriorityFee, getAllPriorityFeeLevels } = solanaService.priorityFees;
  const asked = () => chain.asked.filter((method) => method === 'getPriorityFeeEstimate').length;
  const { medium, high } = await getAllPriorityFeeLevels();
  expect([await getPriorityFee(), await getPriorityFee('High')]).toEqual([medium, high]);
  expect(asked()).toBe(1);
  await getPriorityFee('Low', [SENDER]);
  expect(asked()).toBe(2);
  chain.strike('getPriorityFeeEstimate', 'never arrives');
  expect(await getPriorityFee('High', [SENDER])).toBe(100_000);
  expect(await getAllPriorityFeeLevels()).toMatchObject({ min: 1000, unsafeMax: 1_000_000 });
});
