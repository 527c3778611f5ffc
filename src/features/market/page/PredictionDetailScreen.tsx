import { type Href, useIsFocused, useLocalSearchParams } from 'expo-router';
import { useDeferredValue, useEffect } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatChance } from '@/core/figures';
import { getEventPlatform, getUnifiedNavigationPath } from '@/core/markets/platformRules';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { ComboDockPill } from '@/features/dock/combo/ComboDockPill';
import { DetailDock } from '@/features/dock/DetailDock';
import { giveWayTo } from '@/frame/goBack';
import { firstParam } from '@/frame/routeParams';
import { getEventGameId } from '@/frame/routes/openMarket';
import { getPredictionSportsGameRoute } from '@/frame/routes/predictionRoutes';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { ErrorBanner } from '@/ui/feedback/ErrorBanner';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { type PredictionDetail, usePredictionDetail } from '../model/usePredictionDetail';
import { MarketHead } from './MarketHead';
import { MarketHeader } from './MarketHeader';
import { MarketMenu } from './MarketMenu';
import { MarketPageState } from './MarketPageState';
import { MarketSections } from './MarketSections';
import { useMarketPage } from './useMarketPage';
import { useTitleCollapse } from './useTitleCollapse';

/** The dock keeps the bottom free itself. */
const EDGES = ['top', 'left', 'right'] as const;

/** Games and HIP-4 events are traded on screens of their own. Whoever names one market of a game wants that one. */
function getOwnScreen(event: UnifiedEvent, namesMarket: boolean): string | undefined {
  if (getEventPlatform(event) === 'hyperliquid') return getUnifiedNavigationPath(event);
  const gameId = namesMarket ? undefined : getEventGameId(event);
  return gameId && getPredictionSportsGameRoute(gameId);
}

/** One event in full: its chances, its rules and its activity, and the ways to buy, sell and collect. */
export function PredictionDetailScreen() {
  const params = useLocalSearchParams();
  const isFocused = useIsFocused();
  const isActive = useIsScreenShown();
  // A press on a card gets its answer at once: what is asked, and the odds. The rest follows.
  const isDrawn = useDeferredValue(true, false);
  const detail = usePredictionDetail({
    slug: firstParam(params.slug),
    edgeConditionId: firstParam(params.edgeConditionId),
    edgeOutcomeLabel: firstParam(params.edgeOutcomeLabel),
    isActive,
    isDrawn,
  });
  const { event } = detail;
  const ownScreen = event && getOwnScreen(event, Boolean(firstParam(params.edgeConditionId)));
  useEffect(() => {
    if (ownScreen && isFocused) giveWayTo(ownScreen as Href);
  }, [ownScreen, isFocused]);
  if (ownScreen) return <ScreenWrapper />;
  return (
    <ScreenWrapper safeAreaEdges={EDGES} testID="prediction.marketDetail">
      {event ? (
        <Content
          key={event.id}
          event={event}
          detail={detail}
          isActive={isActive && isDrawn}
          isDrawn={isDrawn}
        />
      ) : (
        <MarketPageState state={detail.loadState} onRetry={() => void detail.eventQuery.refetch()} />
      )}
    </ScreenWrapper>
  );
}

function Content({
  event,
  detail,
  isActive,
  isDrawn,
}: {
  event: UnifiedEvent;
  detail: PredictionDetail;
  isActive: boolean;
  isDrawn: boolean;
}) {
  const { t } = useTranslation();
  const { layout, spacing } = useUnistyles().theme;
  const page = useMarketPage(detail, isActive);
  const { actions } = page;
  const { progress, scrollY, onScroll, onTitleLayout } = useTitleCollapse();
  const headline = page.result.outcome ?? detail.yesOutcome ?? detail.leadingOutcome;
  return (
    <>
      <MarketHeader
        title={event.title}
        imageUrl={detail.heroImage}
        percent={headline ? formatChance(headline.probability).replace('%', '') : null}
        outcomeLabel={headline?.label}
        closingText={detail.closingText}
        scrollProgress={progress}
        cash={page.isGuest ? undefined : page.cash}
        isBookmarked={detail.isBookmarked}
        onToggleBookmark={actions.toggleBookmark}
        onDeposit={actions.deposit}
        onAsk={page.canAsk ? actions.ask : undefined}
        menu={
          <MarketMenu
            detail={detail}
            payer={page.payer}
            onShare={actions.share}
            onDeposit={actions.deposit}
          />
        }
      />
      {detail.hasRefreshFailed && (
        <View style={styles.banner}>
          <ErrorBanner
            tone="warning"
            message={t('prediction.detail.refreshError', 'Couldn’t refresh. This may be out of date.')}
            action={{ label: t('prediction.detail.retry', 'Try again'), onPress: actions.refresh }}
            testID="prediction.detail.refreshError"
          />
        </View>
      )}
      <Animated.ScrollView
        onScroll={onScroll}
        scrollEventThrottle={16}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{
          gap: spacing.xl,
          paddingTop: spacing.sm,
          paddingBottom: spacing.xxl,
          paddingHorizontal: layout.pageGutter,
        }}
        testID="prediction.detail.scroll"
      >
        <MarketHead title={event.title} page={page} onTitleLayout={onTitleLayout} />
        {isDrawn && <MarketSections event={event} page={page} scrollY={scrollY} />}
      </Animated.ScrollView>
      <DetailDock
        comboPill={<ComboDockPill visible={isActive} testID="prediction.detail.combo" />}
        onActionPress={actions.openRules}
        minimumBottomInset={responsiveSize(44)}
      />
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  banner: { paddingHorizontal: theme.layout.pageGutter, paddingBottom: theme.spacing.sm },
}));
