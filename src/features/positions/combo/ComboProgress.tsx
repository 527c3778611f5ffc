import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { getWinColor } from '../chips/scoreboardColors';
import type { ComboLegProgress } from '../scoreboard/positionGroups';

/** A segment for each pick, and how many have won. */
export function ComboProgress({ progress }: { progress: ComboLegProgress }) {
  const { t } = useTranslation();
  const wonSegment = { backgroundColor: getWinColor(useUnistyles().theme) };
  const { won, open, lost, segments } = progress;
  return (
    <View style={styles.progress} testID="prediction.combo.progress">
      <View aria-hidden style={styles.track}>
        {segments.map((result, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a segment is its place
          <View key={place} style={[styles.segment, result === 'won' ? wonSegment : styles[result]]} />
        ))}
      </View>
      <Text variant="caption" color="secondary">
        {t('prediction.positionRow.comboProgress.summary', '{{won}} won · {{open}} open · {{lost}} lost', {
          won,
          open,
          lost,
        })}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  progress: { gap: theme.spacing.sm },
  track: { flexDirection: 'row', gap: theme.spacing.xs },
  segment: { flex: 1, height: 6, borderRadius: theme.radius.full },
  lost: { backgroundColor: theme.colors.down },
  open: { backgroundColor: theme.semanticColors.surface.selected },
}));
