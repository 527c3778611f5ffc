import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

export interface SocialContributionState {
  status: 'loading' | 'error' | 'ready';
  socialXp: number;
  completeCount: number;
  milestoneCount: number;
  /** Sources of the person's that nobody has reviewed yet. */
  pendingCounterSignals: number;
}

interface SocialContributionPanelProps {
  state: SocialContributionState;
  onPress: () => void;
}

/** Leads to what the person has earned with contributions that others can use. */
export function SocialContributionPanel({ state, onPress }: SocialContributionPanelProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  if (state.status === 'loading') return <Placeholder />;

  const { completeCount, milestoneCount, pendingCounterSignals: pending } = state;
  const isReady = state.status === 'ready';
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={t('social.xp.panel.open', 'Open contribution rewards')}
      onPress={onPress}
      style={styles.row}
      testID="social.xp.panel"
    >
      <View style={[styles.tile, styles.softTile]}>
        <NativeIcon
          family="MaterialCommunityIcons"
          name="account-star-outline"
          size={responsiveSize(22)}
          color={colors.primary}
        />
      </View>
      <View style={styles.copy}>
        <View style={styles.titleRow}>
          <Text variant="body" fontWeight="bold" numberOfLines={2} style={styles.title}>
            {t('social.xp.panel.title', 'Contribution rewards')}
          </Text>
          {isReady && (
            <Text variant="small" fontWeight="bold" color="neon" style={tabularFigures}>
              {t('social.xp.panel.xp', '{{xp}} Social XP', { xp: Math.max(0, Math.trunc(state.socialXp)) })}
            </Text>
          )}
        </View>
        <Text variant="small" color="secondary" numberOfLines={1}>
          {state.status === 'error'
            ? t('social.xp.panel.failed', 'Progress is temporarily unavailable')
            : t('social.xp.panel.milestones', '{{complete}} of {{all}} milestones complete', {
                complete: completeCount,
                all: milestoneCount,
              })}
        </Text>
        <Text variant="caption" color="secondary" numberOfLines={2}>
          {isReady && pending > 0
            ? t('social.xp.panel.pending', {
                count: pending,
                defaultValue_one: '{{count}} source awaiting review',
                defaultValue_other: '{{count}} sources awaiting review',
              })
            : t('social.xp.panel.about', 'Fixed XP for useful, verifiable contributions')}
        </Text>
      </View>
      <NativeIcon
        family="MaterialCommunityIcons"
        name="chevron-right"
        size={responsiveSize(20)}
        color={colors.secondaryText}
      />
    </MotionPressable>
  );
}

function Placeholder() {
  const { t } = useTranslation();
  return (
    <View
      accessible
      role="img"
      aria-label={t('social.xp.panel.loading', 'Loading contribution rewards')}
      style={styles.row}
      testID="social.xp.panel.loading"
    >
      <View style={[styles.tile, styles.blank]} />
      <View style={styles.copy}>
        <View style={[styles.bar, styles.blank, styles.longBar]} />
        <View style={[styles.bar, styles.blank, styles.shortBar]} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: responsiveSize(88),
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
    backgroundColor: theme.semanticColors.surface.group,
  },
  tile: {
    width: responsiveSize(42),
    height: responsiveSize(42),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.md,
  },
  softTile: { backgroundColor: theme.colors.primarySoft },
  copy: { flex: 1, minWidth: 0, gap: 2 },
  // On narrow phones the figure goes below the title.
  titleRow: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: theme.spacing.sm },
  title: { flexGrow: 1 },
  blank: { backgroundColor: theme.colors.surface3 },
  bar: { height: 12, borderRadius: theme.radius.sm, marginVertical: 4 },
  longBar: { width: '72%' },
  shortBar: { width: '45%' },
}));
