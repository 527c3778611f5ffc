import { ActivityIndicator, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { formatMemberCount, type Guild } from '@/core/social/guilds/guildRecords';
import { GuildEmblem } from '@/features/people/GuildEmblem';
import { openGuild, openGuildCreation, openGuilds } from '@/frame/routes/guildRoutes';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { GuildAvatarStack } from '../pieces/GuildAvatar';
import { GuildPnlValue } from '../pieces/GuildPnlValue';
import { useGuildDirectory, useGuildMe } from '../useGuilds';
import { GuildLinkRow } from './GuildLinkRow';
import { getStripGuilds } from './stripGuilds';

/** A few clans in a row, with the way to all of them. The directory is asked only while `isActive`. */
export function GuildDiscoveryStrip({ isActive = true }: { isActive?: boolean }) {
  const isOffered = useFeatureFlag('socialGuilds');
  const directory = useGuildDirectory(isOffered && isActive);
  const own = useGuildMe().data?.guild;
  const { colors } = useUnistyles().theme;
  if (!isOffered) return null;
  const guilds = getStripGuilds(directory.data?.pages[0]?.guilds ?? [], own);
  return (
    <View style={styles.strip} testID="guild.discovery">
      <View style={styles.heading}>
        <Text variant="h3" fontWeight="semiBold" accessibilityRole="header">
          Clans
        </Text>
        <MotionPressable
          feedback="row"
          onPress={openGuilds}
          accessibilityRole="button"
          accessibilityLabel="View all clans"
          testID="guild.discovery.all"
          style={styles.all}
        >
          <Text variant="caption" color="secondary" fontWeight="semiBold">
            View all
          </Text>
          <NativeIcon name="chevron-forward" sf="chevron.right" size={14} color={colors.secondaryText} />
        </MotionPressable>
      </View>
      {guilds.length > 0 ? (
        <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.cards}>
          {guilds.map((guild) => (
            <GuildCard key={guild.id} guild={guild} isOwn={guild.id === own?.id} />
          ))}
        </ScrollView>
      ) : directory.isLoading ? (
        <ActivityIndicator size="small" color={colors.secondaryText} />
      ) : (
        <NoGuilds hasFailed={directory.isError} />
      )}
    </View>
  );
}

function GuildCard({ guild, isOwn }: { guild: Guild; isOwn: boolean }) {
  return (
    <MotionPressable
      feedback="card"
      onPress={() => openGuild(guild.id)}
      accessibilityRole="button"
      accessibilityLabel={`Open ${guild.name} clan`}
      testID={`guild.discovery.${guild.id}`}
      style={styles.card}
    >
      <GuildEmblem guild={guild} size={44} />
      <Text variant="body" fontWeight="semiBold" numberOfLines={2}>
        {guild.name}
      </Text>
      <View style={styles.members}>
        {guild.membersPreview.length > 0 && <GuildAvatarStack members={guild.membersPreview} />}
        <Text variant="caption" color="secondary">
          {formatMemberCount(guild.memberCount)}
        </Text>
      </View>
      {isOwn && (
        <Text variant="caption" fontWeight="semiBold" style={styles.own}>
          Your clan
        </Text>
      )}
      {guild.pnl.status === 'unavailable' ? (
        <Text variant="caption" color="secondary">
          Performance pending
        </Text>
      ) : (
        <GuildPnlValue pnl={guild.pnl} />
      )}
    </MotionPressable>
  );
}

function NoGuilds({ hasFailed }: { hasFailed: boolean }) {
  const [title, line] = hasFailed
    ? ['Explore clans', 'Open the clan directory']
    : ['Bring your crew together', 'Create the first clan'];
  return (
    <GuildLinkRow
      picture={<GuildEmblem guild={{ icon: 'moon', color: 'lime' }} size={38} />}
      title={title}
      line={line}
      onPress={hasFailed ? openGuilds : openGuildCreation}
      testID="guild.discovery.empty"
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  strip: { gap: theme.spacing.md },
  heading: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  all: {
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.xs,
  },
  cards: { gap: theme.layout.cardGap },
  card: {
    width: 162,
    gap: theme.spacing.sm,
    padding: theme.layout.cardPadding,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
    borderRadius: theme.radius.lg,
    backgroundColor: theme.colors.surface1,
  },
  members: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: theme.spacing.xs },
  own: { color: theme.colors.primary },
}));
