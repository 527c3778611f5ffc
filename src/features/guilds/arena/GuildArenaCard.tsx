import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatCount } from '@/core/figures';
import type { Guild, GuildPnl } from '@/core/social/guilds/guildRecords';
import { GuildEmblem } from '@/features/people/GuildEmblem';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import { GuildPnlValue } from '../pieces/GuildPnlValue';

interface GuildArenaCardProps {
  /** The viewer's own clan. */
  guild: Guild;
  performance: GuildPnl;
  onPress: () => void;
}

/** The viewer's own clan, above all others. */
export function GuildArenaCard({ guild, performance, onPress }: GuildArenaCardProps) {
  const { colors } = useUnistyles().theme;
  const isActive = guild.status === 'active';
  return (
    <View style={styles.card} testID="guild.arena.current">
      <Text variant="caption" color="secondary" fontWeight="semiBold">
        YOUR CLAN
      </Text>
      <View style={styles.identity}>
        <GuildEmblem guild={guild} />
        <View style={styles.facts}>
          <Text variant="h2" fontWeight="semiBold">
            {guild.name}
          </Text>
          <View style={styles.figures}>
            <View>
              <Text variant="body" fontWeight="semiBold">
                {formatCount(guild.memberCount)}
              </Text>
              <Text variant="caption" color="secondary">
                Members
              </Text>
            </View>
            <View>
              <GuildPnlValue pnl={performance} />
              <Text variant="caption" color="secondary">
                {'Clan P&L'}
              </Text>
            </View>
          </View>
        </View>
      </View>
      {guild.status === 'suspended' && (
        <Text variant="caption" color="secondary">
          This clan is unavailable. You can still manage your membership.
        </Text>
      )}
      <Pressable
        onPress={onPress}
        accessibilityRole="button"
        accessibilityLabel={isActive ? 'View your clan' : 'Manage clan membership'}
        testID="guild.arena.open"
        style={({ pressed }) => [styles.action, pressed && styles.pressed]}
      >
        <Text variant="body" fontWeight="semiBold" style={styles.actionText}>
          {isActive ? 'View clan' : 'Manage membership'}
        </Text>
        <NativeIcon name="arrow-forward" sf="arrow.right" size={16} color={colors.primary} />
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    paddingBottom: 0,
    borderRadius: theme.layout.cardRadius,
    backgroundColor: theme.semanticColors.surface.group,
  },
  identity: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.lg },
  facts: { flex: 1, gap: theme.spacing.sm },
  figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: theme.spacing.xxl, rowGap: theme.spacing.sm },
  action: {
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderTopWidth: theme.border.width,
    borderTopColor: theme.border.color,
  },
  pressed: { opacity: 0.7 },
  actionText: { color: theme.colors.primary },
}));
