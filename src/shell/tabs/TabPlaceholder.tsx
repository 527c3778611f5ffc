import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useSimpleNavigationGuard } from '@/frame/navigationGuard';
import type { GlobalDestination } from '@/frame/tabs/destinations';
import { useFloatingBottomBarOffset } from '@/frame/tabs/tabBarMetrics';
import { GlassIconButton } from '@/ui/controls/glass/GlassIconButton';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';
import { NuvraTabIcon } from './NuvraTabIcon';

export interface TabPlaceholderProps {
  destination: GlobalDestination;
  title: string;
  /** What will be here, in one friendly line. */
  line: string;
}

/** A tab that has nothing to show yet. */
export function TabPlaceholder({ destination, title, line }: TabPlaceholderProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { push } = useSimpleNavigationGuard();
  const paddingBottom = useFloatingBottomBarOffset(16);
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} testID={`tab.${destination}`}>
      <View style={styles.header}>
        <Text variant="title" accessibilityRole="header">
          {title}
        </Text>
        <GlassIconButton
          icon="person-outline"
          accessibilityLabel={t('tabs.account', 'Account')}
          onPress={() => push('/account')}
          testID="tab.account"
        />
      </View>
      <View style={[styles.middle, { paddingBottom }]}>
        <View style={styles.mark}>
          <NuvraTabIcon name={destination} size={34} color={colors.secondaryText} />
        </View>
        <Text variant="body" color="secondary" align="center" style={styles.line}>
          {line}
        </Text>
      </View>
    </ScreenWrapper>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: theme.sizes.headerHeight,
    paddingHorizontal: theme.layout.pageGutter,
  },
  middle: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.xl,
    paddingHorizontal: theme.layout.sectionGap,
  },
  mark: {
    width: 84,
    height: 84,
    borderRadius: theme.radius.full,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.semanticColors.surface.group,
  },
  line: { maxWidth: 300 },
}));
