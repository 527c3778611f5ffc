import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatCount } from '@/core/figures';
import type { SocialXpMilestone } from '@/core/social/records/xpRecords';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

const KNOWN_KEYS: ReadonlySet<string> = new Set([
  'profile_complete',
  'first_consented_thesis',
  'helpful_milestone',
  'resolved_call',
  'calibrated_streak_5',
  'calibrated_streak_10',
  'calibrated_streak_20',
  'approved_counter_signal',
]);

/** One step that earns social XP, and how far the person has come. */
export function MilestoneRow({ milestone }: { milestone: SocialXpMilestone }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { key, title, description, current, target, xp, complete } = milestone;
  const progress = target === null ? undefined : `${formatCount(current)} / ${formatCount(target)}`;
  const reward = xp === null ? undefined : `+${xp} XP`;
  return (
    <View
      accessible
      accessibilityLabel={[
        title,
        description,
        complete && t('social.xp.complete', 'Complete'),
        progress,
        reward,
      ]
        .filter(Boolean)
        .join(', ')}
      testID={KNOWN_KEYS.has(key) ? `social.xp.milestone.${key}` : undefined}
      style={styles.row}
    >
      <View style={[styles.tile, complete && styles.complete]}>
        <NativeIcon
          name={complete ? 'check' : 'circle-small'}
          family="MaterialCommunityIcons"
          size={complete ? 16 : 20}
          color={complete ? colors.primaryContent : colors.secondaryText}
        />
      </View>
      <View style={styles.copy}>
        <Text variant="bodySmall" fontWeight="bold">
          {title}
        </Text>
        <Text variant="caption" color="secondary">
          {description}
        </Text>
      </View>
      <View style={styles.value}>
        <Text variant="caption" fontWeight="bold" style={tabularFigures}>
          {progress}
        </Text>
        <Text variant="caption" fontWeight="bold" style={[tabularFigures, { color: colors.primary }]}>
          {reward}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: 74,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
    borderBottomWidth: theme.border.width,
    borderBottomColor: theme.border.color,
  },
  tile: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.sm,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  complete: { backgroundColor: theme.colors.primary },
  copy: { flex: 1, minWidth: 0, gap: 2 },
  value: { alignItems: 'flex-end', gap: 2 },
}));
