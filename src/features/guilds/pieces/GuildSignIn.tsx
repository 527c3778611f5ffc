import { router } from 'expo-router';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { EmptyState } from '@/ui/feedback/EmptyState';

/** In place of what only members can do. */
export function GuildSignIn() {
  const { isGuestMode, requireAuth } = useGuestGuard({ actionContext: 'join a clan' });
  return (
    <EmptyState
      animated={false}
      icon="people-outline"
      title="Sign in to join a clan"
      subtitle="Your badge, your membership and your clan’s chat belong to your profile."
      primaryAction={{
        label: 'Sign in',
        onPress: () => (isGuestMode ? requireAuth() : router.push('/(wallet)')),
      }}
      testID="guild.signIn"
    />
  );
}
