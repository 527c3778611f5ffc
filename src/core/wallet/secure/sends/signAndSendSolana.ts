import { describeStillProcessing } from '@/core/chains/outcome';
import type { NoteLeaving } from '@/core/chains/sendTrace';
import type { SolanaReview } from '@/core/chains/solana/messageReviews';
import { GaslessExecutionError } from '@/core/chains/sponsorship/gaslessErrors';
import { findRefused } from '@/core/refusals';
import { isRefusal } from '@/core/sdk/NuvraError';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner } from '@/core/session/owner';
import type { SignerContext } from '../../signing/evmAccount';
import { openWallet } from './openWallet';

/** Signs a transaction that was built on this device, and sends it; gives its signature in base58. */
export async function signAndSendSolanaTransaction({
  sdk,
  base64Tx,
  review,
  moonPayTransactionId,
  noteLeaving,
}: {
  sdk: NuvraSDK;
  base64Tx: string;
  /** What the person has looked at. */
  review: SolanaReview;
  /** With it the backend's fee payer signs, too, and the backend sends. */
  moonPayTransactionId?: string;
  noteLeaving?: NoteLeaving;
  context?: SignerContext;
}): Promise<string> {
  const owner = noteOwner();
  const readiness = await openWallet('solana');
  if (readiness.type !== 'ready') throw new Error('MPC Solana wallet is not available');
  const [{ base58, base64 }, { BlockchainServiceFactory, DEFAULT_CONNECTIONS }] = await owner.settle(
    Promise.all([import('@scure/base'), import('@/core/chains/solana/BlockchainServiceFactory')]),
  );
  const transaction = base64.decode(base64Tx);
  const service = BlockchainServiceFactory.getSolanaService(DEFAULT_CONNECTIONS.solana, sdk);
  // The service is shared: it notes the address before it first waits, so nothing may come between these two.
  service.setWalletAddress(readiness.wallet.address);
  if (!moonPayTransactionId) {
    return base58.encode(
      (await service.signAndSendTransaction({ transaction }, review, noteLeaving)).signature,
    );
  }
  const { signedTransaction } = await owner.settle(service.signSerializedTransaction(transaction, review));
  const { PublicKey } = await owner.settle(import('@solana/web3.js'));
  const wallet = new PublicKey(readiness.wallet.address);
  return relay(sdk, base64.encode(signedTransaction), moonPayTransactionId, async () => {
    const [latest] = await service.connection.getSignaturesForAddress(wallet, { limit: 1 });
    return latest?.signature;
  });
}

/** By then the chain tells of what it has taken. */
const LAG_MS = 5000;

/**
 * The transaction's id is the fee payer's signature, which nobody here knows without the answer. So after a refusal, which
 * may be for a copy that the network has made of the request, the chain is asked whether the wallet has done anything since.
 */
async function relay(
  sdk: NuvraSDK,
  signedTransaction: string,
  transactionId: string,
  findLatest: () => Promise<string | undefined>,
): Promise<string> {
  const before = await findLatest();
  let cause: unknown;
  try {
    const { signature } = await sdk.gasless.relayMoonPaySolana(signedTransaction, transactionId);
    if (signature) return signature;
  } catch (error) {
    const look = async () => {
      const latest = await findLatest();
      return latest === before ? undefined : latest;
    };
    if (isRefusal(error) && (await findRefused(look, LAG_MS)).kind === 'not there') throw error;
    cause = error;
  }
  throw new GaslessExecutionError(describeStillProcessing(), {
    safeToFallback: false,
    cause,
  });
}
