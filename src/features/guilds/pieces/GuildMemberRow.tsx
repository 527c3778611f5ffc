import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { GuildMember } from '@/core/social/guilds/guildRecords';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { GuildAvatar } from './GuildAvatar';
import { GuildPnlValue } from './GuildPnlValue';

interface GuildMemberRowProps {
  member: GuildMember;
  showContribution?: boolean;
  onPress: () => void;
  /** At the right end, such as a menu. */
  accessory?: ReactNode;
}

/** One member of a clan. */
export function GuildMemberRow({
  member,
  showContribution = false,
  onPress,
  accessory,
}: GuildMemberRowProps) {
  const { colors } = useUnistyles().theme;
  const name = member.displayName || member.username || 'Member';
  const end = showContribution ? (
    <GuildPnlValue pnl={member.pnl} />
  ) : (
    <NativeIcon name="chevron-forward" sf="chevron.right" size={14} color={colors.secondaryText} />
  );
  return (
    <View style={styles.row} testID={`guild.member.${member.profileId}`}>
      <MotionPressable
        feedback="row"
        onPress={onPress}
        accessibilityRole="button"
        accessibilityLabel={`Open ${name} profile`}
        style={styles.person}
      >
        <GuildAvatar profile={member} />
        <View style={styles.names}>
          <Text variant="body" fontWeight="semiBold" numberOfLines={2}>
            {name}
          </Text>
          <Text variant="caption" color="secondary" numberOfLines={1}>
            {`@${member.username}${member.role === 'owner' ? ' · Owner' : ''}`}
          </Text>
        </View>
      </MotionPressable>
      {accessory ?? end}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: 66,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    borderBottomWidth: theme.border.width,
    borderBottomColor: theme.border.color,
  },
  person: {
    flex: 1,
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
  },
  names: { flex: 1 },
}));
