/*
 * Builds a Solana transaction with one transfer, has the sandbox's signed-in wallet sign it and
 * looks at the answer or the refusal. The person's Solana address is read anew before each test
 * and serves as payer and expected signer unless a test says otherwise. Where a refusal depends on
 * the wallet's answer, the signing service's method is mocked on its prototype.
 */
import { base64 } from '@scure/base';
import { Keypair, PublicKey, SystemProgram, TransactionMessage, VersionedTransaction } from '@solana/web3.js';
import { anything } from '@test/anything';
import { SolanaSigningService } from '@/core/chains/solana/SolanaSigningService';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { signOut } from '@/core/session';
import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox';
import { signInWithWallets } from '../signedIn.fixture';
import { signPreparedSolanaTransaction } from './signPreparedSolanaTransaction';

let sandbox: ConnectedSandbox;
let address: string;
beforeEach(async () => {
  sandbox = connectSandbox();
  ({ solana: address } = await signInWithWallets(sandbox));
});
afterEach(async () => {
  jest.restoreAllMocks();
  await signOut();
  sandbox.disconnect();
});

/**
 * The blockhash is fixed, so two calls with the same arguments give the same message bytes. Nobody
 * has signed the result yet: its signature slots hold zeros.
 */
function prepare(
  lamports: number,
  { payer = address, to = PublicKey.default.toBase58() } = {},
): VersionedTransaction {
  const fromPubkey = new PublicKey(payer);
  const message = new TransactionMessage({
    payerKey: fromPubkey,
    recentBlockhash: PublicKey.default.toBase58(),
    instructions: [SystemProgram.transfer({ fromPubkey, toPubkey: new PublicKey(to), lamports })],
  });
  return new VersionedTransaction(message.compileToV0Message());
}
const sign = (transaction: VersionedTransaction, expectedSigner = address) =>
  signPreparedSolanaTransaction({
    sdk: {} as NuvraSDK,
    transactionBase64: base64.encode(transaction.serialize()),
    expectedSigner,
    review: anything,
  });
/** A wallet that hands back this in place of what it was given. */
const walletAnswers = (signedTransaction: Uint8Array) =>
  jest
    .spyOn(SolanaSigningService.prototype, 'signSerializedTransaction')
    .mockResolvedValue({ signature: '', signedTransaction });

test('the wallet signs exactly what was prepared', async () => {
  const prepared = prepare(5);
  const { signedTransactionBase64 } = await sign(prepared);
  const signed = VersionedTransaction.deserialize(base64.decode(signedTransactionBase64));
  expect([...signed.message.serialize()]).toEqual([...prepared.message.serialize()]);
  // The slot held 64 zero bytes before, so a single other byte shows that the wallet has filled it
  // in.
  expect(signed.signatures[0]?.some((byte) => byte !== 0)).toBe(true);
});

test('anything else is refused', async () => {
  const stranger = Keypair.generate().publicKey.toBase58();
  await expect(sign(prepare(5), stranger)).rejects.toThrow('signer does not match the active wallet');
  // The amount differs, 6 lamports against 5, so the comparison of the messages fails before any
  // signature is looked at.
  walletAnswers(prepare(6).serialize());
  await expect(sign(prepare(5))).rejects.toThrow('Wallet signed a different Solana transaction message');
  // The same message this time, but unsigned: the comparison passes and the slot of zeros is what
  // gets refused.
  walletAnswers(prepare(5).serialize());
  await expect(sign(prepare(5))).rejects.toThrow('Wallet returned an invalid Solana transaction signature');
});

test('a wallet that only receives is not asked to sign', async () => {
  const requests = jest.spyOn(globalThis, 'fetch');
  // The random payer is the only required signer here. The wallet's address is in the transaction,
  // but behind the signers.
  const toMe = prepare(5, { payer: Keypair.generate().publicKey.toBase58(), to: address });
  await expect(sign(toMe)).rejects.toThrow('Expected Solana wallet is not a required transaction signer');
  expect(requests).not.toHaveBeenCalled();
});
