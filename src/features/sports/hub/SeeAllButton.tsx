import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface SeeAllButtonProps {
  /** Names the section, for screen readers. */
  label: string;
  onPress: () => void;
  testID?: string;
}

/** Ends a section's header and opens all of the section. */
export function SeeAllButton({ label, onPress, testID }: SeeAllButtonProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={12}
      onPress={onPress}
      testID={testID}
      style={styles.button}
    >
      <Text variant="bodySmall" fontWeight="semiBold" color="secondary">
        {t('sports.sections.seeAll', 'See all')}
      </Text>
      <NativeIcon name="chevron-forward" size={16} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  button: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs, marginLeft: 'auto' },
}));
