import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

export interface DiscoverySectionHeaderProps {
  title: string;
  count: number;
  /** The prices in the section are live. */
  realtime?: boolean;
  /** Shows all of the section. It takes the place of the count. */
  onPress?: () => void;
}

export function DiscoverySectionHeader({
  title,
  count,
  realtime = false,
  onPress,
}: DiscoverySectionHeaderProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View>
      <View style={styles.row}>
        <Text variant="h3" accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        {onPress ? (
          <MotionPressable
            accessibilityRole="button"
            accessibilityLabel={t('sports.sections.seeAllNamed', 'See all {{section}}', { section: title })}
            hitSlop={12}
            onPress={onPress}
            style={styles.seeAll}
          >
            <Text variant="bodySmall" fontWeight="semiBold" color="secondary">
              {t('sports.sections.seeAll', 'See all')}
            </Text>
            <NativeIcon name="chevron-forward" size={16} color={colors.secondaryText} />
          </MotionPressable>
        ) : (
          <Text variant="caption" style={tabularFigures}>
            {count}
          </Text>
        )}
      </View>
      {realtime && (
        <View style={styles.live}>
          <View style={styles.dot} />
          <Text variant="caption">{t('prediction.discovery.livePrices', 'Live prices')}</Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  title: { flexShrink: 1 },
  seeAll: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs, marginLeft: 'auto' },
  live: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: theme.semanticColors.status.success },
}));
