import { router } from 'expo-router';
import { ActivityIndicator } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/core/auth/AuthProvider';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';

/** In place of what only members can do. */
export function GuildSignIn() {
  const { colors } = useUnistyles().theme;
  const { isAuthLoading, authStatus, retryAuth } = useAuth();
  const { t } = useTranslation();
  const { isGuestMode, requireAuth } = useGuestGuard({
    actionContext: t('signIn.context.joinClan', 'Join a clan'),
  });
  // Somebody who is signed in may have opened a link, and their profile isn't there yet.
  if (isAuthLoading) return <ActivityIndicator color={colors.secondaryText} />;
  if (authStatus === 'error') {
    return (
      <LoadFailure
        title={t('assistant.gate.profile', 'Your profile could not be loaded')}
        onRetry={() => void retryAuth()}
        testID="guild.profileError"
      />
    );
  }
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
