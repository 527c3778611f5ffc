import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { GuildMe } from '@/core/social/guilds/guildRecords';
import { GuildEmblem } from '@/features/people/GuildEmblem';
import { openGuildInvite } from '@/frame/routes/guildRoutes';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

/** The clans that wait for the viewer's answer. */
export function ReceivedInvites({ invites }: { invites: GuildMe['invites'] }) {
  const { colors } = useUnistyles().theme;
  return invites.map(({ id, guild, inviter }) =>
    guild ? (
      <MotionPressable
        key={id}
        feedback="card"
        onPress={() => openGuildInvite(id)}
        accessibilityRole="button"
        accessibilityLabel={`Open the invitation to ${guild.name}`}
        testID={`guild.home.invite.${id}`}
        style={styles.invite}
      >
        <GuildEmblem guild={guild} size={44} />
        <View style={styles.text}>
          <Text variant="body" fontWeight="semiBold" numberOfLines={2}>
            {guild.name}
          </Text>
          <Text variant="caption" color="secondary">
            {inviter ? `@${inviter.username} invited you` : 'You are invited'}
          </Text>
        </View>
        <NativeIcon name="chevron-forward" sf="chevron.right" size={14} color={colors.secondaryText} />
      </MotionPressable>
    ) : null,
  );
}

const styles = StyleSheet.create((theme) => ({
  invite: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    backgroundColor: theme.semanticColors.surface.selected,
  },
  text: { flex: 1 },
}));
