import type { GlobalDockValue } from '@/frame/docks/globalDock';
import { useDockAccountLabels } from './account/accountLabels';
import { usePredictionDockAccount } from './account/usePredictionDockAccount';
import { useDockMiddle } from './middle/useDockMiddle';

/** What the dock above the tab bar shows and does. */
export function useGlobalDockValue(enabled: boolean): GlobalDockValue | null {
  const account = usePredictionDockAccount('global-dock', enabled);
  const { activeAccount, balanceLabel, needsAuthorization, onAccountPress } = account;
  const isShown = enabled && !account.isGuest;
  const middle = useDockMiddle(isShown);
  const labels = useDockAccountLabels(activeAccount);
  if (!isShown) return null;
  const needsReimport = account.accountCapability === 'reimport_required';
  return {
    ...middle,
    ...labels,
    usesLinkedAccount: activeAccount !== null,
    balanceLabel,
    needsReimport,
    needsAuthorization,
    onAccountPress,
    onFundsPress: needsReimport ? account.onRecoveryPress : account.onFundsPress,
  };
}
