import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface BuyFlowHeaderProps {
  title: string;
  /** Back to the step before. */
  onBack?: () => void;
  /** Leaves the purchase. */
  onClose?: () => void;
  /** Stands at the end of the line. */
  children?: ReactNode;
}

export function BuyFlowHeader({ title, onBack, onClose, children }: BuyFlowHeaderProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const leave = onBack ?? onClose;
  return (
    <View style={styles.header}>
      {leave && (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={onBack ? t('common.back', 'Back') : t('common.close', 'Close')}
          onPress={leave}
          style={styles.leave}
          testID={onBack ? 'buy.back' : 'buy.close'}
        >
          <NativeIcon
            name={onBack ? 'chevron-back' : 'close'}
            size={sizes.iconLg}
            color={colors.typography}
          />
        </MotionPressable>
      )}
      <Text variant="h3" fontWeight="bold" accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.xs,
    minHeight: theme.layout.controlMinHeight,
    // The glyph of the button, not its touch area, stands in line with the page.
    marginLeft: -theme.spacing.md,
  },
  leave: {
    width: theme.layout.controlMinHeight,
    height: theme.layout.controlMinHeight,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { flex: 1 },
}));
