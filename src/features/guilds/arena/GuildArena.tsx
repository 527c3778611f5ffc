import type { FlashListRef } from '@shopify/flash-list';
import { useRef } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getReadState } from '@/core/query/readState';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import type { Guild } from '@/core/social/guilds/guildRecords';
import { useGlobalDockInset } from '@/frame/docks/dockMetrics';
import { openGuild, openGuilds } from '@/frame/routes/guildRoutes';
import { useFloatingBottomBarOffset } from '@/frame/tabs/tabBarMetrics';
import { useGlobalTabBarMinimizeOnScroll } from '@/frame/tabs/tabBarMotion';
import { useGlobalTabScrollToTop } from '@/frame/tabs/tabReselect';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { scrollToTop } from '@/ui/lists/scrollToTop';
import { Text } from '@/ui/text/Text';
import { MembershipNotice } from '../pieces/MembershipNotice';
import { useGuildMe } from '../useGuilds';
import { GuildArenaCard } from './GuildArenaCard';
import { GuildDirectoryList } from './GuildDirectoryList';
import { GuildLinkRow } from './GuildLinkRow';

/** The clans' side of the social tab. Nothing is asked while it is not `isActive`. */
export function GuildArena({ isActive = true }: { isActive?: boolean }) {
  const isOffered = useFeatureFlag('socialGuilds');
  const me = useGuildMe({ enabled: isActive });
  const own = me.data?.guild;
  const bottomInset = useFloatingBottomBarOffset() + useGlobalDockInset();
  const list = useRef<FlashListRef<Guild>>(null);
  useGlobalTabScrollToTop('feed', (animated) => scrollToTop(list.current, animated), isActive);
  return (
    <GuildDirectoryList
      ref={list}
      testID="guild.arena"
      isActive={isActive}
      canCreate={isOffered && !own && getReadState([me]) !== 'failed'}
      bottomInset={bottomInset}
      onScroll={useGlobalTabBarMinimizeOnScroll(isActive)}
      header={
        <View style={styles.header}>
          {own && (
            <GuildArenaCard
              guild={own}
              performance={own.pnl}
              onPress={own.status === 'active' ? () => openGuild(own.id) : openGuilds}
            />
          )}
          <MembershipNotice me={me} />
          <DiscoverRow hasClan={Boolean(own)} />
          <Text variant="h3" fontWeight="semiBold" accessibilityRole="header">
            Top clans
          </Text>
        </View>
      }
    />
  );
}

function DiscoverRow({ hasClan }: { hasClan: boolean }) {
  const { colors } = useUnistyles().theme;
  const [title, line] = hasClan
    ? ['Clan home', 'Your membership and the full directory']
    : ['Find your crew', 'Invitations, new clans and the full directory'];
  return (
    <GuildLinkRow
      picture={<NativeIcon name="compass-outline" sf="safari" size={24} color={colors.primary} />}
      title={title}
      line={line}
      onPress={openGuilds}
      testID="guild.arena.discover"
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  header: { gap: theme.spacing.lg },
}));
