/*
 * Decodes a prepared Solana transaction, has the active MPC wallet sign it and checks the answer
 * before handing it back. What can be checked beforehand comes first: the wallet is ready, is the
 * expected one and is among the required signers. Afterwards the message must be unchanged and the
 * wallet's signature must verify against it.
 */
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner } from '@/core/session/owner';
import { getReadyForAction } from '../readiness';
import { getCurrentWalletType } from '../walletType';
import { SEED_PHRASE_UNSUPPORTED_MESSAGE, type SignerContext } from './evmAccount';
import type { Review } from './review';

interface SignedPreparedSolanaTransaction {
  signedTransactionBase64: string;
  /** The wallet's own, in base58. The chain knows the transaction by its first one, which may be a sponsor's. */
  signature: string;
}

/**
 * Signs a Solana transaction that the backend has prepared, and makes sure that the wallet signed exactly that.
 * The caller submits it.
 */
export async function signPreparedSolanaTransaction({
  sdk,
  transactionBase64,
  expectedSigner,
  review,
}: {
  sdk: NuvraSDK;
  transactionBase64: string;
  expectedSigner: string;
  context?: SignerContext;
  review: Review<Uint8Array>;
}): Promise<SignedPreparedSolanaTransaction> {
  // Noted before the first wait, so that it stands for the person who made the call and not for
  // somebody who signs in while the libraries load.
  const owner = noteOwner();
  const [{ VersionedTransaction }, { ed25519 }, { base58, base64 }, chains] = await Promise.all([
    import('@solana/web3.js'),
    import('@noble/curves/ed25519.js'),
    import('@scure/base'),
    import('@/core/chains/solana/BlockchainServiceFactory'),
  ]);
  const preparedBytes = base64.decode(transactionBase64);
  if (preparedBytes.length === 0) throw new Error('Prepared Solana transaction is empty');
  const prepared = VersionedTransaction.deserialize(preparedBytes).message;
  // The message alone, without the signature slots, since these are meant to change when the
  // wallet signs.
  const message = prepared.serialize();

  if (getCurrentWalletType() !== 'mpc') throw new Error(SEED_PHRASE_UNSUPPORTED_MESSAGE);
  const readiness = await owner.settle(getReadyForAction({ chain: 'solana' }));
  if (readiness.type !== 'ready') throw new Error('MPC Solana wallet is not available');
  // An exact comparison, as upper and lower case are different digits in base58.
  if (readiness.wallet.address !== expectedSigner) {
    throw new Error('Prepared Solana transaction signer does not match the active wallet');
  }
  // Required signers come first among the static keys, and the signatures have the same order, so
  // index serves for both. With a sponsor at 0 and the wallet at 1, the wallet's signature is
  // signatures[1].
  const signers = prepared.staticAccountKeys.slice(0, prepared.header.numRequiredSignatures);
  const index = signers.findIndex((key) => key.toBase58() === expectedSigner);
  if (index < 0) throw new Error('Expected Solana wallet is not a required transaction signer');

  const { BlockchainServiceFactory, DEFAULT_CONNECTIONS } = chains;
  const service = BlockchainServiceFactory.getSolanaService(DEFAULT_CONNECTIONS.solana, sdk);
  service.setWalletAddress(expectedSigner);
  const { signedTransaction } = await owner.settle(service.signSerializedTransaction(preparedBytes, review));

  const signed = VersionedTransaction.deserialize(signedTransaction);
  const signedMessage = signed.message.serialize();
  // The loop runs over the signed bytes only. Without the comparison of lengths, a message cut
  // short would pass.
  if (signedMessage.length !== message.length || signedMessage.some((byte, at) => byte !== message[at])) {
    throw new Error('Wallet signed a different Solana transaction message');
  }
  const signature = signed.signatures[index];
  // The order counts: verify is reached only with 64 bytes that aren't all zero, so an empty slot
  // ends in the error below.
  const isValid =
    signature?.length === 64 &&
    signature.some((byte) => byte !== 0) &&
    ed25519.verify(signature, message, base58.decode(expectedSigner));
  if (!isValid) throw new Error('Wallet returned an invalid Solana transaction signature');
  return {
    signedTransactionBase64: base64.encode(signedTransaction),
    signature: base58.encode(signature),
  };
}
