import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { base64 } from '@scure/base';
import { Keypair, PublicKey, TransactionMessage, VersionedTransaction } from '@solana/web3.js';
import { anything } from '@test/anything';
import { BlockchainServiceFactory } from '@/core/chains/solana/BlockchainServiceFactory';
import { connectChain } from '@/core/chains/solana/connectedChain.fixture';
import { solanaService } from '@/core/chains/solana/SolanaService';
import { solTransferInstructions } from '@/core/chains/solana/transfers';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { signOut } from '@/core/session';
import { useMPCStore } from '../../mpcStore';
import { signInWithWallets } from '../../signedIn.fixture';
import { signAndSendSolanaTransaction } from './signAndSendSolana';

const RELAY = '/api/gasless/solana/moonpay/relay';

let chain: Awaited<ReturnType<typeof connectChain>>;
let sdk: NuvraSDK;
let me: string;
let recipient: string;
beforeEach(async () => {
  chain = await connectChain();
  ({ sdk, solana: me } = await signInWithWallets(chain.sandbox));
  recipient = Keypair.generate().publicKey.toBase58();
});
afterEach(async () => {
  jest.restoreAllMocks();
  BlockchainServiceFactory.clearInstances();
  await signOut();
  await chain.disconnect();
});

const received = () => balanceOf(chain.sandbox, 'solana', recipient);

async function build({ feePayer = me, lamports = 1_000_000n } = {}): Promise<string> {
  const sender = new PublicKey(me);
  const instructions = solTransferInstructions({
    sender,
    recipient: new PublicKey(recipient),
    lamports,
    priorityFee: 0,
  });
  const { blockhash: recentBlockhash } = await solanaService.getLatestBlockhashKit();
  const message = new TransactionMessage({
    payerKey: new PublicKey(feePayer),
    recentBlockhash,
    instructions,
  });
  return base64.encode(new VersionedTransaction(message.compileToV0Message()).serialize());
}

test.each(['answer lost', 'done and refused'] as const)(
  'a transaction is sent once, also when: %s',
  async (mishap) => {
    await signAndSendSolanaTransaction({ sdk, base64Tx: await build(), review: anything });
    expect(received()).toBe(1_000_000n);
    chain.strike('sendTransaction', mishap);
    // With the same amount it would be the same transaction.
    await signAndSendSolanaTransaction({
      sdk,
      base64Tx: await build({ lamports: 2_000_000n }),
      review: anything,
    });
    expect(received()).toBe(3_000_000n);
    expect(chain.asked.filter((method) => method === 'sendTransaction')).toHaveLength(2);
  },
);

describe('through the fee payer of the backend', () => {
  const relay = async () => {
    const { publicKey } = await sdk.gasless.getMoonPaySolanaConfig();
    const base64Tx = await build({ feePayer: publicKey });
    return {
      base64Tx,
      sent: signAndSendSolanaTransaction({ sdk, base64Tx, review: anything, moonPayTransactionId: 'm-1' }),
    };
  };

  test('the very message that was built is signed, and costs the person no fee', async () => {
    const before = balanceOf(chain.sandbox, 'solana', me);
    const handOver = jest.spyOn(sdk.gasless, 'relayMoonPaySolana');
    const { base64Tx, sent } = await relay();
    expect(await sent).toMatch(/^[1-9A-HJ-NP-Za-km-z]{80,90}$/);
    const messageOf = (text = '') => [
      ...VersionedTransaction.deserialize(base64.decode(text)).message.serialize(),
    ];
    expect(messageOf(handOver.mock.calls[0]?.[0])).toEqual(messageOf(base64Tx));
    expect(received()).toBe(1_000_000n);
    expect(balanceOf(chain.sandbox, 'solana', me)).toBe(before - 1_000_000n);
  });

  test('a lost answer leaves open whether it was sent; a refusal does not', async () => {
    chain.sandbox.faults.add({ kind: 'lose-answer', path: RELAY });
    const unknown = { name: 'GaslessExecutionError', safeToFallback: false };
    await expect((await relay()).sent).rejects.toMatchObject(unknown);
    expect(received()).toBe(1_000_000n);
    chain.sandbox.faults.add({ kind: 'error', path: RELAY, status: 200, body: { success: true, data: {} } });
    await expect((await relay()).sent).rejects.toMatchObject(unknown);
    chain.sandbox.faults.add({ kind: 'error', path: RELAY, status: 422 });
    await expect((await relay()).sent).rejects.toMatchObject({ name: 'NuvraError', status: 422 });
    expect(received()).toBe(1_000_000n);
  });

  test.each([
    ['as it has been had before', undefined],
    ['because the first copy has spent the money', { message: 'Not enough USDC' }],
  ])('a request that the network repeats on its own is not called refused %s', async (_, refusal) => {
    const send = globalThis.fetch;
    globalThis.fetch = async (input, init) => {
      const isRelay = String(input).endsWith(RELAY);
      if (isRelay) await send(input, init);
      return isRelay && refusal ? Response.json(refusal, { status: 422 }) : send(input, init);
    };
    await expect((await relay()).sent).rejects.toMatchObject({ safeToFallback: false });
    expect(received()).toBe(1_000_000n);
  });
});

test('nothing is signed for people without a wallet on the service', async () => {
  const base64Tx = await build();
  useMPCStore.getState().actions.reset();
  await expect(signAndSendSolanaTransaction({ sdk, base64Tx, review: anything })).rejects.toThrow(
    'Seed-phrase wallets are no longer supported',
  );
});
