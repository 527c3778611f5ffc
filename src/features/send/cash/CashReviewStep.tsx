import { formatUsd } from '@/core/figures';
import type { TransferRowProps } from '@/features/transfers/kit/TransferPieces';
import { getFeeWithin, listFeeOnTop } from '@/features/transfers/relay/feeOnTop';
import { ErrorBanner } from '@/ui/feedback/ErrorBanner';
import { type Translate, useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { SendReviewView } from '../SendReviewView';
import { formatSendAmountForDisplay } from '../sendAmounts';
import { useSendFlowStore } from '../sendFlowStore';
import { SEND_STEP } from '../sendTypes';
import { CashResultStep } from './CashResultStep';
import { type CashReview, useCashReviewStep } from './useCashReviewStep';

/** The review and the result of a cash send, whichever the flow is at: the result belongs to the review before it. */
export function CashReviewOrResult({ onDone }: { onDone: () => void }) {
  const review = useCashReviewStep();
  const step = useSendFlowStore((state) => state.step);
  return step === SEND_STEP.RESULT ? (
    <CashResultStep review={review} onDone={onDone} />
  ) : (
    <CashReviewStep review={review} />
  );
}

function CashReviewStep({ review }: { review: CashReview }) {
  const { t } = useTranslation();
  const { quote, execution } = review;
  const { summary } = quote;
  const error = execution.errorMessage ?? review.amountProblem ?? quote.errorMessage;
  return (
    <SendReviewView
      testID="send.cash.review"
      receives={
        summary ? `${formatSendAmountForDisplay(summary.receiveAmount, 2)} ${summary.receiveSymbol}` : '…'
      }
      network={review.network?.label}
      recipient={review.recipient}
      problem={review.problem}
      countdown={review.countdown}
      rows={describeQuote(review, t)}
      action={{
        title: t('send.review.slide', 'Slide to send {{amount}}', {
          amount: formatUsd(Number(review.amountUsd)),
        }),
        disabled: !review.canConfirm,
        onConfirm: review.handleConfirm,
        testID: 'send.cash.confirm',
      }}
    >
      {error &&
        (quote.status === 'error' ? (
          <RetryNotice message={error} onRetry={review.askAgain} testID="send.cash.review.error" />
        ) : (
          <ErrorBanner message={error} testID="send.cash.review.error" />
        ))}
    </SendReviewView>
  );
}

function describeQuote({ amountUsd, quote }: CashReview, t: Translate): TransferRowProps[] {
  const { summary, secondsLeft } = quote;
  const rows: TransferRowProps[] = [
    { label: t('send.recipient.source', 'You send'), value: formatUsd(Number(amountUsd)) },
  ];
  if (!summary) return rows;
  const { feeOnTopUsd, minimumReceiveAmount, receiveSymbol, etaSeconds } = summary;
  const feeUsd = getFeeWithin(Number(summary.feeUsd), feeOnTopUsd);
  rows.push(
    {
      label: t('send.review.fee', 'Fee, included'),
      value: feeUsd > 0 ? formatUsd(feeUsd) : t('send.review.free', 'Free'),
    },
    ...listFeeOnTop(feeOnTopUsd),
    {
      label: t('send.review.minimum', 'They get at least'),
      value: `${formatSendAmountForDisplay(minimumReceiveAmount, 2)} ${receiveSymbol}`,
    },
  );
  if (etaSeconds !== null) {
    rows.push({
      label: t('convert.time', 'Arrives in'),
      value: t('convert.seconds', 'about {{count}} s', { count: Math.ceil(etaSeconds) }),
    });
  }
  rows.push({
    label: t('convert.priceHolds', 'Price holds for'),
    value: secondsLeft > 0 ? t('convert.secondsLeft', '{{count}} s', { count: secondsLeft }) : '…',
  });
  return rows;
}
