import { formatUsd } from '@/core/figures';
import { TransferNotice, type TransferRowProps } from '@/features/transfers/kit/TransferPieces';
import { ErrorBanner } from '@/ui/feedback/ErrorBanner';
import { type Translate, useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { nameNetwork } from '../recipient/recipientLists';
import { SendReviewView } from '../SendReviewView';
import { SEND_STATUS, SEND_STEP } from '../sendTypes';
import { describeNetworkFee } from './amount/feeTexts';
import { TokenResultStep } from './TokenResultStep';
import { type TokenReview, useReviewStep } from './useReviewStep';

/**
 * The review and the result of a token send, whichever the flow is at. Draw it in one place for both steps: the result
 * belongs to the review before it. While `step` is "review" and `sendStatus` "PENDING", the wallet is signing, and
 * nobody may close the flow or go back.
 */
export function TokenReviewOrResult({ onDone }: { onDone: () => void }) {
  const review = useReviewStep();
  return review.flow.step === SEND_STEP.RESULT ? (
    <TokenResultStep review={review} onDone={onDone} />
  ) : (
    <TokenReviewStep review={review} />
  );
}

function TokenReviewStep({ review }: { review: TokenReview }) {
  const { t } = useTranslation();
  const { flow, send, receipt, conversion, isSending, needsPreparation, intentError } = review;
  const failure = flow.sendStatus === SEND_STATUS.FAILED ? flow.sendError : null;
  return (
    <SendReviewView
      testID="send.review"
      label={receipt?.isMinimum ? t('send.review.youGetAtLeast', 'You get at least') : undefined}
      receives={receipt?.received ? `${receipt.received} ${send?.receiveSymbol}` : '…'}
      network={nameNetwork(flow.chain ?? '')}
      recipient={flow.recipient}
      problem={review.problem}
      countdown={review.countdown}
      rows={describeCosts(review, t)}
      action={
        needsPreparation
          ? {
              presentation: 'action',
              title: t('send.review.prepareAgain', 'Prepare again'),
              onPress: () => void review.handlePrepareAgain(),
              testID: 'send.review.prepareAgain',
            }
          : {
              title: t('send.review.slide', 'Slide to send {{amount}}', { amount: send?.token.symbol }),
              disabled: !review.canConfirm && !isSending,
              onConfirm: review.handleConfirm,
              testID: 'send.review.confirm',
            }
      }
    >
      {!isSending && intentError && <TransferNotice error>{intentError}</TransferNotice>}
      {conversion.error && (
        <RetryNotice
          message={conversion.error}
          onRetry={conversion.refresh}
          testID="send.review.quoteError"
        />
      )}
      {flow.solanaTransferPreparationError && <ErrorBanner message={flow.solanaTransferPreparationError} />}
      {failure && <ErrorBanner message={failure} testID="send.review.error" />}
    </SendReviewView>
  );
}

function describeCosts({ flow, send, receipt, conversion, isGasless, usdValue }: TokenReview, t: Translate) {
  if (!send || !receipt) return [];
  const { symbol } = send.token;
  const rows: TransferRowProps[] = [
    {
      label: t('send.recipient.source', 'You send'),
      value: `${send.amountText} ${symbol}${usdValue > 0 ? ` · ${formatUsd(usdValue)}` : ''}`,
      testID: 'send.review.amount',
    },
  ];
  if (receipt.sponsorFee) {
    rows.push({
      label: t('send.review.fee', 'Fee, included'),
      value: `${receipt.sponsorFee} ${symbol}`,
      testID: 'send.review.fee',
    });
  }
  if (conversion.quote) {
    rows.push({
      label: t('send.review.conversionFee', 'Conversion fee, included'),
      value: formatUsd(Number(conversion.quote.feeUsd)),
    });
  }
  rows.push({
    label: t('send.fee.network', 'Network fee'),
    value: describeNetworkFee(send.token, flow.feeNativeFormatted, isGasless),
    testID: 'send.review.networkFee',
  });
  return rows;
}
