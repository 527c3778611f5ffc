import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import type { AppTheme } from '@/ui/theme/theme';
import { withAlpha } from '@/ui/theme/withAlpha';

export type SkillLevel = 'PROVEN_WINNER' | 'EMERGING_WINNER' | 'PROMISING' | 'NO_EDGE' | 'INSUFFICIENT_DATA';

export interface SkillLevelBadgeProps {
  /** As the analytics service sends it. A level that it adds later shows nothing. */
  skillLevel: SkillLevel;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** How well a trader does, in one word. */
export function SkillLevelBadge({ skillLevel, style, testID }: SkillLevelBadgeProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const colors = levelColors(theme).get(skillLevel);
  if (!colors) return null;
  const label = {
    PROVEN_WINNER: t('trader.skill.provenWinner', 'Proven Winner'),
    EMERGING_WINNER: t('trader.skill.emerging', 'Emerging'),
    PROMISING: t('trader.skill.promising', 'Promising'),
    NO_EDGE: t('trader.skill.noEdge', 'No Edge'),
    INSUFFICIENT_DATA: t('trader.skill.insufficientData', 'Insufficient Data'),
  }[skillLevel];
  return (
    <View
      accessible
      accessibilityRole="text"
      accessibilityLabel={t('trader.skill.spoken', 'Skill level: {{label}}', { label })}
      testID={testID}
      style={[styles.badge, { backgroundColor: colors.fill, borderColor: colors.border }, style]}
    >
      <Text style={[styles.label, { color: colors.text }]}>{label}</Text>
    </View>
  );
}

function levelColors({ colors }: AppTheme) {
  const tinted = (text: string, fill: number, border: number) => ({
    text,
    fill: withAlpha(text, fill / 255),
    border: withAlpha(text, border / 255),
  });
  return new Map<string, { text: string; fill: string; border: string }>([
    ['PROVEN_WINNER', tinted(colors.up, 0x20, 0x50)],
    ['EMERGING_WINNER', { ...tinted(colors.up, 0x20, 0x50), fill: colors.successSoft }],
    ['PROMISING', tinted(colors.warning, 0x20, 0x50)],
    ['NO_EDGE', tinted(colors.secondaryText, 0x20, 0x50)],
    ['INSUFFICIENT_DATA', tinted(colors.secondaryText, 0x15, 0x30)],
  ]);
}

const styles = StyleSheet.create((theme) => ({
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    paddingVertical: responsiveSize(4),
    paddingHorizontal: responsiveSize(10),
    borderRadius: responsiveSize(16),
    borderWidth: responsiveSize(1),
  },
  label: { fontSize: responsiveSize(11), fontFamily: theme.fonts.semiBold },
}));
