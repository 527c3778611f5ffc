/*
 * Runs the Solana signing service against a sandbox chain and checks what it signs, what it sends
 * and where the money ends up. Before each test a chain is connected, somebody signs in, and the
 * factory's service gets their address. Transfers are prepared as bytes, handed to the service,
 * and judged by balances, by landed signatures or by verifying the signature. The service is
 * shared and keeps an address and a prepared blockhash between calls, which several tests put to
 * use.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { solanaState } from '@sandbox/world/chains/solana/chain.ts';
import { base58 } from '@scure/base';
import { Keypair, PublicKey, TransactionMessage, VersionedTransaction } from '@solana/web3.js';
import { anything } from '@test/anything';
import { signOut } from '@/core/session';
import { OwnerChangedError } from '@/core/session/owner';
import { signInWithWallets } from '@/core/wallet/signedIn.fixture';
import { BlockchainServiceFactory, DEFAULT_CONNECTIONS } from './BlockchainServiceFactory';
import { connectChain } from './connectedChain.fixture';
import { solanaService } from './SolanaService';
import type { SolanaSigningService } from './SolanaSigningService';
import { solTransferInstructions } from './transfers';

let chain: Awaited<ReturnType<typeof connectChain>>;
let service: SolanaSigningService;
let address: string;
let recipient: string;
beforeEach(async () => {
  chain = await connectChain();
  ({ solana: address } = await signInWithWallets(chain.sandbox));
  service = BlockchainServiceFactory.getSolanaService({ endpoint: chain.endpoint, network: 'mainnet-beta' });
  service.setWalletAddress(address);
  recipient = Keypair.generate().publicKey.toBase58();
});
// The factory would otherwise hand the next test a service that it still keeps from this one.
afterEach(async () => {
  jest.restoreAllMocks();
  BlockchainServiceFactory.clearInstances();
  await signOut();
  await chain.disconnect();
});

const held = (owner: string) => balanceOf(chain.sandbox, 'solana', owner);

/** A transfer as somebody else prepared it a while ago. */
function prepareTransfer(lamports: bigint, blockhash = PublicKey.default.toBase58()): Uint8Array {
  const sender = new PublicKey(address);
  const transfer = { sender, recipient: new PublicKey(recipient), lamports, priorityFee: 0 };
  const instructions = solTransferInstructions(transfer);
  const message = new TransactionMessage({ payerKey: sender, recentBlockhash: blockhash, instructions });
  return new VersionedTransaction(message.compileToV0Message()).serialize();
}

test('what is signed and sent moves the money once, even when the answer is lost', async () => {
  const before = held(address);
  await service.signAndSendTransaction({ transaction: prepareTransfer(1_000_000n) }, anything);
  // The chain takes the transaction, but the sender doesn't hear of it. The call still has to give
  // a signature, and the transfer must not be made again.
  chain.strike('sendTransaction', 'answer lost');
  const { signature } = await service.signAndSendTransaction(
    { transaction: prepareTransfer(2_000_000n) },
    anything,
  );
  expect(solanaState(chain.sandbox).landed.has(base58.encode(signature))).toBe(true);
  expect(held(recipient)).toBe(3_000_000n);
  // The two transfers make 3,000,000 lamports, and each costs a fee of 5,000. A repeated send
  // would show up here and in the recipient's balance.
  expect(held(address)).toBe(before - 3_000_000n - 10_000n);
});

test('everybody shares one service, and nobody gets the address or blockhash of another', async () => {
  const prepared = await service.connection.getLatestBlockhash();
  const stranger = Keypair.generate().publicKey.toBase58();
  service.setPreparedBlockhash(prepared.blockhash, prepared.lastValidBlockHeight);
  // Not awaited, so that the address and blockhash change while this send is under way. It has to
  // go on with the values from the moment it was called.
  const first = service.signAndSendTransaction({ transaction: prepareTransfer(1_000_000n) }, anything);
  // Before the first has got anywhere, somebody else comes along.
  service.setWalletAddress(stranger);
  // An address has the form of a blockhash, but the chain doesn't know it as one. Whoever sends
  // with it is refused, which shows whose blockhash was used.
  service.setPreparedBlockhash(stranger, 7);
  const second = service.signAndSendTransaction({ transaction: prepareTransfer(5_000_000n) }, anything);
  // The transfer names the signed-in address as its sender, while the service now holds the
  // stranger's, which has no place among the signers.
  await expect(second).rejects.toThrow('is not required to sign this transaction');
  await first;
  expect(held(recipient)).toBe(1_000_000n);
  // The blockhash that the other one prepared is still theirs.
  service.setWalletAddress(address);
  await expect(
    service.signAndSendTransaction({ transaction: prepareTransfer(1_000_000n) }, anything),
  ).rejects.toThrow('Blockhash not found');
  // Without a height the blockhash isn't used: the same value led to a refusal just now, and this
  // time the transfer goes through. Together with the first one it makes 3,000,000.
  service.setPreparedBlockhash(stranger);
  await service.signAndSendTransaction({ transaction: prepareTransfer(2_000_000n) }, anything);
  expect(held(recipient)).toBe(3_000_000n);
});

test('a prepared blockhash is used up by a send that may have happened', async () => {
  // Waits with a limit of 100 in place of the usual wait, so that the test soon gets to the
  // timeout.
  const wait = (signature: string) => solanaService.waitForStatus(signature, 'processed', 100);
  jest.spyOn(solanaService, 'waitForProcessed').mockImplementation(wait);
  const { blockhash, lastValidBlockHeight } = await service.connection.getLatestBlockhash();
  service.setPreparedBlockhash(blockhash, lastValidBlockHeight);
  // The sender can't tell this from a lost answer. So the call ends in a timeout of the status and
  // not in a refusal, and the blockhash has to count as used.
  chain.strike('sendTransaction', 'never arrives');
  await expect(
    service.signAndSendTransaction({ transaction: prepareTransfer(1_000_000n) }, anything),
  ).rejects.toThrow('Timed out waiting for transaction status: processed');
  chain.recover();
  // By now the first blockhash should no longer be relied on. The second send has to get through
  // without it, and a balance of 1,000,000 shows that the first one didn't land as well.
  chain.skipTime(70_000);
  await service.signAndSendTransaction({ transaction: prepareTransfer(1_000_000n) }, anything);
  expect(held(recipient)).toBe(1_000_000n);
});

test('nothing is signed for somebody who has left', async () => {
  const sending = service.signAndSendTransaction({ transaction: prepareTransfer(1_000_000n) }, anything);
  // The expectation is attached before signing out. The send may fail during the sign-out, and a
  // rejection that nobody handles yet could fail the test by itself.
  const outcome = expect(sending).rejects.toThrow(OwnerChangedError);
  await signOut();
  await outcome;
  expect(chain.asked).not.toContain('sendTransaction');
  await expect(service.signMessage({ message: new Uint8Array(1) }, anything)).rejects.toThrow(
    'Seed-phrase wallets are no longer supported',
  );
});

test('a message is signed as it is; a transaction may get another lifetime first', async () => {
  const transaction = prepareTransfer(1n);
  const message = (bytes: Uint8Array) => VersionedTransaction.deserialize(bytes).message;
  const plain = await service.signSerializedTransaction(transaction, anything);
  expect(message(plain.signedTransaction).serialize()).toEqual(message(transaction).serialize());
  // The recipient's address serves as a blockhash here: nothing is sent, so it only has to have
  // the right form and be easy to recognize.
  const renewed = await service.signTransactionWithKit(transaction, anything, {
    blockhash: recipient,
    lastValidBlockHeight: 9,
  });
  expect(message(renewed.signedTransaction).recentBlockhash).toBe(recipient);
  // A signature covers the message alone, not the whole transaction. With a new blockhash it must
  // be made over the changed message, or it wouldn't verify.
  for (const { signature, signedTransaction } of [plain, renewed]) {
    const signed = message(signedTransaction).serialize();
    expect(ed25519.verify(base58.decode(signature), signed, base58.decode(address))).toBe(true);
  }
});

test('people sign in to sites with their wallet', async () => {
  // Without any input the service signs a short text of its own, not the longer form that is
  // checked below.
  const { signedMessage, signature, account } = await service.signIn();
  expect(new TextDecoder().decode(signedMessage)).toBe(
    `Sign in to Nuvra with your Solana account:\n${address}`,
  );
  expect(ed25519.verify(signature, signedMessage, account.publicKey)).toBe(true);
  const input = {
    uri: 'https://example.com',
    statement: 'Welcome',
    nonce: 'n',
    issuedAt: 'now',
    resources: ['a', 'b'],
  };
  expect(service.createSignInMessage({ ...input, address: 'A' }).split('\n')).toEqual([
    'Nuvra wants you to sign in with your Solana account:',
    'A',
    '',
    'Welcome',
    '',
    'URI: https://example.com',
    'Version: 1',
    'Chain ID: mainnet',
    'Nonce: n',
    'Issued At: now',
    'Resources:',
    '- a',
    '- b',
  ]);
  // An empty list must leave no "Resources:" heading, so the text ends with the time. The nonce is
  // random, and only its length and characters can be checked.
  const plain = service.createSignInMessage({ uri: 'u', address: 'A', resources: [] });
  expect(plain).toMatch(
    /A\n\nURI: u\nVersion: 1\nChain ID: mainnet\nNonce: [\da-z]{16}\nIssued At: [^\n]+Z$/,
  );
});

// Both ways of asking have to lead to the same service, as its address and prepared blockhash
// would otherwise be set on one and missing on the other.
test('the factory keeps one service for each node', () => {
  const { solana } = DEFAULT_CONNECTIONS;
  const first = BlockchainServiceFactory.getService('solana', solana);
  expect(BlockchainServiceFactory.getSolanaService(solana)).toBe(first);
  BlockchainServiceFactory.clearInstances();
  expect(BlockchainServiceFactory.getSolanaService(solana)).not.toBe(first);
  expect(() => BlockchainServiceFactory.getService('bsc', solana)).toThrow(
    'Unsupported blockchain type: bsc',
  );
});
