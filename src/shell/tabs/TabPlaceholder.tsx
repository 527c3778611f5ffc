import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getPredictionSmartSearchScope } from '@/features/market/routes/predictionSections';
import { openPredictionSmartSearchModal } from '@/features/search/searchRoutes';
import { PredictionHeaderConnected } from '@/frame/headers/prediction/PredictionHeaderConnected';
import type { GlobalDestination } from '@/frame/tabs/destinations';
import { useFloatingBottomBarOffset } from '@/frame/tabs/tabBarMetrics';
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
  const { colors } = useUnistyles().theme;
  const paddingBottom = useFloatingBottomBarOffset(16);
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} testID={`tab.${destination}`}>
      <PredictionHeaderConnected
        title={title}
        onSearchPress={() =>
          openPredictionSmartSearchModal({ initialScope: getPredictionSmartSearchScope(destination) })
        }
        style={styles.header}
      />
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
    justifyContent: 'center',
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
