import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { AlertText } from '@/ui/feedback/AlertText';
import { type Translate, useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { AssistantResponseText } from '../answer/AssistantResponseText';
import { openVerifiedLink } from '../answer/openVerifiedLink';
import { AskNuvraArtifactCards } from '../cards/AskNuvraArtifactCards';
import type { ArtifactCardCallbacks } from '../cards/cardCallbacks';
import type { AssistantMessage } from '../conversation/conversationState';
import type { AssistantFollowUp } from '../followUps/followUps';
import { sayContext } from './attachedContext';
import { AnswerRating } from './message/AnswerRating';
import { AssistantProgressLabel } from './message/AssistantProgressLabel';
import { ResponseActions } from './message/ResponseActions';

interface AskNuvraMessageRowProps extends Omit<ArtifactCardCallbacks, 'pendingOrderSourceIds'> {
  message: AssistantMessage;
  /** From where the trade or Combo was started that is open now, if that was this message. */
  activeTradeSourceId?: string;
  showFollowUps: boolean;
  onOpenSources: () => void;
  onFollowUp: (followUp: AssistantFollowUp) => void;
  /** Asks the question of a failed answer again. */
  onRetry: () => void;
}

/** One message: a question, or an answer with all that came with it. */
export const AskNuvraMessageRow = (props: AskNuvraMessageRowProps) =>
  props.message.role === 'user' ? <Question message={props.message} /> : <Answer {...props} />;

function Question({ message }: { message: AssistantMessage }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const [first, ...others] = message.turnContext ?? [];
  return (
    <View style={styles.question} testID="ask-nuvra.question">
      <Text selectable variant="body" color="primary">
        {message.text}
      </Text>
      {first && (
        <View style={styles.context}>
          <NativeIcon sf="paperclip" name="attach" size={14} color={colors.secondaryText} />
          <Text variant="caption" numberOfLines={1} style={styles.contextLabel}>
            {others.length > 0
              ? t('assistant.message.contexts', '{{label}} and {{more}} more', {
                  label: sayContext(first, t),
                  more: others.length,
                })
              : sayContext(first, t)}
          </Text>
        </View>
      )}
    </View>
  );
}

function describeProgress({ phase }: AssistantMessage, t: Translate): string {
  if (phase === 'looking_up') return t('assistant.progress.lookingUp', 'Checking live data…');
  if (phase === 'thinking') return t('assistant.progress.thinking', 'Thinking…');
  return t('assistant.progress.connecting', 'Sending your question…');
}

function Answer({
  message,
  showFollowUps,
  onOpenSources,
  onFollowUp,
  onRetry,
  ...cards
}: AskNuvraMessageRowProps) {
  const { t } = useTranslation();
  const { id, text, status, failure, artifacts, citations, pendingOrders } = message;
  const isRunning = status === 'sending';
  return (
    <View style={styles.answer} testID="ask-nuvra.response">
      <View style={styles.author}>
        <View style={styles.mark} />
        <Text variant="caption" fontWeight="semiBold">
          Ask Nuvra
        </Text>
        {message.private && (
          <View style={styles.private} testID="ask-nuvra.private">
            <Text variant="small" color="secondary">
              {t('assistant.message.private', 'Used your account data')}
            </Text>
          </View>
        )}
      </View>
      {isRunning && <AssistantProgressLabel label={describeProgress(message, t)} />}
      <AssistantResponseText
        messageId={id}
        fallbackText={text}
        isPartial={status !== 'complete'}
        onOpenVerifiedLink={(url) => void openVerifiedLink(url, citations)}
      />
      <AskNuvraArtifactCards
        {...cards}
        artifacts={artifacts}
        pendingOrderSourceIds={pendingOrders?.map(({ sourceArtifactId }) => sourceArtifactId)}
      />
      {showFollowUps && <ResponseActions message={message} onFollowUp={onFollowUp} />}
      {status === 'cancelled' && (
        <Text variant="caption" testID="ask-nuvra.stopped">
          {t('assistant.message.stopped', 'You stopped this answer.')}
        </Text>
      )}
      {status === 'failed' && (
        <View style={styles.failure}>
          <AlertText variant="bodySmall" color="error" testID="ask-nuvra.failure">
            {failure || t('assistant.message.failed', 'This answer could not be finished.')}
          </AlertText>
          <Button
            variant="secondary"
            size="small"
            onPress={onRetry}
            style={styles.retry}
            testID="ask-nuvra.retry"
          >
            {t('assistant.message.retry', 'Ask again')}
          </Button>
        </View>
      )}
      {/* Its links open from the sources alone, so these are there for an answer that was cut off, too. */}
      {(status === 'complete' || (!isRunning && citations.length > 0)) && (
        <View style={styles.footer}>
          <SourcesControl count={citations.length} onPress={onOpenSources} />
          <AnswerRating message={message} />
        </View>
      )}
    </View>
  );
}

function SourcesControl({ count, onPress }: { count: number; onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const label = t('assistant.sources.title', 'Sources & checks');
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={styles.sources}
      testID="ask-nuvra.sources"
    >
      <NativeIcon
        sf="checkmark.shield"
        name="shield-checkmark-outline"
        size={16}
        color={colors.secondaryText}
      />
      <Text variant="caption" fontWeight="semiBold">
        {count > 0 ? `${label} · ${count}` : label}
      </Text>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  question: {
    alignSelf: 'flex-end',
    maxWidth: '86%',
    gap: theme.spacing.xs,
    paddingHorizontal: theme.spacing.lg,
    paddingVertical: theme.spacing.md,
    borderRadius: theme.radius.xl,
    borderBottomRightRadius: theme.radius.xs,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  context: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  contextLabel: { flexShrink: 1 },
  answer: { gap: theme.spacing.md },
  author: { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', gap: theme.spacing.sm },
  mark: { width: 8, height: 8, borderRadius: 4, backgroundColor: theme.colors.primary },
  private: {
    paddingHorizontal: theme.spacing.sm,
    paddingVertical: 2,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  failure: { alignItems: 'flex-start', gap: theme.spacing.sm },
  retry: { minHeight: 44 },
  footer: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  sources: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs, minHeight: 44 },
}));
