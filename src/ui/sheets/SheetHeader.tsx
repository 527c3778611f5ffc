import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

export interface SheetHeaderProps {
  title: string;
  subtitle?: string;
  /** Without it there is no close button. */
  onClose?: () => void;
  closeAccessibilityLabel?: string;
  closePosition?: 'left' | 'right';
  testID?: string;
}

/** The title bar of a sheet. */
export function SheetHeader({
  title,
  subtitle,
  onClose,
  closeAccessibilityLabel,
  closePosition = 'right',
  testID,
}: SheetHeaderProps) {
  const { theme } = useUnistyles();
  const { t } = useTranslation();
  return (
    <View testID={testID} style={[styles.row, closePosition === 'left' && styles.closeFirst]}>
      <View style={styles.titles}>
        <Text variant="h3" fontWeight="bold" accessibilityRole="header">
          {title}
        </Text>
        {subtitle ? (
          <Text variant="caption" color="tertiary">
            {subtitle}
          </Text>
        ) : null}
      </View>
      {onClose && (
        <MotionPressable
          feedback="control"
          accessibilityRole="button"
          accessibilityLabel={closeAccessibilityLabel ?? t('common.close', 'Close')}
          hitSlop={4}
          onPress={onClose}
          testID={testID && `${testID}.close`}
          style={styles.close}
        >
          <NativeIcon name="close" size={20} color={theme.semanticColors.text.primary} />
        </MotionPressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing.md,
    paddingTop: theme.spacing.lg,
    paddingHorizontal: theme.layout.pageGutter,
  },
  closeFirst: { flexDirection: 'row-reverse' },
  titles: { flex: 1, minWidth: 0, gap: 2 },
  close: {
    width: 40,
    height: 40,
    borderRadius: theme.radius.full,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
}));
