import { FlashList, type FlashListRef } from '@shopify/flash-list';
import type { ReactElement, Ref } from 'react';
import { ActivityIndicator, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getListEnd, getListState } from '@/core/query/readState';
import { useFreshReads } from '@/core/query/useFreshReads';
import { isGuildsDisabledError } from '@/core/social/guilds/guildApi';
import type { Guild } from '@/core/social/guilds/guildRecords';
import { openGuild, openGuildCreation } from '@/frame/routes/guildRoutes';
import type { useGlobalTabBarMinimizeOnScroll } from '@/frame/tabs/tabBarMotion';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { focusRoom } from '@/ui/layout/focusRoom';
import { ListEnd } from '@/ui/lists/ListEnd';
import { useNextPages } from '@/ui/lists/useNextPages';
import { useGuildDirectory } from '../useGuilds';
import { GuildDirectoryRow } from './GuildDirectoryRow';

const Rows = Animated.createAnimatedComponent(FlashList<Guild>);
const FREE = { disabled: true };

interface GuildDirectoryListProps {
  ref?: Ref<FlashListRef<Guild>>;
  /** The directory is asked only while this holds. */
  isActive: boolean;
  header: ReactElement;
  bottomInset: number;
  /** Offered where there are no clans yet. */
  canCreate: boolean;
  onScroll?: ReturnType<typeof useGlobalTabBarMinimizeOnScroll>;
  testID: string;
}

/** All public clans, page by page. */
export function GuildDirectoryList({
  ref,
  isActive,
  header,
  bottomInset,
  canCreate,
  onScroll,
  testID,
}: GuildDirectoryListProps) {
  const { colors, spacing, layout } = useUnistyles().theme;
  const directory = useGuildDirectory(isActive);
  const isShown = useIsScreenShown();
  useFreshReads([['guilds']], isActive && isShown);
  const found = directory.data?.pages.flatMap((page) => page.guilds) ?? [];
  // The ranking moves between two pages, and brings a clan twice.
  const guilds = [...new Map(found.map((guild) => [guild.id, guild])).values()];
  const state = getListState(guilds.length, [directory]);
  const loadMore = useNextPages(
    { ...directory, hasNextPage: directory.hasNextPage && isActive },
    guilds.length,
  );
  return (
    <Rows
      ref={ref}
      testID={testID}
      data={guilds}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <GuildDirectoryRow guild={item} onPress={() => openGuild(item.id)} />}
      maintainVisibleContentPosition={FREE}
      onScroll={onScroll}
      onEndReached={loadMore}
      showsVerticalScrollIndicator={false}
      overrideProps={{ style: focusRoom(0, bottomInset) }}
      contentContainerStyle={{
        paddingHorizontal: layout.pageGutter,
        paddingTop: spacing.lg,
        paddingBottom: bottomInset + spacing.lg,
      }}
      ListHeaderComponent={header}
      ListFooterComponent={
        state === 'rows' ? (
          <ListEnd
            state={getListEnd(directory)}
            message="More clans didn’t load."
            onRetry={loadMore}
            testID="guild.directory.more.failed"
          />
        ) : null
      }
      ListEmptyComponent={
        state === 'loading' ? (
          <ActivityIndicator color={colors.secondaryText} style={{ padding: spacing.xxxl }} />
        ) : (
          <View style={styles.empty}>
            <NoClans
              error={state === 'failed' && directory.error}
              onRetry={() => void directory.refetch()}
              canCreate={canCreate}
            />
          </View>
        )
      }
    />
  );
}

interface NoClansProps {
  error: unknown;
  onRetry: () => void;
  canCreate: boolean;
}

function NoClans({ error, onRetry, canCreate }: NoClansProps) {
  if (isGuildsDisabledError(error)) {
    return (
      <EmptyState
        animated={false}
        icon="moon-outline"
        title="Clans are unavailable"
        subtitle="They are switched off for now. Memberships are kept."
        testID="guild.directory.disabled"
      />
    );
  }
  if (error) {
    return <LoadFailure title="Clans didn’t load" onRetry={onRetry} testID="guild.directory.failed" />;
  }
  return (
    <EmptyState
      animated={false}
      icon="people-outline"
      title="No clans yet"
      subtitle="Bring your crew together under one badge."
      primaryAction={canCreate ? { label: 'Create the first clan', onPress: openGuildCreation } : undefined}
      testID="guild.directory.empty"
    />
  );
}

const styles = StyleSheet.create((theme) => ({ empty: { paddingTop: theme.spacing.xl } }));
