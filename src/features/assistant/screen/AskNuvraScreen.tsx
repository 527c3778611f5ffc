import { useAuth } from '@/core/auth/AuthProvider';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { useAskNuvraRouteParams } from './attachedContext';
import { Conversation } from './Conversation';
import { closeAskNuvra } from './leaveAsk';
import { AskHeader } from './start/AskHeader';
import { ClosedAssistant } from './start/ClosedAssistant';

/** Questions about markets and one's own holdings, and purchases right from the answers. */
export function AskNuvraScreen() {
  const params = useAskNuvraRouteParams();
  const { user } = useAuth();
  const isOn = useFeatureFlag('askNuvra');
  // What one person has typed or opened is gone before the next one reads here.
  if (isOn && user) return <Conversation key={user.id} userId={String(user.id)} params={params} />;
  return (
    <ScreenWrapper testID="ask-nuvra.screen">
      <AskHeader onClose={() => closeAskNuvra(params)} />
      <ClosedAssistant isOn={isOn} params={params} />
    </ScreenWrapper>
  );
}
