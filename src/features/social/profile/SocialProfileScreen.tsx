import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { useRef } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useSocialToken } from '@/core/social/socialClient';
import { SocialProfileActivityRow } from '@/features/posts/activity/SocialProfileActivityRow';
import { usePageId } from '@/frame/routeParams';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { BackgroundGradient } from '@/ui/layout/BackgroundGradient';
import { focusRoom } from '@/ui/layout/focusRoom';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { Shimmer } from '@/ui/motion/Shimmer';
import { ActivityFooter } from './ActivityFooter';
import { ProfileRecord } from './ProfileRecord';
import { ProfileTabs } from './ProfileTabs';
import { PROFILE_BAR_HEIGHT, ProfileTopBar } from './ProfileTopBar';
import { SocialProfileAbout } from './SocialProfileAbout';
import { SocialProfileHero } from './SocialProfileHero';
import type { SocialProfileListItem } from './socialProfileListItems';
import { type ProfilePage, useProfilePage } from './useProfilePage';

export function SocialProfileRoute() {
  return (
    <BackgroundGradient testID="social-profile.background">
      <SocialProfileScreen />
    </BackgroundGradient>
  );
}

/** Somebody's page: who they are, what they trade in public, and how that went. */
export function SocialProfileScreen() {
  const profileId = usePageId();
  const { viewerKey } = useSocialToken();
  return <Profile key={`${profileId} ${viewerKey}`} profileId={profileId} />;
}

const Items = Animated.createAnimatedComponent(FlashList<SocialProfileListItem>);
/** Nothing holds its place when another tab is chosen. */
const FREE = { disabled: true };
/** Where the name has passed under the bar. */
const NAME_PASSED = 64;

function Profile({ profileId }: { profileId: string }) {
  const { spacing } = useUnistyles().theme;
  const { top, bottom } = useAppSafeAreaInsets();
  const page = useProfilePage(profileId);
  const list = useRef<FlashListRef<SocialProfileListItem>>(null);
  const collapse = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => {
    collapse.set(Math.min(1, Math.max(0, contentOffset.y / NAME_PASSED)));
  });

  function exploreActivity(): void {
    page.setTab('trades');
    collapse.set(0);
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }

  return (
    <>
      {page.profile ? (
        <Items
          ref={list}
          testID="social.profile"
          data={page.items}
          extraData={page}
          keyExtractor={({ id }) => id}
          getItemType={({ type }) => type}
          renderItem={({ item }) => (
            <ProfileItem item={item} page={page} safeAreaTop={top} onExploreActivity={exploreActivity} />
          )}
          maintainVisibleContentPosition={FREE}
          onScroll={onScroll}
          onEndReached={page.loadMore}
          showsVerticalScrollIndicator={false}
          overrideProps={{ style: focusRoom(top + PROFILE_BAR_HEIGHT, bottom) }}
          contentContainerStyle={{ paddingBottom: bottom + spacing.xxxl }}
          ListFooterComponent={page.tab === 'trades' ? <ActivityFooter {...page} /> : null}
        />
      ) : (
        <NoProfile page={page} safeAreaTop={top} />
      )}
      <ProfileTopBar profile={page.profile} safeAreaTop={top} collapse={collapse} />
    </>
  );
}

interface ProfileItemProps {
  item: SocialProfileListItem;
  page: ProfilePage;
  safeAreaTop: number;
  onExploreActivity: () => void;
}

function ProfileItem({ item, page, safeAreaTop, onExploreActivity }: ProfileItemProps) {
  switch (item.type) {
    case 'hero':
      return (
        <SocialProfileHero
          profile={item.profile}
          safeAreaTop={safeAreaTop}
          onFollowPress={page.pressFollow}
          followingPending={page.isFollowPending}
          followError={page.hasFollowFailed}
          lastActive={page.lastActive}
        />
      );
    case 'tabs':
      return (
        <ProfileTabs
          tab={page.tab}
          onTabChange={page.setTab}
          filter={page.filter}
          onFilterChange={page.setFilter}
        />
      );
    case 'highlights':
      return (
        <ProfileRecord
          wallets={page.profile?.verifiedPolymarketAddresses ?? []}
          wallet={page.wallet}
          onWalletChange={page.setWallet}
          record={page.record}
          timeframe={page.timeframe}
          onTimeframeChange={page.setTimeframe}
          subjects={page.subjects}
          onExploreActivity={onExploreActivity}
        />
      );
    case 'about':
      return <SocialProfileAbout profile={item.profile} />;
    case 'post':
      return <SocialProfileActivityRow post={item.post} />;
    default:
      return null;
  }
}

function NoProfile({ page, safeAreaTop }: { page: ProfilePage; safeAreaTop: number }) {
  const { t } = useTranslation();
  const style = [styles.state, { paddingTop: safeAreaTop + PROFILE_BAR_HEIGHT }];
  if (page.isMissing) {
    return (
      <View style={[style, styles.centered]}>
        <EmptyState
          animated={false}
          icon="person-outline"
          title={t('social.profile.missing.title', 'No such profile')}
          subtitle={t('social.profile.missing.line', 'It may be gone, or the link is damaged.')}
          testID="social.profile.missing"
        />
      </View>
    );
  }
  if (page.hasFailed) {
    return (
      <View style={[style, styles.centered]}>
        <LoadFailure
          title={t('social.profile.failed.title', 'The profile didn’t load')}
          onRetry={page.retry}
          testID="social.profile.failed"
        />
      </View>
    );
  }
  return (
    <View style={style} testID="social.profile.loading">
      <View style={styles.identity}>
        <Shimmer width={62} height={62} borderRadius={31} />
        <View style={styles.lines}>
          <Shimmer width="60%" height={22} />
          <Shimmer width="40%" height={14} />
        </View>
      </View>
      <Shimmer height={48} borderRadius={12} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  state: { flex: 1, gap: theme.spacing.xl, paddingHorizontal: theme.layout.pageGutter },
  centered: { justifyContent: 'center' },
  identity: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.lg },
  lines: { flex: 1, gap: theme.spacing.sm },
}));
