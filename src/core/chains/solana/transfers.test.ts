import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { solanaState } from '@sandbox/world/chains/solana/chain.ts';
import { PYUSD } from '@sandbox/world/chains/solana/tokenAccounts.ts';
import { Keypair } from '@solana/web3.js';
import { SolanaDerivationPath } from '@/core/sdk/environment';
import { TransactionOutcomeError } from '../outcome';
import { connectChain } from './connectedChain.fixture';
import { solanaService } from './SolanaService';
import { buildSolTransfer } from './transfers';

const PHRASE = `${'abandon '.repeat(11)}about`;
const SENDER = 'HAgk14JpMQLgt6rVgv7cBQFJWFto5Dqxi472uT3DKpqk';
const USDC = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
const ACCOUNT_RENT = 2_039_280n;
const BEGINNING = 2_000_000_000n;

let chain: Awaited<ReturnType<typeof connectChain>>;
let recipient: string;
beforeEach(async () => {
  chain = await connectChain();
  chain.give(SENDER, BEGINNING);
  recipient = Keypair.generate().publicKey.toBase58();
});
afterEach(async () => {
  jest.restoreAllMocks();
  await chain.disconnect();
});

const held = (owner: string, asset?: string) => balanceOf(chain.sandbox, 'solana', owner, asset);
const sent = () => chain.asked.filter((method) => method === 'sendTransaction').length;

/** People wait for 20 seconds; the tests don't. */
function shortenWaits() {
  const wait = (signature: string) => solanaService.waitForStatus(signature, 'processed', 200);
  jest.spyOn(solanaService, 'waitForProcessed').mockImplementation(wait);
}

test('SOL arrives to the lamport, and the sender pays the fee on top', async () => {
  const { publicKey } = await solanaService.restoreWalletFromPhrase(PHRASE, SolanaDerivationPath);
  expect(publicKey.toBase58()).toBe(SENDER);
  await solanaService.sendSol(PHRASE, recipient, ' 1.234567891 ');
  const fee = BigInt(await solanaService.calculateTransactionFee());
  expect(held(recipient)).toBe(1_234_567_891n);
  expect(held(SENDER)).toBe(BEGINNING - 1_234_567_891n - fee);
  await expect(solanaService.sendSol(PHRASE, recipient, 1)).rejects.toThrow(
    'Balance: 0.765427091 SOL\n        Needed raw lamports: 1000005018 (1 SOL + 5018 lamports fee)',
  );
  expect(sent()).toBe(1);
});

test.each([
  ['1.', 'Invalid SOL amount'],
  ['.5', 'Invalid SOL amount'],
  [1e-9, 'Invalid SOL amount'],
  ['-1', 'Invalid SOL amount'],
  ['0.0000000001', 'SOL amount exceeds 9 decimal places'],
  ['0.000', 'SOL amount must be positive'],
])('%s SOL cannot be sent', async (amount, reason) => {
  await expect(solanaService.sendSol(PHRASE, recipient, amount)).rejects.toThrow(reason);
  expect(chain.asked).toEqual([]);
});

test.each([
  ['a token', USDC, [24_000, 60_000]],
  ['a token of the newer program', PYUSD, [36_000, 72_000]],
])('%s moves, and the first transfer opens an account for it', async (_, address, [again = 0, first = 0]) => {
  chain.give(SENDER, 5_000_000n, address);
  const send = (amount: bigint) =>
    solanaService.sendToken({
      wallet: PHRASE,
      destination: recipient,
      amount,
      mint: { address, decimals: 6 },
      skipPreflight: false,
    });
  const price = await solanaService.priorityFees.getPriorityFee();
  const feeFor = (units: number) => 5000n + BigInt(Math.ceil((units * price) / 1e6));
  // What the sender's own account for the token holds has been theirs before.
  await send(1_500_001n);
  expect([held(SENDER, address), held(recipient, address)]).toEqual([3_499_999n, 1_500_001n]);
  expect(held(SENDER)).toBe(BEGINNING - ACCOUNT_RENT - feeFor(first));
  await send(3_499_999n);
  expect([held(SENDER, address), held(recipient, address)]).toEqual([0n, 5_000_000n]);
  expect(held(SENDER)).toBe(BEGINNING - ACCOUNT_RENT - feeFor(first) - feeFor(again));
  await expect(send(1n)).rejects.toThrow('custom program error: 0x1');
  expect(held(recipient, address)).toBe(5_000_000n);
});

test('an amount beyond what the chain can count does not become a small one', async () => {
  chain.give(SENDER, 5_000_000n, USDC);
  const tooMuch = 2n ** 64n + 5n;
  const mint = { address: USDC, decimals: 6 };
  const token = { wallet: PHRASE, destination: recipient, amount: tooMuch, mint };
  await expect(solanaService.sendToken(token)).rejects.toThrow('more than there can be');
  const coins = { sender: SENDER, recipient, feePayer: SENDER, lamports: tooMuch };
  await expect(buildSolTransfer(solanaService, coins)).rejects.toThrow('more than there can be');
  expect([held(recipient, USDC), sent()]).toEqual([0n, 0]);
});

test('when the answer to a transfer is lost, the chain tells that it has happened', async () => {
  chain.strike('sendTransaction', 'answer lost');
  await solanaService.sendSol(PHRASE, recipient, '1');
  expect(held(recipient)).toBe(1_000_000_000n);
  expect(sent()).toBe(1);
});

test.each<[string, object, boolean]>([
  ['a node that lost touch', { code: -32000, message: 'context deadline exceeded' }, false],
  [
    'a program that speaks of one',
    { code: -32002, message: 'Transaction simulation failed', data: { logs: ['Program log: timeout'] } },
    true,
  ],
])('%s decides nothing by its words alone', async (_, error, isRefused) => {
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (!String(init?.body).includes('"sendTransaction"')) return send(input, init);
    if (!isRefused) await send(input, init);
    return Response.json({ jsonrpc: '2.0', id: JSON.parse(String(init?.body)).id, error });
  };
  const sending = solanaService.sendSol(PHRASE, recipient, '1');
  if (isRefused) await expect(sending).rejects.toThrow('Transaction simulation failed');
  else await sending;
  expect(held(recipient)).toBe(isRefused ? 0n : 1_000_000_000n);
});

test('when the sockets are cut, a last look still finds the transfer', async () => {
  shortenWaits();
  jest.spyOn(solanaService.connection, 'onSignature').mockImplementation(() => {
    throw new Error('No socket');
  });
  await solanaService.sendSol(PHRASE, recipient, '1');
  expect(held(recipient)).toBe(1_000_000_000n);
});

test('a transfer of which nobody knows anything is neither done nor failed, and is not sent again', async () => {
  shortenWaits();
  const heard: string[] = [];
  for (const lose of [
    () => chain.strike('sendTransaction', 'never arrives'),
    () => {
      solanaState(chain.sandbox).isDropping = true;
    },
    () => chain.strike('getSignatureStatuses', 'answer lost'),
  ]) {
    lose();
    const before = sent();
    const failure = await solanaService.sendSol(PHRASE, recipient, '0.1').catch((error: unknown) => error);
    expect(failure).toBeInstanceOf(TransactionOutcomeError);
    expect(failure).toMatchObject({ outcome: 'unknown' });
    solanaService.onTransactionStatus((failure as TransactionOutcomeError).txHash, (status) =>
      heard.push(status),
    );
    expect(sent()).toBe(before + 1);
    chain.recover();
  }
  expect(heard).toEqual([]);
});

test('a transfer that the node refuses fails at once', async () => {
  jest.spyOn(solanaService, 'getLatestBlockhashKit').mockImplementation(async () => {
    const { value } = await solanaService.connection.getLatestBlockhashAndContext();
    return value;
  });
  const old = await solanaService.getLatestBlockhashKit();
  chain.skipTime(70_000);
  jest.spyOn(solanaService, 'getLatestBlockhashKit').mockResolvedValue(old);
  await expect(solanaService.sendSol(PHRASE, recipient, '1')).rejects.toThrow('Blockhash not found');
  // A new account must hold enough to stay.
  jest.restoreAllMocks();
  await expect(solanaService.sendSol(PHRASE, recipient, '0.0001')).rejects.toThrow(
    'insufficient funds for rent',
  );
  expect(held(SENDER)).toBe(BEGINNING);
});

test('the whole balance can be sent, but for what keeps the account', async () => {
  const largest = await solanaService.calculateMaxSendableAmount(SENDER, recipient);
  await solanaService.sendSol(PHRASE, recipient, largest);
  expect(held(SENDER)).toBe(890_880n);
  // With too little to stay, the account is emptied.
  const rest = await solanaService.calculateMaxSendableAmount(SENDER, recipient);
  await solanaService.sendSol(PHRASE, recipient, rest);
  expect(held(SENDER)).toBe(0n);
  expect(await solanaService.calculateMaxSendableAmount(SENDER, recipient)).toBe('0');
});
