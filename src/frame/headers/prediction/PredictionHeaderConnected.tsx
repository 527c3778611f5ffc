import { useAuth } from '@/core/auth/AuthProvider';
import { useConnectionIssue } from '@/core/realtime/useConnectionIssue';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useTranslation } from '@/ui/language';
import { useAccountPress } from '../../menus/useAccountPress';
import { openPositions } from '../../openPositions';
import { type PredictionHeaderOptions, PredictionHeaderView } from './PredictionHeaderView';

interface PredictionHeaderConnectedProps extends PredictionHeaderOptions {
  showPortfolio?: boolean;
}

/** The header of the prediction screens, for whoever is looking. */
export function PredictionHeaderConnected({
  showPortfolio = true,
  ...options
}: PredictionHeaderConnectedProps) {
  const { user, isGuestMode, isAuthenticated } = useAuth();
  const { t } = useTranslation();
  const { guardAction } = useGuestGuard({ actionContext: t('trade.signInToBuy', 'Trade predictions') });
  const onAccountPress = useAccountPress();
  const issue = useConnectionIssue();
  const isGuest = isGuestMode && !isAuthenticated;
  return (
    <PredictionHeaderView
      {...options}
      displayName={user?.userName?.trim() || 'Nuvra'}
      avatarUri={user?.avatar || undefined}
      isGuest={isGuest}
      showConnectionIssue={!isGuest && issue !== undefined}
      onAccountPress={onAccountPress}
      onPortfolioPress={showPortfolio ? guardAction(openPositions) : undefined}
    />
  );
}
