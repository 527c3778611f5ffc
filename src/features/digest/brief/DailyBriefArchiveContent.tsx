import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { BriefFacts } from './BriefFacts';
import type { DailyBriefSummary } from './dailyBriefs';

interface DailyBriefArchiveContentProps {
  briefs: readonly DailyBriefSummary[];
  onSelect: (slug: string) => void;
}

export function DailyBriefArchiveContent({ briefs, onSelect }: DailyBriefArchiveContentProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.page}>
      <View style={styles.intro}>
        <View style={styles.kicker}>
          <NativeIcon name="newspaper-outline" size={sizes.iconSm} color={colors.secondaryText} />
          <Text variant="overline" color="secondary">
            {t('news.kicker', 'The Daily Nuvra')}
          </Text>
        </View>
        <Text variant="display" fontWeight="bold" accessibilityRole="header">
          {t('news.slogan', 'Signal over noise.')}
        </Text>
        <Text variant="body" color="secondary">
          {t(
            'news.intro',
            'One concise read on crypto, narratives and prediction markets—made to move from context to action.',
          )}
        </Text>
      </View>
      <View>
        {briefs.map((brief, index) => (
          <BriefRow key={brief.id} brief={brief} position={index + 1} onSelect={onSelect} />
        ))}
      </View>
    </View>
  );
}

interface BriefRowProps {
  brief: DailyBriefSummary;
  position: number;
  onSelect: (slug: string) => void;
}

function BriefRow({ brief, position, onSelect }: BriefRowProps) {
  const { t } = useTranslation();
  const { slug, headline, dek, leadMetric } = brief;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={t('news.read', 'Read {{headline}}', { headline })}
      onPress={() => {
        haptics.select();
        onSelect(slug);
      }}
      style={styles.row}
      testID={`daily-brief.archive.${slug}`}
    >
      <Text variant="caption" color="tertiary" style={styles.figures}>
        {String(position).padStart(2, '0')}
      </Text>
      <View style={styles.texts}>
        <BriefFacts brief={brief} />
        <Text variant="bodyLarge" fontWeight="semiBold">
          {headline}
        </Text>
        <Text variant="bodySmall" color="secondary" numberOfLines={2}>
          {dek}
        </Text>
        <View style={styles.end}>
          <Text variant="bodySmall" fontWeight="semiBold" style={styles.figures}>
            {leadMetric?.value}
          </Text>
          <Text variant="bodyLarge" color="secondary">
            →
          </Text>
        </View>
      </View>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: theme.spacing.xxl },
  intro: { gap: theme.spacing.sm },
  kicker: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  row: {
    flexDirection: 'row',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.lg,
    borderTopWidth: theme.border.width,
    borderTopColor: theme.border.color,
  },
  texts: { flex: 1, minWidth: 0, gap: theme.spacing.xs },
  end: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: theme.spacing.md },
  figures: tabularFigures,
}));
