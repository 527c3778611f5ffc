import { Pressable, type StyleProp, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';

export interface CurrencySelectorButtonProps {
  /** The currency's flag, an emoji. */
  flag: string;
  code: string;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

/** The currency of an amount; a press opens the caller's picker. */
export function CurrencySelectorButton({ flag, code, onPress, style }: CurrencySelectorButtonProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  return (
    <Pressable
      role="button"
      aria-label={t('common.selectCurrency', 'Select currency {{code}}', { code })}
      onPress={onPress}
      style={({ pressed }) => [
        currencySelectorButtonStyles.button,
        pressed && currencySelectorButtonStyles.pressed,
        style,
      ]}
    >
      <Text style={currencySelectorButtonStyles.flag}>{flag}</Text>
      <Text variant="body" fontWeight="semiBold" style={currencySelectorButtonStyles.code}>
        {code}
      </Text>
      <NativeIcon name="chevron-down" size={responsiveSize(18)} color={theme.colors.secondaryText} />
    </Pressable>
  );
}

export const currencySelectorButtonStyles = StyleSheet.create((theme) => ({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    minHeight: responsiveSize(44),
    paddingHorizontal: responsiveSize(10),
    paddingVertical: responsiveSize(6),
    borderRadius: responsiveSize(12),
    backgroundColor: theme.colors.surface2,
  },
  pressed: { opacity: 0.7 },
  flag: { fontSize: responsiveSize(16) },
  code: { marginLeft: responsiveSize(6), marginRight: responsiveSize(4), color: theme.colors.typography },
}));
