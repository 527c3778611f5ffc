import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { AssistantContextItem } from '@/core/predictions/assistant/assistantProtocol';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { type Translate, useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { sayContext } from '../attachedContext';

interface Suggestion {
  label: string;
  prompt: string;
}

const aboutContext = (t: Translate): Suggestion[] => [
  {
    label: t('assistant.start.odds', 'Understand the odds'),
    prompt: t('assistant.start.oddsPrompt', 'Explain the current odds and what they imply'),
  },
  {
    label: t('assistant.start.rules', 'Check resolution rules'),
    prompt: t('assistant.start.rulesPrompt', 'Show the exact resolution rules and source'),
  },
  {
    label: t('assistant.start.compare', 'Compare similar markets'),
    prompt: t('assistant.start.comparePrompt', 'Compare this with the most relevant active alternatives'),
  },
];
const aboutEverything = (t: Translate): Suggestion[] => [
  {
    label: t('assistant.start.popular', 'See what is popular'),
    prompt: t('assistant.start.popularPrompt', 'What is popular today?'),
  },
  {
    label: t('assistant.start.soon', 'Find markets that close soon'),
    prompt: t('assistant.start.soonPrompt', 'Which markets close soon?'),
  },
  {
    label: t('assistant.start.portfolio', 'Review my positions'),
    prompt: t('assistant.start.portfolioPrompt', 'How is my portfolio doing?'),
  },
  {
    label: t('assistant.start.combo', 'Get a Combo idea'),
    prompt: t('assistant.start.comboPrompt', 'Build me a Combo with a $5 stake'),
  },
];

interface AskNuvraEmptyStateProps {
  context: AssistantContextItem | undefined;
  onSuggestion: (prompt: string) => void;
}

/** Before the first question. */
export function AskNuvraEmptyState({ context, onSuggestion }: AskNuvraEmptyStateProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const suggestions = context ? aboutContext(t) : aboutEverything(t);
  return (
    <ScrollView
      contentContainerStyle={styles.page}
      keyboardShouldPersistTaps="handled"
      testID="ask-nuvra.welcome"
    >
      <View style={styles.texts}>
        <Text variant="heading" accessibilityRole="header">
          {context
            ? t('assistant.start.about', 'Ask about {{label}}', { label: sayContext(context, t) })
            : t('assistant.start.title', 'What’s on your mind?')}
        </Text>
        <Text variant="body" color="secondary">
          {context
            ? t('assistant.start.attached', 'This item is attached. Ask for context, rules, or comparisons.')
            : t('assistant.start.hint', 'Explore markets, compare odds, or review your positions.')}
        </Text>
      </View>
      <View>
        {suggestions.map(({ label, prompt }, index) => (
          <MotionPressable
            key={label}
            feedback="row"
            accessibilityRole="button"
            accessibilityLabel={label}
            accessibilityHint={t(
              'assistant.start.suggestionHint',
              'Opens an editable question. Keeps any draft you have already written.',
            )}
            onPress={() => onSuggestion(prompt)}
            style={[styles.row, index > 0 && styles.divided]}
            testID="ask-nuvra.suggestion"
          >
            <Text variant="body" fontWeight="semiBold" color="primary" style={styles.label}>
              {label}
            </Text>
            <NativeIcon sf="square.and.pencil" name="create-outline" size={18} color={colors.secondaryText} />
          </MotionPressable>
        ))}
      </View>
      <Text variant="caption">
        {t('assistant.start.advice', 'AI can make mistakes. Check sources and market rules.')}
      </Text>
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: {
    flexGrow: 1,
    justifyContent: 'flex-end',
    gap: theme.spacing.xl,
    paddingVertical: theme.spacing.lg,
  },
  texts: { gap: theme.spacing.sm },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.rowMinHeight,
    paddingVertical: theme.spacing.sm,
  },
  divided: { borderTopWidth: theme.border.width, borderTopColor: theme.border.color },
  label: { flex: 1, minWidth: 0 },
}));
