import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ANALYTICS_EVENTS } from '@/core/analytics/events';
import { track } from '@/core/analytics/track';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { AssistantMessage } from '../../conversation/conversationState';
import { type AssistantFollowUp, deriveAskNuvraFollowUps } from '../../followUps/followUps';

interface ResponseActionsProps {
  message: AssistantMessage;
  onFollowUp: (followUp: AssistantFollowUp) => void;
}

const MOST_SUGGESTIONS = 3;
const FIRST_LETTER = 65;

/** What can be asked next with one press: the answer's own choices, or questions about its cards. */
export function ResponseActions({ message, onFollowUp }: ResponseActionsProps) {
  const followUps = deriveAskNuvraFollowUps(message);
  if (followUps.length === 0) return null;
  const choose = (followUp: AssistantFollowUp) => {
    void track(ANALYTICS_EVENTS.ASK_NUVRA_INTERACTION_SELECTED, {
      feature: 'ask_nuvra',
      interaction: followUp.id,
      has_context: followUp.context.length > 0,
    });
    onFollowUp(followUp);
  };
  const isChoice = followUps.every(({ presentation }) => presentation === 'choice');
  return isChoice ? (
    <Choices choices={followUps} onChoose={choose} />
  ) : (
    <Suggestions suggestions={followUps.slice(0, MOST_SUGGESTIONS)} onChoose={choose} />
  );
}

type Choose = (followUp: AssistantFollowUp) => void;

function Choices({ choices, onChoose }: { choices: readonly AssistantFollowUp[]; onChoose: Choose }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <Surface surfaceRole="group" style={styles.choices}>
      <Text variant="overline" style={styles.choicesTitle}>
        {t('assistant.next.choose', 'Choose one')}
      </Text>
      {choices.map((choice, index) => {
        const letter = String.fromCharCode(FIRST_LETTER + index);
        const label = t('assistant.next.option', 'Option {{letter}}: {{label}}', {
          letter,
          label: choice.label,
        });
        return (
          <MotionPressable
            key={choice.id}
            feedback="row"
            accessibilityRole="button"
            accessibilityLabel={label}
            accessibilityHint={t('assistant.next.optionHint', 'Sends this choice as your next message')}
            onPress={() => onChoose(choice)}
            style={styles.choice}
            testID="ask-nuvra.choice"
          >
            <View style={styles.letter}>
              <Text variant="caption" fontWeight="bold" color="primary">
                {letter}
              </Text>
            </View>
            <Text variant="bodySmall" color="primary" style={styles.choiceLabel}>
              {choice.label}
            </Text>
            <NativeIcon sf="arrow.up" name="arrow-up" size={16} color={colors.secondaryText} />
          </MotionPressable>
        );
      })}
    </Surface>
  );
}

interface SuggestionsProps {
  suggestions: readonly AssistantFollowUp[];
  onChoose: Choose;
}

function Suggestions({ suggestions, onChoose }: SuggestionsProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.suggestions}>
      <Text variant="overline">{t('assistant.next.do', 'Do next')}</Text>
      <View style={styles.pills}>
        {suggestions.map((suggestion) => (
          <MotionPressable
            key={suggestion.id}
            accessibilityRole="button"
            accessibilityLabel={suggestion.label}
            accessibilityHint={t(
              'assistant.next.suggestionHint',
              'Sends this follow-up with the exact result attached',
            )}
            onPress={() => onChoose(suggestion)}
            style={styles.pill}
            testID="ask-nuvra.followUp"
          >
            <Text variant="bodySmall" fontWeight="semiBold" color="primary" style={styles.pillLabel}>
              {suggestion.label}
            </Text>
            <NativeIcon sf="arrow.up" name="arrow-up" size={14} color={colors.secondaryText} />
          </MotionPressable>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  choices: { paddingVertical: theme.spacing.md },
  choicesTitle: { paddingHorizontal: theme.spacing.lg, paddingBottom: theme.spacing.xs },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: 52,
    paddingHorizontal: theme.spacing.lg,
    paddingVertical: theme.spacing.sm,
  },
  letter: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  choiceLabel: { flex: 1, minWidth: 0 },
  suggestions: { gap: theme.spacing.sm },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    minHeight: 44,
    maxWidth: '100%',
    paddingHorizontal: theme.spacing.lg,
    paddingVertical: theme.spacing.sm,
    borderRadius: theme.radius.xl,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  pillLabel: { flexShrink: 1 },
}));
