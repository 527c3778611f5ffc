import { ActivityIndicator } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/core/auth/AuthProvider';
import { getReadState } from '@/core/query/readState';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useFeatureFlags } from '@/core/sdk/featureFlags';
import { openScreen } from '@/frame/navigationGuard';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import type { AskNuvraRouteParams } from '../attachedContext';
import { openMarkets } from '../leaveAsk';
import { openSearch } from '../openArtifact';
import { AssistantGate } from './AssistantGate';

interface ClosedAssistantProps {
  /** Whether the assistant is offered at all. */
  isOn: boolean;
  params: AskNuvraRouteParams;
}

/** Why there is no conversation, and what to do instead. */
export function ClosedAssistant({ isOn, params }: ClosedAssistantProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { isAuthLoading, authStatus, retryAuth } = useAuth();
  const { isGuestMode, requireAuth } = useGuestGuard({
    actionContext: t('assistant.gate.context', 'Ask Nuvra'),
  });
  const flags = useFeatureFlags();
  const ways = { icon: 'sparkles', onSearch: openSearch, onMarkets: () => openMarkets(params) };
  // A link may open this screen before it is known who is here, and which features are on.
  if (isOn ? isAuthLoading : flags.isLoading) {
    return <ActivityIndicator color={colors.secondaryText} style={{ flex: 1 }} />;
  }
  if (!isOn && getReadState([flags]) === 'failed') {
    return (
      <LoadFailure
        title={t('creator.referrals.notLoaded', 'This couldn’t be loaded.')}
        onRetry={() => void flags.refetch()}
        testID="ask-nuvra.failed"
      />
    );
  }
  if (!isOn) {
    return (
      <AssistantGate
        {...ways}
        title={t('assistant.gate.off', 'Ask Nuvra is taking a break')}
        description={t(
          'assistant.gate.offHint',
          'It is not available at the moment. The search finds markets, games and traders.',
        )}
        primaryLabel={t('assistant.gate.search', 'Search predictions')}
        onPrimary={openSearch}
        hideSecondary
      />
    );
  }
  if (authStatus === 'error') {
    return (
      <AssistantGate
        {...ways}
        title={t('assistant.gate.profile', 'Your profile could not be loaded')}
        description={t(
          'assistant.gate.profileHint',
          'You are still signed in. Ask Nuvra needs your profile.',
        )}
        primaryLabel={t('assistant.gate.retry', 'Try again')}
        onPrimary={() => void retryAuth()}
      />
    );
  }
  return (
    <AssistantGate
      {...ways}
      title={t('assistant.gate.signIn', 'Sign in to ask Nuvra')}
      description={t(
        'assistant.gate.signInHint',
        'Ask about any market, and trade from the answer. Your conversations stay on this device.',
      )}
      primaryLabel={t('assistant.gate.signInAction', 'Sign in')}
      // Only guests have a prompt; whoever has signed out goes to the entrance.
      onPrimary={() => (isGuestMode ? requireAuth() : openScreen('/(wallet)'))}
    />
  );
}
