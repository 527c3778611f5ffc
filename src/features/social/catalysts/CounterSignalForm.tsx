import type { ReactNode } from 'react';
import { TextInput, type TextInputProps, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { AlertText } from '@/ui/feedback/AlertText';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getFontFamily } from '@/ui/text/typography';
import { formatTypedDay, LEAST_CHARACTERS, MOST_CHARACTERS } from './counterSignal';
import type { CounterSignal } from './useCounterSignal';

/** A public source, what it says, and why that matters. */
export function CounterSignalForm({ signal }: { signal: CounterSignal }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { draft, change, error, isSending, submit } = signal;
  return (
    <View style={styles.form}>
      <View style={styles.intro}>
        <NativeIcon name="git-compare-outline" size={20} color={colors.secondaryText} />
        <Text variant="bodySmall" color="secondary" style={styles.introCopy}>
          {t(
            'social.counterSignal.intro',
            'You know of something that speaks against this move? Show others where it stands.',
          )}
        </Text>
      </View>
      <Field
        label={t('social.counterSignal.url', 'Link to the source')}
        value={draft.sourceUrl}
        onChangeText={(sourceUrl) => change({ sourceUrl })}
        editable={!isSending}
        placeholder="https://"
        inputMode="url"
        autoCapitalize="none"
        autoCorrect={false}
        testID="social.counterSignal.url"
      />
      <Field
        label={t('social.counterSignal.date', 'Published on')}
        value={draft.sourceDate}
        onChangeText={(typed) => change({ sourceDate: formatTypedDay(typed) })}
        editable={!isSending}
        placeholder={t('social.counterSignal.dateHint', 'YYYY-MM-DD')}
        inputMode="numeric"
        testID="social.counterSignal.date"
      />
      <LongField
        label={t('social.counterSignal.fact', 'What it says')}
        value={draft.sourceFact}
        onChangeText={(sourceFact) => change({ sourceFact })}
        editable={!isSending}
        placeholder={t('social.counterSignal.factHint', 'The fact, as the source states it')}
        testID="social.counterSignal.fact"
      />
      <LongField
        label={t('social.counterSignal.relevance', 'Why it matters')}
        value={draft.relevance}
        onChangeText={(relevance) => change({ relevance })}
        editable={!isSending}
        placeholder={t('social.counterSignal.relevanceHint', 'What it changes about the odds')}
        testID="social.counterSignal.relevance"
      />
      <Text variant="caption" color="secondary">
        {t(
          'social.counterSignal.review',
          'Somebody reviews it before others see it. State facts, not promises: nobody knows how a market will end.',
        )}
      </Text>
      {error !== null && (
        <AlertText variant="bodySmall" color="error" testID="social.counterSignal.error">
          {error}
        </AlertText>
      )}
      <Button
        size="full"
        loading={isSending}
        onPress={() => void submit()}
        testID="social.counterSignal.submit"
      >
        {t('social.counterSignal.submit', 'Submit for review')}
      </Button>
    </View>
  );
}

interface FieldProps extends TextInputProps {
  label: string;
  /** What is left to type, at the label's end. */
  note?: string;
}

function Field({ label, note, style, ...input }: FieldProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.field}>
      <View style={styles.labelRow}>
        <FieldLabel>{label}</FieldLabel>
        {note !== undefined && (
          <Text variant="caption" color="secondary" style={tabularFigures}>
            {note}
          </Text>
        )}
      </View>
      <TextInput
        accessibilityLabel={label}
        placeholderTextColor={colors.secondaryText}
        {...input}
        style={[styles.input, { fontFamily: getFontFamily() }, style]}
      />
    </View>
  );
}

function LongField({ value = '', ...field }: FieldProps) {
  const { t } = useTranslation();
  const { length } = value.trim();
  return (
    <Field
      {...field}
      value={value}
      note={
        length < LEAST_CHARACTERS
          ? t('social.counterSignal.atLeast', 'At least {{least}} characters', { least: LEAST_CHARACTERS })
          : `${length}/${MOST_CHARACTERS}`
      }
      maxLength={MOST_CHARACTERS}
      multiline
      style={styles.long}
    />
  );
}

function FieldLabel({ children }: { children: ReactNode }) {
  return (
    <Text variant="bodySmall" fontWeight="bold">
      {children}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  form: { gap: theme.spacing.xl },
  intro: { flexDirection: 'row', alignItems: 'flex-start', gap: theme.spacing.sm },
  introCopy: { flex: 1, minWidth: 0 },
  field: { gap: theme.spacing.sm },
  labelRow: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    columnGap: theme.spacing.md,
  },
  input: {
    minHeight: theme.layout.controlMinHeight,
    paddingHorizontal: theme.spacing.lg,
    paddingVertical: theme.spacing.md,
    color: theme.colors.typography,
    fontSize: theme.typography.lg,
    borderRadius: theme.layout.fieldRadius,
    backgroundColor: theme.semanticColors.surface.interactive,
    _web: { outlineStyle: 'none' },
  },
  long: { minHeight: 104, textAlignVertical: 'top', lineHeight: 1.4 * theme.typography.lg },
}));
