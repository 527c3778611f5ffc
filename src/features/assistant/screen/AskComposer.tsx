/*
 * Draws the question field with a single round button that sends a question or, while an answer is
 * running, stops it. The text lives in the parent: typing goes out through onChangeText and comes
 * back as text, and nothing here clears the field after sending. The return key and the button
 * both end in onSend, and blank text or a running answer holds back the return key.
 */
import type { RefObject } from 'react';
import { TextInput, type TextInputInstance, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';

/** The assistant takes no longer question. */
const MOST_CHARACTERS = 4000;

interface AskComposerProps {
  /**
   * The ref belongs to the parent, which can thus reach the input from outside this component.
   */
  field: RefObject<TextInputInstance | null>;
  text: string;
  onChangeText: (text: string) => void;
  placeholder: string;
  /** An answer is running: the button stops it. */
  isSending: boolean;
  /**
   * Gets no text, because the parent already holds it.
   */
  onSend: () => void;
  onStop: () => void;
}

export function AskComposer(props: AskComposerProps) {
  const { field, text, onChangeText, placeholder, isSending, onSend, onStop } = props;
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  // Spaces and line breaks alone do not count as a question.
  const canSend = text.trim() !== '' && !isSending;
  // The button also has to work while an answer runs, or the answer could not be stopped. It is
  // disabled only when there is nothing to send and nothing to stop.
  const isLit = canSend || isSending;
  return (
    <View style={styles.row} testID="ask-nuvra.composer">
      <TextInput
        ref={field}
        value={text}
        onChangeText={onChangeText}
        onSubmitEditing={() => canSend && onSend()}
        // The return key sends, in a browser as well.
        blurOnSubmit
        returnKeyType="send"
        multiline
        maxLength={MOST_CHARACTERS}
        accessibilityLabel={t('assistant.composer.label', 'Question for Ask Nuvra')}
        placeholder={placeholder}
        placeholderTextColor={colors.tertiaryText}
        style={[styles.field, { color: colors.typography }]}
        testID="ask-nuvra.composer.text"
      />
      <MotionPressable
        accessibilityRole="button"
        accessibilityLabel={
          isSending ? t('assistant.composer.stop', 'Stop the answer') : t('assistant.composer.send', 'Send')
        }
        disabled={!isLit}
        onPress={isSending ? onStop : onSend}
        style={[styles.button, isLit && styles.lit]}
        testID={isSending ? 'ask-nuvra.stop' : 'ask-nuvra.send'}
      >
        <NativeIcon
          sf={isSending ? 'stop.fill' : 'arrow.up'}
          name={isSending ? 'stop' : 'arrow-up'}
          size={20}
          color={isLit ? colors.primaryContent : colors.tertiaryText}
        />
      </MotionPressable>
    </View>
  );
}

/**
 * The button's 44 points and its margin of 2 on each side add up to 48, the field's least height,
 * so the two line up on one line of text. As the field grows towards 140, flex-end keeps the
 * button at the bottom.
 */
const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    paddingLeft: theme.spacing.md,
    borderRadius: 24,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
    backgroundColor: theme.semanticColors.surface.group,
  },
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 48,
    maxHeight: 140,
    paddingVertical: 12,
    fontFamily: theme.fonts.primary,
    fontSize: theme.typography.lg,
    textAlignVertical: 'center',
    _web: { outlineStyle: 'none', fieldSizing: 'content' },
  },
  button: {
    width: 44,
    height: 44,
    margin: 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
  },
  lit: { backgroundColor: theme.colors.primary },
}));
