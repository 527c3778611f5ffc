import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { CountBadge } from '@/features/positions/chips/CountBadge';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { NUVRA_LAYOUT } from '@/ui/theme/tokens';
import { ActionCard } from './ActionCard';
import type { NeedsYouAction } from './headerRecords';

interface NeedsYouRailProps {
  actions: readonly NeedsYouAction[];
  isBalanceHidden: boolean;
}

/** The part of the next card that shows that there is one. */
const PEEK = 32;

/** All that waits for the person, side by side. It stays folded once they have folded it. */
export function NeedsYouRail({ actions, isBalanceHidden }: NeedsYouRailProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isCollapsed = usePortfolioStore(({ isNeedsYouCollapsed }) => isNeedsYouCollapsed);
  const room = useAppDimensions().width - 2 * NUVRA_LAYOUT.pageGutter;
  if (actions.length === 0) return null;

  function toggle(): void {
    haptics.select();
    usePortfolioStore.getState().toggleNeedsYouCollapsed();
  }

  return (
    <View testID="portfolio.needs-you">
      <MotionPressable
        feedback="compact"
        accessibilityRole="button"
        accessibilityLabel={t('portfolio.needsYou.spoken', 'Needs you, {{count}}', { count: actions.length })}
        accessibilityHint={
          isCollapsed
            ? t('portfolio.needsYou.show', 'Show items')
            : t('portfolio.needsYou.hide', 'Hide items')
        }
        accessibilityState={{ expanded: !isCollapsed }}
        onPress={toggle}
        style={styles.header}
        testID="portfolio.needs-you.toggle"
      >
        <Text variant="body" fontWeight="semiBold">
          {t('portfolio.needsYou.title', 'Needs you')}
        </Text>
        <CountBadge count={actions.length} />
        <View style={styles.spacer} />
        <NativeIcon
          name={isCollapsed ? 'chevron-down' : 'chevron-up'}
          size={16}
          color={colors.secondaryText}
        />
      </MotionPressable>
      {!isCollapsed && (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={styles.rail}
          testID="portfolio.needs-you.rail"
        >
          {actions.map((action) => (
            <View key={action.id} style={{ width: actions.length > 1 ? room - PEEK : room }}>
              <ActionCard action={action} isBalanceHidden={isBalanceHidden} />
            </View>
          ))}
        </ScrollView>
      )}
    </View>
  );
}

const styles = StyleSheet.create(({ spacing, layout }) => ({
  header: {
    minHeight: layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: layout.pageGutter,
  },
  spacer: { flex: 1 },
  rail: { gap: layout.cardStackGap, paddingHorizontal: layout.pageGutter },
}));
