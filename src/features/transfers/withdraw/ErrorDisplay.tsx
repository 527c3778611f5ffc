import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { AlertText } from '@/ui/feedback/AlertText';
import { EaseView } from '@/ui/motion/EaseView';
import { PRESET_FADE_IN } from '@/ui/motion/easePresets';
import { withAlpha } from '@/ui/theme/withAlpha';

interface ErrorDisplayProps {
  /** What it means for the money. */
  title?: string;
  error: string;
  /** Closer to what stands above it. */
  isCompact?: boolean;
}

/** Why a withdrawal can't go on. */
export function ErrorDisplay({ title, error, isCompact = false }: ErrorDisplayProps) {
  const { colors } = useUnistyles().theme;
  return (
    <EaseView
      {...PRESET_FADE_IN}
      testID="withdraw.error"
      style={[styles.box, isCompact && styles.compact, { backgroundColor: withAlpha(colors.down, 0.08) }]}
    >
      <View style={styles.row}>
        <NativeIcon name="alert-circle" size={18} color={colors.down} />
        <AlertText variant="caption" color="error" style={styles.text}>
          {title ? `${title}\n${error}` : error}
        </AlertText>
      </View>
    </EaseView>
  );
}

ErrorDisplay.displayName = 'ErrorDisplay';

const styles = StyleSheet.create((theme) => ({
  box: {
    marginTop: theme.spacing.sm,
    padding: theme.spacing.md,
    borderRadius: theme.radius.lg,
    borderCurve: 'continuous',
  },
  compact: { marginTop: 0 },
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: theme.spacing.sm },
  text: { flex: 1, minWidth: 0 },
}));
