import { openEmptyAccounts } from '@sandbox/services/chains/accountRent.ts';
import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { solanaState } from '@sandbox/world/chains/solana/chain.ts';
import { platformAccount, prepareMoves } from '@sandbox/world/chains/solana/solanaTransactions.ts';
import { personByEmail } from '@sandbox/world/people/people.ts';
import { nativeToken } from '@sandbox/world/tokens/catalogue.ts';
import { BlockchainServiceFactory } from '@/core/chains/solana/BlockchainServiceFactory';
import { connectChain } from '@/core/chains/solana/connectedChain.fixture';
import { solanaService } from '@/core/chains/solana/SolanaService';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { signOut } from '@/core/session';
import { OwnerChangedError } from '@/core/session/owner';
import { signInWithWallets } from '@/core/wallet/signedIn.fixture';
import { closeAccounts, type RefundTransaction } from './closeAccounts';

const RENT = 2_039_280n;
const FEE = 5000n;

let chain: Awaited<ReturnType<typeof connectChain>>;
let address: string;
let sdk: NuvraSDK;
let transactions: RefundTransaction[];
beforeEach(async () => {
  chain = await connectChain();
  ({ solana: address, sdk } = await signInWithWallets(chain.sandbox));
  openEmptyAccounts(chain.sandbox, personByEmail(chain.sandbox, 'ada@example.com').person.id, 25);
  ({ transactions } = await prepare());
  jest.spyOn(solanaService, 'waitForProcessed').mockImplementation(waitBriefly);
});
afterEach(async () => {
  jest.restoreAllMocks();
  BlockchainServiceFactory.clearInstances();
  await signOut();
  await chain.disconnect();
});

/** A wait that finds nothing gives up soon. */
const waitBriefly = (signature: string) => solanaService.waitForStatus(signature, 'processed', 300);
const prepare = async () =>
  (await sdk.refund.prepareRefund(address)) as {
    transactions: RefundTransaction[];
    summary: { accountsToClose: number; totalRentSol: number };
  };
const held = () => balanceOf(chain.sandbox, 'solana', address);
const sends = () => chain.asked.filter((method) => method === 'sendTransaction').length;
const landed = () => solanaState(chain.sandbox).landed.size;

/** One run, and how many transactions it got through. */
async function run() {
  const signer = BlockchainServiceFactory.getSolanaService({ endpoint: chain.endpoint, network: 'test' });
  signer.setWalletAddress(address);
  const progress = jest.fn();
  const ending = await closeAccounts(transactions, signer, progress).catch((error: Error) => error);
  return { ending, completed: progress.mock.calls.length };
}

test('a run that lost sight of its second transaction is finished without sending that again', async () => {
  expect(transactions).toHaveLength(3);
  const before = held();
  jest
    .spyOn(solanaService, 'waitForProcessed')
    .mockImplementationOnce(waitBriefly)
    .mockImplementationOnce((signature) => {
      // It has landed, but the phone is offline by now.
      chain.strike('getSignatureStatuses', 'never arrives');
      return solanaService.waitForStatus(signature, 'error', 50);
    });
  jest.spyOn(solanaService, 'confirmTransaction').mockResolvedValueOnce(true).mockResolvedValueOnce(false);
  const first = await run();
  expect(first.ending).toHaveProperty('message', expect.stringContaining('Not confirmed yet'));
  expect(first.completed).toBe(1);
  expect([sends(), landed()]).toEqual([2, 2]);

  chain.recover();
  const second = await run();
  expect(second.ending).toHaveProperty('signatures.length', 3);
  expect([sends(), landed()]).toEqual([3, 3]);
  expect(held()).toBe(before + 25n * RENT - 3n * FEE);
  expect((await prepare()).summary).toEqual({ accountsToClose: 0, totalRentSol: 0 });
});

test('what the network has dropped is signed anew by the next run', async () => {
  const state = solanaState(chain.sandbox);
  state.isDropping = true;
  const first = run();
  while (sends() === 0) await new Promise((resolve) => setTimeout(resolve, 20));
  chain.skipTime(90_000);
  expect((await first).ending).toHaveProperty('message', expect.stringContaining('did not take'));
  state.isDropping = false;
  expect((await run()).completed).toBe(3);
  expect([sends(), landed()]).toEqual([4, 3]);
});

test('nothing more is signed once the person has gone', async () => {
  const running = run();
  while (sends() === 0) await new Promise((resolve) => setTimeout(resolve, 5));
  await signOut();
  expect((await running).ending).toBeInstanceOf(OwnerChangedError);
  expect(sends()).toBe(1);
});

test('transactions that do anything but close accounts for their owner are not signed, nor are those before them', async () => {
  const [honest] = transactions;
  const moves = [{ token: nativeToken('solana'), amount: 1n, from: address, to: platformAccount.address }];
  const altered = { serializedTransaction: prepareMoves(chain.sandbox, moves, 'altered') };
  transactions = honest ? [honest, altered] : [];
  const { ending, completed } = await run();
  expect(ending).toHaveProperty('message', expect.stringContaining('doesn’t match what you reviewed'));
  expect([completed, sends(), landed()]).toEqual([0, 0, 0]);
});
