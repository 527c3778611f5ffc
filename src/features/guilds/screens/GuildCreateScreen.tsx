import { router } from 'expo-router';
import { useRef } from 'react';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { guildApi } from '@/core/social/guilds/guildApi';
import type { GuildFields } from '@/core/social/guilds/guildRecords';
import { goBack } from '@/frame/goBack';
import { GUILDS_ROUTE, guildRoute } from '@/frame/routes/guildRoutes';
import { randomUUID } from '@/platform/crypto';
import { Text } from '@/ui/text/Text';
import { ClanAction } from '../pieces/ClanAction';
import { GuildForm } from '../pieces/GuildForm';
import { GuildScreen } from '../pieces/GuildScreen';
import { GuildSignIn } from '../pieces/GuildSignIn';
import { useGuildMutation } from '../useGuildMutation';
import { useGuildIdentity, useGuildMe } from '../useGuilds';
import { useIsShown } from './useIsShown';

export function GuildCreateScreen() {
  const { userId } = useGuildIdentity();
  return (
    <GuildScreen title="Create a clan" testID="guild.create">
      {/* Nothing that one person has typed may outlast them. */}
      <GuildCreation key={userId} />
    </GuildScreen>
  );
}

function GuildCreation() {
  const { ready } = useGuildIdentity();
  const isOffered = useFeatureFlag('socialGuilds');
  const me = useGuildMe();
  const mutation = useGuildMutation({ isRepeatable: true });
  const isShown = useIsShown();
  // One for all attempts: the backend then founds one clan, whatever became of its answers.
  const creationKey = useRef<string>(undefined);
  const own = me.data?.guild;

  const create = async (fields: GuildFields) => {
    creationKey.current ??= randomUUID();
    const key = creationKey.current;
    const created = await mutation.run((token) => guildApi.create(token, fields, key)).catch(() => undefined);
    if (created && isShown()) router.replace(guildRoute(created.id));
  };

  if (!ready) return <GuildSignIn />;
  if (!isOffered) return <Text variant="body">Clan creation is currently unavailable.</Text>;
  if (own && !mutation.isPending) {
    return (
      <>
        <Text variant="body">{`You already belong to ${own.name}.`}</Text>
        <ClanAction onPress={() => router.replace(guildRoute(own.id))} testID="guild.create.own">
          Open your clan
        </ClanAction>
      </>
    );
  }
  // Once there is a form it stays: a later read that fails must not take away what is being typed.
  if (me.data) {
    return (
      <>
        <GuildForm
          onSubmit={(fields) => void create(fields)}
          busy={mutation.isPending}
          error={mutation.error}
        />
        <ClanAction
          variant="quiet"
          onPress={() => goBack(GUILDS_ROUTE)}
          disabled={mutation.isPending}
          testID="guild.create.cancel"
        >
          Cancel
        </ClanAction>
      </>
    );
  }
  if (!me.isError) return <Text variant="body">Checking your membership…</Text>;
  return (
    <>
      <Text variant="body">Unable to check your clan membership.</Text>
      <ClanAction variant="secondary" onPress={() => void me.refetch()} testID="guild.create.retry">
        Try again
      </ClanAction>
    </>
  );
}
