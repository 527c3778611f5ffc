import { platformAccount, prepareMoves } from '@sandbox/world/chains/solana/solanaTransactions.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { findToken, nativeToken } from '@sandbox/world/tokens/catalogue.ts';
import { base64 } from '@scure/base';
import { Connection, Keypair, VersionedTransaction } from '@solana/web3.js';
import { signOut } from '@/core/session';
import { signInWithWallets } from '@/core/wallet/signedIn.fixture';
import { connectChain } from './connectedChain.fixture';
import { solanaService } from './SolanaService';
import { tryPayment } from './tryPayment';

const SOL = nativeToken('solana');
const tokenOf = (symbol: string) => findToken('solana', tokenBySymbol('solana', symbol).asset) ?? SOL;
const USDC = tokenOf('USDC');
const stranger = Keypair.generate().publicKey.toBase58();

let chain: Awaited<ReturnType<typeof connectChain>>;
let wallet: string;
beforeEach(async () => {
  chain = await connectChain();
  ({ solana: wallet } = await signInWithWallets(chain.sandbox));
  // It pays the fee.
  chain.give(platformAccount.address, 10n ** 9n);
});
afterEach(async () => {
  jest.restoreAllMocks();
  await signOut();
  await chain.disconnect();
});

/** In what a transaction with these amounts takes more than 25 of the token. */
async function compare(mint: string | undefined, ...amounts: [token: typeof SOL, amount: bigint][]) {
  const moves = amounts.map(([token, amount]) => ({ token, amount, from: wallet, to: stranger }));
  const { message } = VersionedTransaction.deserialize(
    base64.decode(prepareMoves(chain.sandbox, moves, 'x')),
  );
  const differences = await tryPayment(message.serialize(), { wallet, mint, amount: 25_000_000n });
  return differences.filter(Boolean);
}

test('a node tells what a payment takes, whatever its programs do', async () => {
  expect(await compare(USDC.address, [USDC, 25_000_000n])).toEqual([]);
  expect(await compare(undefined, [SOL, 25_000_000n])).toEqual([]);
  // Fees and new accounts cost a little SOL, too.
  expect(await compare(USDC.address, [USDC, 1n], [SOL, 2_000_000n])).toEqual([]);

  expect(await compare(USDC.address, [USDC, 25_000_001n])).toEqual([
    `25000001 of ${USDC.address} instead of 25000000`,
  ]);
  expect(await compare(USDC.address, [SOL, 100_000_000n])).toEqual([
    '100000000 lamports instead of 10000000',
  ]);
  expect(await compare(undefined, [USDC, 1n])).toEqual([`1 of ${USDC.address} instead of 0`]);
  // What comes to nothing is not signed either. It is no sign of an altered payment.
  await expect(compare(USDC.address, [USDC, 10n ** 15n])).rejects.toThrow(
    'The network refused this transaction.',
  );
});

test('only the node that the build names is asked, whichever the backend names', async () => {
  solanaService.setRpcEndpoints(['https://elsewhere.example/rpc']);
  expect(await compare(USDC.address, [USDC, 25_000_001n])).toEqual([
    `25000001 of ${USDC.address} instead of 25000000`,
  ]);
});

test.each([
  ['may be taken by somebody else', 72, 'other rights'],
  ['belongs to somebody else', 32, 'other rights'],
])('a payment after which the rest %s is refused', async (_, at, difference) => {
  const { simulateTransaction } = Connection.prototype;
  jest.spyOn(Connection.prototype, 'simulateTransaction').mockImplementation(async function (
    this: Connection,
    ...request: unknown[]
  ) {
    const answer = await simulateTransaction.apply(this, request as [VersionedTransaction]);
    for (const account of answer.value.accounts ?? []) {
      const bytes = base64.decode(account?.data[0] ?? '');
      if (!account || bytes.length < 165) continue;
      bytes[at] = (bytes[at] ?? 0) ^ 1;
      account.data[0] = base64.encode(bytes);
    }
    return answer;
  });
  expect(await compare(USDC.address, [USDC, 1n])).toContainEqual(expect.stringContaining(difference));
});
