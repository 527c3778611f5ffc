import { View } from 'react-native';
import { guildApi } from '@/core/social/guilds/guildApi';
import type { GuildDetail } from '@/core/social/guilds/guildRecords';
import { openSocialProfile } from '@/frame/routes/socialRoutes';
import { confirmRemoval, type Question } from '@/platform/alerts';
import { NativeMenu } from '@/ui/menu/NativeMenu';
import { GuildMemberRow } from '../pieces/GuildMemberRow';
import type { useGuildMutation } from '../useGuildMutation';

interface GuildMembersProps {
  guild: GuildDetail;
  isMember: boolean;
  isOwner: boolean;
  mutation: ReturnType<typeof useGuildMutation>;
}

/** Everybody in a clan. Its owner can hand it on to others, or remove them. */
export function GuildMembers({ guild, isMember, isOwner, mutation }: GuildMembersProps) {
  const ask = async (question: Question, change: (token: string) => Promise<unknown>) => {
    // The page shows the mutation's error.
    if (await confirmRemoval(question)) await mutation.run(change).catch(() => undefined);
  };
  const manage = (action: string, username: string, userId: string) =>
    action === 'transfer'
      ? ask(
          {
            title: 'Transfer ownership?',
            message: `${username} will manage invitations and membership.`,
            confirm: 'Transfer',
            cancel: 'Cancel',
          },
          (token) => guildApi.transfer(token, guild.id, userId),
        )
      : ask(
          {
            title: `Remove ${username}?`,
            message: 'Their recorded contribution remains with the clan.',
            confirm: 'Remove',
            cancel: 'Cancel',
          },
          (token) => guildApi.remove(token, guild.id, userId),
        );
  return (
    <View>
      {guild.members.map((member) => {
        const { profileId, userId, username, role } = member;
        return (
          <GuildMemberRow
            key={profileId}
            member={member}
            showContribution={isMember}
            onPress={() => openSocialProfile(profileId)}
            accessory={
              isOwner && role !== 'owner' && userId !== undefined ? (
                <NativeMenu
                  iconOnly
                  variant="ghost"
                  label={`Manage ${username}`}
                  triggerTestID={`guild.member.options.${profileId}`}
                  actions={[
                    {
                      id: 'transfer',
                      title: 'Transfer ownership',
                      attributes: { disabled: mutation.isPending },
                    },
                    {
                      id: 'remove',
                      title: 'Remove member',
                      attributes: { destructive: true, disabled: mutation.isPending },
                    },
                  ]}
                  onSelect={(action) => void manage(action, username, userId)}
                />
              ) : undefined
            }
          />
        );
      })}
    </View>
  );
}
