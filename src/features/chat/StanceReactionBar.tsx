import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { showAlert } from '@/platform/alerts';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { withAlpha } from '@/ui/theme/withAlpha';
import { clampCount, type StanceCounts, type StanceReaction, type StanceSnapshot } from './stance';
import { type ChangeStance, useStance } from './useStance';

export type { StanceCounts, StanceReaction, StanceSnapshot };

export interface StanceReactionBarProps {
  counts: StanceCounts;
  viewerReaction: StanceReaction | null;
  /** False for guests: a press only calls `onRequireAuth`. */
  canReact: boolean;
  onChange: ChangeStance;
  onRequireAuth?: () => void;
  onError?: (error: unknown) => void;
  /** Smaller icons, for rows inside lists. */
  compact?: boolean;
  /** Icons and counts only, for a row of actions. A long press explains them. */
  inline?: boolean;
}

/**
 * Says whether a post or message helps or is to be challenged. In a recycled row, give it the key of what it is about:
 * a change on its way must not end on the next one.
 */
export function StanceReactionBar({
  canReact,
  onRequireAuth,
  compact = false,
  inline = false,
  ...host
}: StanceReactionBarProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { shown, isChanging, press } = useStance(host);

  const explain = () =>
    showAlert(
      t('social.reactions.aboutTitle', 'Helpful and Challenge'),
      t(
        'social.reactions.about',
        'Helpful means this adds useful evidence or reasoning. Challenge means you disagree or want stronger evidence. Challenge is not a report; use Report separately for abuse, scams, or unsafe content.',
      ),
    );

  const stances = [
    {
      stance: 'helpful',
      label: t('social.reactions.helpful', 'Helpful'),
      hint: t('social.reactions.helpfulHint', 'Marks this as useful evidence or reasoning'),
      icon: 'bulb-outline',
      accent: colors.primary,
    },
    {
      stance: 'challenge',
      label: t('social.reactions.challenge', 'Challenge'),
      hint: t('social.reactions.challengeHint', 'Challenges this thesis without reporting it'),
      icon: 'git-compare-outline',
      accent: colors.warning,
    },
  ] as const;

  return (
    <View style={[styles.bar, inline && styles.inlineBar]} testID="social.reaction.bar">
      {stances.map(({ stance, label, hint, icon, accent }) => {
        const isSelected = shown.viewerReaction === stance;
        const count = clampCount(shown.counts[stance]);
        const text = inline ? count > 0 && String(count) : `${label} ${count}`;
        return (
          <MotionPressable
            key={stance}
            accessibilityRole="button"
            accessibilityLabel={`${label}, ${count}`}
            accessibilityHint={hint}
            accessibilityState={{ selected: isSelected }}
            disabled={isChanging}
            onPress={() => (canReact ? void press(stance) : onRequireAuth?.())}
            onLongPress={inline ? explain : undefined}
            testID={`social.reaction.${stance}`}
            style={[
              styles.stance,
              inline && styles.inlineStance,
              isSelected && { borderColor: accent, backgroundColor: withAlpha(accent, 0.09) },
            ]}
          >
            <NativeIcon
              name={icon}
              size={inline ? 18 : compact ? 14 : 16}
              color={isSelected ? accent : colors.secondaryText}
            />
            {text && (
              <Text
                variant="caption"
                color="primary"
                fontWeight="medium"
                style={[styles.figures, isSelected && { color: accent }]}
              >
                {text}
              </Text>
            )}
          </MotionPressable>
        );
      })}
      {!inline && (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('social.reactions.aboutLabel', 'About Helpful and Challenge reactions')}
          hitSlop={4}
          onPress={explain}
          testID="social.reaction.info"
          style={styles.info}
        >
          <NativeIcon name="information-circle-outline" size={18} color={colors.secondaryText} />
        </MotionPressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  bar: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: theme.spacing.sm },
  inlineBar: { gap: 0 },
  stance: {
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.xs,
    paddingHorizontal: theme.spacing.md,
    borderWidth: 1,
    borderColor: 'transparent',
    borderRadius: theme.radius.full,
  },
  inlineStance: { minWidth: theme.layout.controlMinHeight, paddingHorizontal: theme.spacing.sm },
  figures: { ...tabularFigures },
  info: {
    width: theme.layout.controlMinHeight,
    height: theme.layout.controlMinHeight,
    alignItems: 'center',
    justifyContent: 'center',
  },
}));
