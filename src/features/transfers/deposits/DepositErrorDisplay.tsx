import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { AlertText } from '@/ui/feedback/AlertText';
import { useTranslation } from '@/ui/language';
import { EaseView } from '@/ui/motion/EaseView';
import { PRESET_FADE_IN } from '@/ui/motion/easePresets';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import { isGasError } from './depositErrors';

interface DepositErrorDisplayProps {
  /** What it means for the money. */
  title?: string;
  error: string;
  /** What can be done about it; shown only together with `onAction`. */
  actionLabel?: string;
  onAction?: () => void;
}

/** Why a deposit can't go on. Missing gas is a matter of a few cents, so it looks less grave and says how to get on. */
export function DepositErrorDisplay({ title, error, actionLabel, onAction }: DepositErrorDisplayProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const needsGas = isGasError(error);
  const color = needsGas ? colors.warning : colors.down;
  return (
    <EaseView
      {...PRESET_FADE_IN}
      testID="deposit.error"
      style={[styles.box, { backgroundColor: withAlpha(color, 0.08), borderColor: withAlpha(color, 0.24) }]}
    >
      <View style={styles.message}>
        <NativeIcon name={needsGas ? 'flash' : 'alert-circle'} size={18} color={color} />
        <AlertText variant="caption" style={[styles.text, { color }]}>
          {title ? `${title}\n${error}` : error}
        </AlertText>
      </View>
      {needsGas && (
        <Text variant="caption" color="secondary">
          {t(
            'deposit.error.gasHint',
            "Gas fees are paid in the native token of the chain you're sending from.",
          )}
        </Text>
      )}
      {actionLabel && onAction && (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={actionLabel}
          onPress={onAction}
          testID="deposit.error.action"
          style={[styles.action, { borderColor: color }]}
        >
          <NativeIcon name="card-outline" size={18} color={color} />
          <Text variant="bodySmall" fontWeight="semiBold" style={{ color }}>
            {actionLabel}
          </Text>
        </MotionPressable>
      )}
    </EaseView>
  );
}

const styles = StyleSheet.create((theme) => ({
  box: {
    gap: theme.spacing.sm,
    padding: theme.spacing.md,
    borderWidth: 1,
    borderRadius: theme.radius.lg,
    borderCurve: 'continuous',
  },
  message: { flexDirection: 'row', alignItems: 'flex-start', gap: theme.spacing.sm },
  text: { flex: 1, minWidth: 0 },
  action: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.sm,
    minHeight: theme.layout.controlMinHeight,
    borderWidth: 1,
    borderRadius: theme.radius.md,
    borderCurve: 'continuous',
  },
}));
