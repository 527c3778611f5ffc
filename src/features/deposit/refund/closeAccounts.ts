import { base64 } from '@scure/base';
import { VersionedTransaction } from '@solana/web3.js';
import { TransactionOutcomeError } from '@/core/chains/outcome';
import { type Lifetime, submitOnce } from '@/core/chains/solana/connection';
import { onlyAccountClosing, type SolanaReview } from '@/core/chains/solana/messageReviews';
import { solanaService } from '@/core/chains/solana/SolanaService';
import type { SolanaSigningService } from '@/core/chains/solana/SolanaSigningService';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { createPersonStore } from '@/core/stores/createStore';
import { t } from '@/ui/language';

/** A transaction that closes token accounts, in base64. */
export interface RefundTransaction {
  serializedTransaction: string;
}

interface SentTransaction {
  signature: string;
  lifetime: Lifetime;
  hasLanded: boolean;
}

/**
 * What earlier runs have sent, by the prepared transaction. Closed accounts cannot be closed again, so a run that is
 * repeated has to go on where the last one ended.
 */
const useSentTransactions = createPersonStore<Readonly<Record<string, SentTransaction | undefined>>>(
  () => ({}),
);
const note = (prepared: string, sent: SentTransaction | undefined) =>
  useSentTransactions.setState({ [prepared]: sent });

/**
 * Signs, sends and awaits the transactions one after the other. Fails at the first that does not land, and before all of
 * them when one does anything but give the person their SOL back.
 */
export async function closeAccounts(
  transactions: readonly RefundTransaction[],
  signer: SolanaSigningService,
  onProgress: (signatures: readonly string[]) => void,
): Promise<{ signatures: string[] }> {
  const owner = noteOwner();
  const review = onlyAccountClosing(signer.getWalletAddress() ?? '');
  for (const { serializedTransaction: prepared } of transactions) {
    const { message } = VersionedTransaction.deserialize(base64.decode(prepared));
    await owner.settle(review.pass(message.serialize()));
  }
  const signatures: string[] = [];
  for (const { serializedTransaction: prepared } of transactions) {
    signatures.push((await finishEarlier(prepared, owner)) ?? (await send(prepared, signer, review, owner)));
    onProgress([...signatures]);
  }
  return { signatures };
}

/** The signature of an earlier run, once that has landed. Undefined when the transaction has to be sent. */
async function finishEarlier(prepared: string, owner: WorkOwner): Promise<string | undefined> {
  const sent = useSentTransactions.getState()[prepared];
  if (!sent || sent.hasLanded) return sent?.signature;
  const failure = await owner.settle(learnOutcome(sent));
  note(prepared, failure ? undefined : { ...sent, hasLanded: true });
  return failure ? undefined : sent.signature;
}

async function send(
  prepared: string,
  signer: SolanaSigningService,
  review: SolanaReview,
  owner: WorkOwner,
): Promise<string> {
  const lifetime = await owner.settle(solanaService.getLatestBlockhashKit());
  const { signedTransaction } = await owner.settle(
    signer.signTransactionWithKit(base64.decode(prepared), review, lifetime),
  );
  const transaction = VersionedTransaction.deserialize(signedTransaction);
  const options = { skipPreflight: false, maxRetries: 3 };
  const signature = await owner.settle(submitOnce(solanaService.connection, transaction, options));
  const sent = { signature, lifetime, hasLanded: false };
  note(prepared, sent);
  const failure = await owner.settle(awaitLanding(sent));
  note(prepared, failure ? undefined : { ...sent, hasLanded: true });
  if (failure) throw failure;
  return signature;
}

/** Gives the reason when the transaction will never land, and fails while nobody knows. */
async function awaitLanding(sent: SentTransaction): Promise<Error | undefined> {
  try {
    await solanaService.waitForProcessed(sent.signature);
    void solanaService.confirmTransaction(sent.lifetime, sent.signature);
    return undefined;
  } catch (error) {
    if (!(error instanceof TransactionOutcomeError)) throw error;
    // Slow is not lost.
    return error.outcome === 'reverted' ? error : learnOutcome(sent);
  }
}

/** The same for one that was sent a while ago. It takes until the transaction's last block at most. */
async function learnOutcome({ signature, lifetime }: SentTransaction): Promise<Error | undefined> {
  if (await solanaService.confirmTransaction(lifetime, signature)) return undefined;
  const { connection } = solanaService;
  try {
    // In this order: what nobody knows after its last block can no longer land.
    const height = await connection.getBlockHeight('confirmed');
    const history = { searchTransactionHistory: true };
    const { value } = await connection.getSignatureStatus(signature, history);
    if (value) return value.err ? new Error(solanaService.formatSolanaError(value.err)) : undefined;
    if (height > lifetime.lastValidBlockHeight) {
      return new Error(
        t('sheets.refundSol.notTaken', 'The network did not take the transaction. Please try again.'),
      );
    }
  } catch {
    // Without the node, nobody knows.
  }
  throw new Error(
    t('sheets.refundSol.unconfirmed', 'Not confirmed yet. Try again in a minute: nothing is sent twice.'),
  );
}
