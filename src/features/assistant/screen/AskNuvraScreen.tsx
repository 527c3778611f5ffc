import { useAuth } from '@/core/auth/AuthProvider';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { useAskNuvraRouteParams } from './attachedContext';
import { Conversation } from './Conversation';
import { closeAskNuvra, openMarkets } from './leaveAsk';
import { openSearch } from './openArtifact';
import { AskHeader } from './start/AskHeader';
import { AssistantGate } from './start/AssistantGate';

/** Questions about markets and one's own holdings, and purchases right from the answers. */
export function AskNuvraScreen() {
  const { t } = useTranslation();
  const params = useAskNuvraRouteParams();
  const { user } = useAuth();
  const { requireAuth } = useGuestGuard();
  const isOn = useFeatureFlag('askNuvra');
  // What one person has typed or opened is gone before the next one reads here.
  if (isOn && user) return <Conversation key={user.id} userId={String(user.id)} params={params} />;
  return (
    <ScreenWrapper testID="ask-nuvra.screen">
      <AskHeader onClose={() => closeAskNuvra(params)} />
      {isOn ? (
        <AssistantGate
          icon="sparkles"
          title={t('assistant.gate.signIn', 'Sign in to ask Nuvra')}
          description={t(
            'assistant.gate.signInHint',
            'Ask about any market, and trade from the answer. Your conversations stay on this device.',
          )}
          primaryLabel={t('assistant.gate.signInAction', 'Sign in')}
          onPrimary={() => void requireAuth(t('assistant.gate.context', 'Ask Nuvra'))}
          onSearch={openSearch}
          onMarkets={() => openMarkets(params)}
        />
      ) : (
        <AssistantGate
          icon="sparkles"
          title={t('assistant.gate.off', 'Ask Nuvra is taking a break')}
          description={t(
            'assistant.gate.offHint',
            'It is not available at the moment. The search finds markets, games and traders.',
          )}
          primaryLabel={t('assistant.gate.search', 'Search predictions')}
          onPrimary={openSearch}
          onSearch={openSearch}
          onMarkets={() => openMarkets(params)}
          hideSecondary
        />
      )}
    </ScreenWrapper>
  );
}
