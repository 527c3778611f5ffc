import { Pressable } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { type IconFamily, NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';

interface InputActionProps {
  icon: string;
  family?: IconFamily;
  label: string;
  isStrong?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/** An icon at the right of a field that does something with its text. */
export function InputAction({
  icon,
  family,
  label,
  isStrong = false,
  disabled = false,
  onPress,
}: InputActionProps) {
  const { colors } = useUnistyles().theme;
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      disabled={disabled}
      hitSlop={12}
      onPress={() => {
        haptics.tap();
        onPress();
      }}
    >
      <NativeIcon
        name={icon}
        family={family}
        size={responsiveSize(20)}
        color={isStrong ? colors.primary : colors.secondaryText}
      />
    </Pressable>
  );
}

/** Fills in the most that can be used. */
export function MaxAction({ disabled, onPress }: { disabled: boolean; onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      role="button"
      aria-disabled={disabled}
      disabled={disabled}
      hitSlop={12}
      style={styles.max}
      onPress={() => {
        haptics.tap();
        onPress();
      }}
    >
      <Text variant="caption" fontWeight="semiBold" color="onPrimary">
        {t('input.max', 'MAX')}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  max: {
    paddingHorizontal: theme.spacing.sm,
    paddingVertical: 2,
    borderRadius: 6,
    backgroundColor: theme.colors.primary,
  },
}));
