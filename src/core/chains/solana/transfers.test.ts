import { balanceOf } from '@sandbox/chains/ledger.ts';
import { solanaState } from '@sandbox/chains/solana/chain.ts';
import { PYUSD } from '@sandbox/chains/solana/tokenAccounts.ts';
import { Keypair } from '@solana/web3.js';
import { SolanaDerivationPath } from '@/core/sdk/environment';
import { connectChain } from './connectedChain.fixture';
import { solanaService } from './SolanaService';
import { TransactionStatusTimeoutError } from './StatusTracker';

// The bundles carry this package in place of Node's own module, whose bytes are foreign to a browser's.
jest.mock('buffer', () => jest.requireActual('buffer/'));

const PHRASE = `${'abandon '.repeat(11)}about`;
const SENDER = 'HAgk14JpMQLgt6rVgv7cBQFJWFto5Dqxi472uT3DKpqk';
const USDC = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
const RENT = 2_039_280n;

let chain: Awaited<ReturnType<typeof connectChain>>;
let recipient: string;
beforeEach(async () => {
  chain = await connectChain();
  chain.give(SENDER, 2_000_000_000n);
  recipient = Keypair.generate().publicKey.toBase58();
});
afterEach(async () => {
  await chain.disconnect();
});

const held = (owner: string, asset?: string) => balanceOf(chain.sandbox, 'solana', owner, asset);

test('SOL arrives to the lamport, and the sender pays the fee on top', async () => {
  const { publicKey } = await solanaService.restoreWalletFromPhrase(PHRASE, SolanaDerivationPath);
  expect(publicKey.toBase58()).toBe(SENDER);
  await solanaService.sendSol(PHRASE, recipient, ' 1.234567891 ');
  expect(held(recipient)).toBe(1_234_567_891n);
  const fee = BigInt(await solanaService.calculateTransactionFee());
  expect(held(SENDER)).toBe(2_000_000_000n - 1_234_567_891n - fee);
  await expect(solanaService.sendSol(PHRASE, recipient, 1)).rejects.toThrow(
    'Balance: 0.765427091 SOL\n        Needed raw lamports: 1000005018 (1 SOL + 5018 lamports fee)',
  );
});
