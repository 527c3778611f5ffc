import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

/** Of both pills, so that they line up. */
export const DETAIL_DOCK_PILL_HEIGHT = 36;

interface DetailDockProps {
  /** Stands at the left. Without it the action stays at the right. */
  comboPill?: ReactNode;
  actionLabel?: string;
  onActionPress?(): void;
  actionTestID?: string;
  minimumBottomInset?: number;
  testID?: string;
}

/** The bar at the foot of a market or a game, with the way to its rules. */
export function DetailDock({
  comboPill,
  actionLabel,
  onActionPress,
  actionTestID,
  minimumBottomInset = 0,
  testID = 'prediction.detail.dock',
}: DetailDockProps) {
  const { t } = useTranslation();
  const { colors, spacing } = useUnistyles().theme;
  const { bottom } = useAppSafeAreaInsets(minimumBottomInset);
  const label = actionLabel ?? t('sports.gameDay.rules', 'Rules');
  return (
    <View testID={testID} style={[styles.dock, { paddingBottom: bottom + spacing.xs }]}>
      <View style={styles.combo}>{comboPill}</View>
      <MotionPressable
        role="button"
        aria-label={label}
        hitSlop={6}
        onPress={() => onActionPress?.()}
        testID={actionTestID ?? `${testID}.action`}
        style={styles.pill}
      >
        <NativeIcon name="document-text-outline" size={16} color={colors.secondaryText} />
        <Text variant="caption" fontWeight="semiBold">
          {label}
        </Text>
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  dock: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing.sm,
    paddingTop: theme.spacing.sm,
    paddingHorizontal: theme.layout.pageGutter,
    borderTopWidth: 0.5,
    borderTopColor: theme.semanticColors.separator.subtle,
    backgroundColor: theme.semanticColors.surface.canvas,
  },
  combo: { flexShrink: 1 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    height: DETAIL_DOCK_PILL_HEIGHT,
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.full,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
}));
