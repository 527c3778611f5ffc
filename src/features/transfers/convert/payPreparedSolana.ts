import { toSolanaMint } from '@/core/chains/relayAddress';
import { onlySolanaPayment } from '@/core/chains/solana/messageReviews';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner, OwnerChangedError } from '@/core/session/owner';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { ChainOperationWriteError } from '@/core/wallet/operations/ChainOperationWriteError';
import { prepareChainWrite } from '@/core/wallet/operations/prepareChainWrite';
import { submitPreparedSolanaOperation } from '@/core/wallet/operations/submitOperation';
import { releaseChainWriteAttempt } from '@/core/wallet/operations/writeAttempts';
import { mostOfPayment } from '@/core/wallet/secure/relay/relayPayment';
import { NotReviewedError } from '@/core/wallet/signing/review';
import { signPreparedSolanaTransaction } from '@/core/wallet/signing/signPreparedSolanaTransaction';
import { t } from '@/ui/language';
import { toPayment } from '../relay/checkRelayQuote';
import type { RelayQuote, RelayQuoteRequest } from '../relay/relayRecords';
import type { PaymentNotes, RelayPayment } from '../relay/runRelayQuote';
import { whyNotSent } from '../relay/whyNotSent';

const ATTEMPT_PREFIX = 'prediction-cash-convert';

/** The transaction gets a price of its own a moment later. Where a quote leaves no room for that, it would often be refused. */
function leastOf({
  amount,
  minimumAmount = amount,
}: RelayQuote['details']['currencyOut']): string | undefined {
  if (!isPositive(amount) || !isPositive(minimumAmount)) return minimumAmount;
  const usual = (BigInt(amount) * 995n) / 1000n;
  return String(usual < BigInt(minimumAmount) ? usual : minimumAmount);
}

const isPositive = (raw: string | undefined): raw is string => raw !== undefined && /^[1-9]\d*$/.test(raw);

/** Pays for a conversion on Solana with a transaction that the backend prepares, and whose fee it pays. */
export async function payPreparedSolana({
  sdk,
  quote,
  request,
  nameRequest,
  noteLeaving,
}: PaymentNotes & {
  sdk: NuvraSDK | null;
  quote: RelayQuote;
  request: RelayQuoteRequest;
}): Promise<RelayPayment> {
  if (!sdk?.chainPlatform) {
    return refused(t('convert.noSolana', 'Sponsored Solana conversion is unavailable.'));
  }
  const { user: signer, recipient, originCurrency, destinationCurrency } = request;
  const { currencyIn, currencyOut } = quote.details;
  const inputAmountRaw = currencyIn.amount;
  const minimumOutputAmountRaw = leastOf(currencyOut);
  if (!signer || !recipient || !isPositive(inputAmountRaw) || !isPositive(minimumOutputAmountRaw)) {
    return refused(t('convert.noTerms', 'The conversion quote is missing exact terms.'));
  }

  const owner = noteOwner();
  const terms = [originCurrency, inputAmountRaw, minimumOutputAmountRaw, recipient];
  const attempt = [ATTEMPT_PREFIX, signer, ...terms].join('|');
  const { chainPlatform } = sdk;
  let release = () => {};
  try {
    const { prepared, submitIdempotencyKey } = await prepareChainWrite({
      scope: attempt,
      prefix: ATTEMPT_PREFIX,
      prepare: (idempotencyKey) =>
        owner.settle(
          chainPlatform.prepareRelayBridge(
            {
              originChainId: request.originChainId,
              destinationChainId: request.destinationChainId,
              originCurrency,
              destinationCurrency,
              inputAmountRaw,
              minimumOutputAmountRaw,
              recipient,
            },
            idempotencyKey,
          ),
        ),
    });
    release = () => releaseChainWriteAttempt(attempt, submitIdempotencyKey);
    // It is another request than the quote's.
    await owner.settle(nameRequest(prepared.requestId));
    // An earlier try has got further: it is followed, and not signed again.
    if (prepared.state !== 'PREPARED') await owner.settle(noteLeaving());
    const { transactionHash } = await submitPreparedSolanaOperation({
      sdk,
      prepared,
      expectedSigner: signer,
      submitIdempotencyKey,
      review: onlySolanaPayment({
        wallet: signer,
        mint: toSolanaMint(originCurrency),
        amount: mostOfPayment(toPayment(quote, request)),
      }),
      context: { reason: 'transaction' },
      async signTransaction(transaction) {
        const signed = await signPreparedSolanaTransaction(transaction);
        await noteLeaving();
        return signed;
      },
    });
    release();
    return { success: true, txHash: transactionHash };
  } catch (error) {
    if (error instanceof MPCAuthExpiredError || error instanceof OwnerChangedError) throw error;
    // What was not signed is prepared anew: its price may have moved.
    if (error instanceof NotReviewedError) release();
    const message = whyNotSent(error, t('convert.conversionFailed', 'Conversion failed'));
    // Everything else was thrown before the transaction was handed over.
    if (!(error instanceof ChainOperationWriteError)) return refused(message);
    const { safeToRetry, transactionHash: txHash } = error;
    if (!safeToRetry) return { success: false, error: message, outcome: 'unknown', txHash };
    release();
    return refused(message);
  }
}

const refused = (error: string): RelayPayment => ({ success: false, error });
