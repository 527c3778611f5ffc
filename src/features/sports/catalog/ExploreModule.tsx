import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatNumber } from '@/platform/formats';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

interface ExploreModuleProps {
  icon: string;
  title: string;
  /** Left out where nobody counts. */
  count?: number;
  onPress: () => void;
  testID: string;
}

/** One way on, with how much there is behind it. */
export function ExploreModule({ icon, title, count, onPress, testID }: ExploreModuleProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={count === undefined ? title : `${title}, ${count}`}
      onPress={onPress}
      testID={testID}
      style={styles.row}
    >
      <NativeIcon name={icon} size={sizes.iconMd} color={colors.primary} />
      <Text variant="body" fontWeight="semiBold" style={styles.title}>
        {title}
      </Text>
      {count !== undefined && (
        <Text variant="bodySmall" color="secondary" style={styles.count}>
          {count > 0 ? formatNumber(count) : '—'}
        </Text>
      )}
      <NativeIcon name="chevron-forward" size={sizes.iconSm} color={colors.secondaryText} />
    </MotionPressable>
  );
}

interface SportsHubModulesProps {
  hotCount: number;
  comboReadyCount: number;
  onHotPress: () => void;
  onComboReadyPress: () => void;
  onTradersPress: () => void;
}

/** Where the hub leads besides its games. */
export function SportsHubModules({
  hotCount,
  comboReadyCount,
  onHotPress,
  onComboReadyPress,
  onTradersPress,
}: SportsHubModulesProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.modules}>
      <Text variant="h3" accessibilityRole="header">
        {t('sports.discovery.explore.more', 'Explore more')}
      </Text>
      <Surface>
        <ExploreModule
          icon="flame-outline"
          title={t('sports.discovery.explore.hotMarkets', 'Hot markets')}
          count={hotCount}
          onPress={onHotPress}
          testID="sports.explore.hot-markets"
        />
        <View style={styles.divider} />
        <ExploreModule
          icon="git-merge-outline"
          title={t('sports.comboReady.filter', 'Combo-ready')}
          count={comboReadyCount}
          onPress={onComboReadyPress}
          testID="sports.explore.combo-ready-module"
        />
        <View style={styles.divider} />
        <ExploreModule
          icon="people-outline"
          title={t('sports.discovery.traders.title', 'Sports traders')}
          onPress={onTradersPress}
          testID="sports.explore.traders"
        />
      </Surface>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  modules: { gap: theme.spacing.md },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: theme.layout.rowMinHeight,
    gap: theme.spacing.md,
    paddingHorizontal: theme.layout.groupPadding,
  },
  title: { flex: 1, minWidth: 0 },
  count: { ...tabularFigures },
  divider: {
    height: 1,
    marginHorizontal: theme.layout.groupPadding,
    backgroundColor: theme.semanticColors.separator.subtle,
  },
}));
