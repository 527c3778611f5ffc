import type { TransactionSerializable } from 'viem';
import { getActiveEvmAccount, type SignerContext } from './evmAccount';
import type { PreparedEvmTransaction } from './preparedEvmRequest';
import type { Review } from './review';
import { sameEvmAddress } from './sameEvmAddress';

interface SignedPreparedEvmTransaction {
  rawSignedTransaction: `0x${string}`;
  transactionHash: `0x${string}`;
}

/**
 * Signs a transaction that the backend has prepared. What comes back is the very transaction that was checked,
 * signed by the expected account for the expected chain, or nothing. The caller submits it.
 */
export async function signPreparedEvmTransaction({
  sdk,
  transaction,
  expectedSigner,
  expectedChainId,
  context = { reason: 'swap' },
  review,
}: {
  sdk?: unknown;
  transaction: PreparedEvmTransaction;
  expectedSigner: string;
  expectedChainId: number;
  context?: SignerContext;
  /** What the person has looked at. */
  review: Review<TransactionSerializable>;
}): Promise<SignedPreparedEvmTransaction> {
  const [{ keccak256 }, { isEvmAddress }, { buildPreparedEvmRequest }, transactions] = await Promise.all([
    import('viem/utils'),
    import('@/core/chains/evm/address'),
    import('./preparedEvmRequest'),
    import('./evmTransactions'),
  ]);
  if (!sameEvmAddress(transaction.from, expectedSigner) || !isEvmAddress(expectedSigner)) {
    throw new Error('Prepared EVM transaction signer does not match the operation');
  }
  if (transaction.chainId !== expectedChainId) {
    throw new Error('Prepared EVM transaction chain does not match the operation');
  }
  const request = buildPreparedEvmRequest(transaction);
  const { readUnsignedTransaction, recoverSender, unsignedHash, withoutSignature } = transactions;
  const expectedHash = unsignedHash(readUnsignedTransaction(request));
  const account = await getActiveEvmAccount({ sdk, context, expectedAddress: expectedSigner });
  const rawSignedTransaction = await account.signTransaction(request, review);
  const signed = withoutSignature(rawSignedTransaction);
  if (
    unsignedHash(signed) !== expectedHash ||
    !sameEvmAddress(await recoverSender(rawSignedTransaction), expectedSigner) ||
    signed.chainId !== request.chainId
  ) {
    throw new Error('Wallet signed a different EVM transaction');
  }
  return { rawSignedTransaction, transactionHash: keccak256(rawSignedTransaction) };
}
