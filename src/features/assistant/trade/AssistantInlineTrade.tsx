import { formatMarketPrice } from '@/core/figures';
import { openPredictionDeposit } from '@/features/deposit/entry/fundingRoutes';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { ConversationalNotice, InlineCard } from './InlinePieces';
import { PendingOrder, Receipt } from './TradeOutcome';
import { TradeQuestions } from './TradeQuestions';
import { TradeReview } from './TradeReview';
import { type InlineTradeOptions, useInlineTrade } from './useInlineTrade';

interface AssistantInlineTradeProps extends InlineTradeOptions {
  onClose: () => void;
}

/**
 * Buys one outcome without leaving the conversation. Give it a `key` made of the message and the source that it came
 * from: another source is another trade.
 */
export function AssistantInlineTrade({ onClose, ...options }: AssistantInlineTradeProps) {
  const { t } = useTranslation();
  const trade = useInlineTrade(options);
  const { selection, outcome, step, review, receipt, pending, notice, submissionError, isBusy } = trade;
  // A review has its own button for it.
  const canRequote = step === 'collecting' && trade.isQuoteMissing && !isBusy;
  return (
    <InlineCard
      title={outcome.question ?? selection.title}
      subtitle={`${outcome.label} · ${formatMarketPrice(outcome.price || null)}`}
      imageUrl={selection.imageUrl}
      onClose={onClose}
      testID="assistant.trade"
    >
      {step === 'collecting' && <TradeQuestions trade={trade} />}
      {step === 'collecting' && isBusy && (
        <Text variant="caption" color="secondary" testID="assistant.trade.busy">
          {t('assistant.trade.quoting', 'Getting live prices…')}
        </Text>
      )}
      {step === 'review' && review && <TradeReview trade={trade} review={review} />}
      {step === 'pending' && pending && <PendingOrder orderId={pending.orderId} />}
      {step === 'complete' && receipt && (
        <Receipt
          receipt={receipt}
          review={review}
          onRetry={review ? trade.refresh : undefined}
          onClose={onClose}
        />
      )}
      {notice && (
        <ConversationalNotice
          message={notice}
          actionLabel={canRequote ? t('assistant.trade.refresh', 'Refresh quote') : undefined}
          onAction={trade.refresh}
          testID="assistant.trade.notice"
        />
      )}
      {submissionError && (
        <ConversationalNotice
          message={submissionError.message}
          actionLabel={submissionError.needsCash ? t('assistant.trade.addFunds', 'Add funds') : undefined}
          onAction={() =>
            runGuarded(DOUBLE_TAP_MS, () => openPredictionDeposit({ platform: selection.platform }))
          }
          testID="assistant.trade.error"
        />
      )}
    </InlineCard>
  );
}
