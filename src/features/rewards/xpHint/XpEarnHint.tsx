import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { withAlpha } from '@/ui/theme/withAlpha';

export const XP_EARN_HINT_ICON_SIZE = responsiveSize(12);

interface XpEarnHintProps {
  xp?: number | null;
  /** A pill beside a control, or a line below one. */
  form?: 'pill' | 'inline';
  /** Takes the place of "+35 XP". */
  text?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** What an action earns, beside its control. Draws nothing when it earns nothing. */
export function XpEarnHint({ xp, form = 'pill', text, style, testID }: XpEarnHintProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isEarned = typeof xp === 'number' && Number.isFinite(xp) && xp > 0;
  if (!isEarned && !text) return null;
  const shown = isEarned ? Math.trunc(xp) : 0;
  const spoken = t('engagement.xpHint.a11y', 'Earns {{xp}} Nuvra XP', { xp: shown });
  const label = text || t('engagement.xpHint.pill', '+{{xp}} XP', { xp: shown });
  const isPill = form === 'pill';
  return (
    <View
      accessible
      role="img"
      aria-label={isPill ? spoken : text || spoken}
      style={[styles.row, isPill && styles.pill, style]}
      testID={testID}
    >
      <NativeIcon
        family="MaterialCommunityIcons"
        name="lightning-bolt"
        size={XP_EARN_HINT_ICON_SIZE}
        color={colors.primary}
      />
      {isPill ? (
        <Text variant="small" fontWeight="bold" color="neon" style={styles.figure}>
          {label}
        </Text>
      ) : (
        <Text variant="caption" color="secondary" style={[styles.figure, styles.line]}>
          {label}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  pill: {
    alignSelf: 'flex-start',
    paddingHorizontal: theme.spacing.sm,
    paddingVertical: 2,
    borderRadius: 999,
    backgroundColor: theme.colors.primarySoft,
    borderWidth: 1,
    borderColor: withAlpha(theme.colors.primary, 0.14),
  },
  figure: tabularFigures,
  line: { flexShrink: 1 },
}));
