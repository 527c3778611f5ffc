import { ActivityIndicator, TextInput, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { getFontFamily } from '@/ui/text/typography';

interface KeyFieldProps {
  label: string;
  hint: string;
  value: string;
  onChangeText: (value: string) => void;
  disabled: boolean;
  isPasting: boolean;
  onPaste: () => void;
}

/**
 * The field for a phrase or a key. Not the kit's `Input`, which keeps a copy of what is typed. Keyboards and browsers
 * are told not to learn, correct, check or store the text.
 */
export function KeyField({ label, hint, value, onChangeText, disabled, isPasting, onPaste }: KeyFieldProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.box}>
      <TextInput
        value={value}
        onChangeText={onChangeText}
        editable={!disabled}
        multiline
        autoCorrect={false}
        autoCapitalize="none"
        autoComplete="off"
        spellCheck={false}
        importantForAutofill="no"
        textContentType="none"
        accessibilityLabel={label}
        placeholder={hint}
        placeholderTextColor={colors.secondaryText}
        testID="connectedAccounts.import.field"
        style={[styles.field, { fontFamily: getFontFamily() }]}
      />
      <MotionPressable
        accessibilityRole="button"
        accessibilityLabel={t('input.paste', 'Paste')}
        hitSlop={8}
        disabled={disabled || isPasting}
        onPress={onPaste}
        testID="connectedAccounts.import.paste"
        style={styles.paste}
      >
        {isPasting ? (
          <ActivityIndicator size={sizes.iconSm} color={colors.typography} />
        ) : (
          <NativeIcon name="clipboard-outline" size={sizes.iconSm} color={colors.typography} />
        )}
        <Text variant="caption" fontWeight="semiBold" color="primary">
          {t('input.paste', 'Paste')}
        </Text>
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  box: {
    gap: theme.spacing.sm,
    padding: theme.spacing.lg,
    borderRadius: theme.layout.fieldRadius,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  field: {
    minHeight: 84,
    padding: 0,
    textAlignVertical: 'top',
    color: theme.colors.typography,
    fontSize: theme.typography.lg,
    lineHeight: 1.5 * theme.typography.lg,
    _web: { outlineStyle: 'none' },
  },
  paste: {
    alignSelf: 'flex-end',
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingHorizontal: theme.spacing.md,
    paddingVertical: theme.spacing.sm,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.container,
  },
}));
