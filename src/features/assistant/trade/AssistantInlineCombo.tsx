import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { formatUsd } from '@/core/figures';
import { showOnScreen } from '@/core/trading/orders/ordersOnScreen';
import { useComboBuilderStore } from '@/features/combos/draft/comboDraftStore';
import { validateComboStake } from '@/features/combos/draft/comboErrors';
import { useOwnComboDraft } from '@/features/combos/draft/useOwnComboDraft';
import { useComboReviewController } from '@/features/combos/execution/comboController';
import { Countdown } from '@/features/combos/review/ComboStake';
import { comboCtaCopy } from '@/features/combos/review/comboTexts';
import { PayingAccount } from '@/features/combos/review/PayingAccount';
import { getReviewFigures, sayToWin } from '@/features/combos/review/reviewFigures';
import { getComboNotices, getReviewStatus, toReviewLeg } from '@/features/combos/review/reviewRules';
import { StakePresets } from '@/features/combos/review/StakePresets';
import { addComboFunds } from '@/features/combos/review/useCashShortage';
import { usePlacedComboText } from '@/features/combos/review/usePlacedComboText';
import { ComboTicketRow } from '@/features/combos/ticket/ComboTicketRow';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { useIsJustShown } from '@/ui/gestures/useIsJustShown';
import { haptics } from '@/ui/haptics';
import { Input } from '@/ui/inputs/Input';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import type { AskNuvraComboDraft } from '../followUps/comboDrafts';
import {
  ButtonRow,
  ConversationalNotice,
  InlineCard,
  PrimaryButton,
  ReviewRow,
  SecondaryButton,
} from './InlinePieces';
import { isPositiveDecimal } from './tradeGrammar';
import { type DraftPicksProblem, useDraftPicks } from './useDraftPicks';

export interface AssistantInlineComboProps {
  /** From `getReadyAskNuvraComboDraft`. */
  draft: AskNuvraComboDraft;
  /** A stake that was typed in the composer; each request has a higher revision than the one before. */
  stakeRequest?: { value: string; revision: number };
  onClose: () => void;
  onSetup: () => void;
  onViewPositions: () => void;
  /** Has the assistant prepare the draft anew. */
  onRecoverDraft: () => void;
  onAddPick: () => void;
}

/** Places a drafted Combo without leaving the conversation. */
export function AssistantInlineCombo({ draft, onClose, ...props }: AssistantInlineComboProps) {
  const { t } = useTranslation();
  const { isApplied, problem } = useDraftPicks(draft);
  const [isConfirmed, setConfirmed] = useState(false);
  const { amount } = draft.payload;
  // What was asked for with the draft stands until another stake is typed.
  const asked = amount && isPositiveDecimal(amount) ? { value: amount, revision: 0 } : undefined;
  const onConfirmed = () => {
    haptics.success();
    setConfirmed(true);
  };
  return (
    <InlineCard
      title={t('assistant.combo.title', 'Your Combo')}
      subtitle={draft.title}
      onClose={onClose}
      testID="assistant.combo"
    >
      {isConfirmed ? (
        <ComboPlaced onViewPositions={props.onViewPositions} onClose={onClose} />
      ) : problem ? (
        <ComboProblem problem={problem} {...props} />
      ) : (
        isApplied && (
          <ComboPurchase
            key={draft.id}
            {...props}
            stakeRequest={props.stakeRequest ?? asked}
            onConfirmed={onConfirmed}
          />
        )
      )}
    </InlineCard>
  );
}

type Handlers = Omit<AssistantInlineComboProps, 'draft' | 'onClose'>;

function ComboProblem({
  problem,
  onSetup,
  onViewPositions,
  onRecoverDraft,
}: Handlers & { problem: DraftPicksProblem }) {
  const { t } = useTranslation();
  const actions = {
    setup: { label: t('assistant.combo.finishSetup', 'Finish setup'), onPress: onSetup },
    pending: { label: t('assistant.trade.viewPositions', 'View positions'), onPress: onViewPositions },
    refresh: { label: t('assistant.combo.refresh', 'Ask Nuvra to refresh'), onPress: onRecoverDraft },
  };
  return (
    <>
      <ConversationalNotice message={problem.notice} testID="assistant.combo.notice" />
      <ButtonRow>
        <PrimaryButton {...actions[problem.action]} testID="assistant.combo.submit" />
      </ButtonRow>
    </>
  );
}

function ComboPlaced({ onViewPositions, onClose }: { onViewPositions: () => void; onClose: () => void }) {
  const { t } = useTranslation();
  const placed = usePlacedComboText();
  return (
    <>
      <Text variant="body" color="primary" testID="assistant.combo.placed">
        {placed}
      </Text>
      <ButtonRow>
        <SecondaryButton
          label={t('assistant.trade.viewPositions', 'View positions')}
          onPress={onViewPositions}
          testID="assistant.combo.viewPositions"
        />
        <PrimaryButton label={t('common.done', 'Done')} onPress={onClose} testID="assistant.combo.done" />
      </ButtonRow>
    </>
  );
}

/** The builder's picks, because those are what is bought. */
function ComboPurchase({ stakeRequest, onAddPick, onConfirmed }: Handlers & { onConfirmed: () => void }) {
  const { t } = useTranslation();
  const { picks, pendingExecutionId, validationStatus, validationIssues } = useOwnComboDraft();
  const { removePick } = useComboBuilderStore(({ actions }) => actions);
  const review = useComboReviewController({ sourceSurface: 'ask_nuvra', onConfirmed });
  const { stake, setStake, isStakeLocked, prices, executionStatus } = review;
  // The same button asks for a quote and signs it.
  const isQuoteNew = useIsJustShown((review.isLeastPayout && review.payout) || null);

  // The card says itself how the purchase ends.
  const isShown = useIsScreenShown();
  useEffect(
    () => (pendingExecutionId && isShown ? showOnScreen(pendingExecutionId) : undefined),
    [pendingExecutionId, isShown],
  );

  // A request that comes while the stake is fixed is dropped, not kept for later.
  const [droppedRevision, setDroppedRevision] = useState<number>();
  const takeStake = useEffectEvent(() => {
    if (!stakeRequest) return;
    const { value, revision } = stakeRequest;
    if (!isStakeLocked) setStake(value);
    else if (Number(value) !== Number(stake)) setDroppedRevision(revision);
  });
  const revision = stakeRequest?.revision;
  useEffect(() => {
    if (revision !== undefined) takeStake();
  }, [revision]);

  // What was typed during one quote is not news during the next.
  if (!isStakeLocked && droppedRevision !== undefined) setDroppedRevision(undefined);
  const hasDropped = droppedRevision !== undefined && revision === droppedRevision;

  const isPending = pendingExecutionId !== null;
  const needsPick = !isPending && picks.length < 2;
  const canRetry =
    (!isPending && validationStatus === 'unknown') ||
    (executionStatus === 'acceptance_unknown' && !review.pendingExecution);
  const figures = getReviewFigures({ ...review, status: executionStatus });
  const isExpired = executionStatus === 'quote_expired';
  const { shortage } = review;
  const stakeProblem =
    stake === '' || review.isQuoted ? undefined : (validateComboStake(stake).reason ?? shortage);
  const retry = {
    actionLabel: t('common.tryAgain', 'Try again'),
    onAction: () => void review.refreshComboReview(),
  };

  return (
    <>
      <View>
        {picks.map((pick, index) => (
          <ComboTicketRow
            key={pick.comboPositionId}
            compact
            rail={{ up: index > 0, down: index < picks.length - 1 }}
            leg={toReviewLeg(pick, prices[index], review.isQuoted ? {} : { removePick })}
          />
        ))}
      </View>
      {getComboNotices(validationIssues, picks, review.lastError).map((message) => (
        <ConversationalNotice key={message} message={message} testID="assistant.combo.issue" />
      ))}
      {!needsPick && (
        <>
          {!isStakeLocked && <StakePresets stake={stake} onPick={setStake} />}
          <Input
            type="amount"
            size="small"
            decimals={2}
            maxLength={10}
            label={t('combo.stake.caption', 'Stake')}
            placeholder="$0"
            value={stake}
            onChangeText={setStake}
            disabled={isStakeLocked}
            showClearButton={false}
            errorMessage={stakeProblem}
            error={stakeProblem !== undefined}
            testID="assistant.combo.stake"
          />
          {hasDropped && (
            <ConversationalNotice
              message={
                review.canDropQuote || !isPending
                  ? t(
                      'assistant.combo.stakeKept',
                      'Your quote is for {{stake}}, so the stake was not changed.',
                      { stake: formatUsd(Number(stake)) },
                    )
                  : t(
                      'assistant.trade.locked',
                      'Your order is on its way, so nothing was changed. Wait until its result is known.',
                    )
              }
              testID="assistant.combo.stakeKept"
            />
          )}
          <ReviewRow
            label={sayToWin(review.isLeastPayout, t)}
            value={figures.toWin}
            testID="assistant.combo.toWin"
          />
          <ReviewRow label={t('assistant.combo.odds', 'Odds')} value={figures.odds} />
          <Text variant="caption" color="secondary" testID="assistant.combo.status">
            <Countdown
              expiresAt={review.currentQuote?.expiresAt}
              otherwise={getReviewStatus({
                status: executionStatus,
                phase: review.phase,
                stake,
                validationStatus,
                picks,
              })}
            />
          </Text>
          <PayingAccount />
        </>
      )}
      {(review.lastError || canRetry) && (
        <ConversationalNotice
          message={review.lastError ?? t('combo.review.notRead', 'This could not be checked just now.')}
          {...(canRetry && retry)}
          testID="assistant.combo.error"
        />
      )}
      <ButtonRow>
        {review.canDropQuote && (
          <SecondaryButton
            label={t('combo.review.change', 'Change combo')}
            onPress={() => void review.dropQuote()}
            testID="assistant.combo.change"
          />
        )}
        {needsPick ? (
          <PrimaryButton
            label={t('combo.review.browse', 'Find another pick')}
            onPress={onAddPick}
            testID="assistant.combo.addPick"
          />
        ) : shortage ? (
          <PrimaryButton
            label={t('assistant.trade.addFunds', 'Add funds')}
            onPress={addComboFunds}
            testID="assistant.combo.addFunds"
          />
        ) : (
          <PrimaryButton
            label={comboCtaCopy(review.phase, executionStatus).label}
            disabled={!review.canPlace || isQuoteNew}
            onPress={() => void (isExpired ? review.refreshComboReview() : review.placeCombo())}
            testID="assistant.combo.submit"
          />
        )}
      </ButtonRow>
    </>
  );
}
