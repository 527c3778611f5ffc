/*
 * Renders nothing: it ties the signed-in account to the combo draft and follows an execution for
 * as long as it is mounted. The lifecycle hook yields the scope, the store tells whether its draft
 * carries that scope, and only then can tracking run. While an execution id is held, each return
 * of the app to the foreground fetches again.
 */
import { usePathname } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { subscribeToAppState } from '@/platform/appState';
import { useFollowedExecution } from '../execution/useFollowedExecution';
import { useComboBuilderStore } from './comboDraftStore';
import { PREDICTION_COMBO_REVIEW_ROUTE } from './comboLauncher';
import { useComboDraftLifecycle } from './useComboDraftLifecycle';

/** Keeps the combo draft in step with the account, and follows a pending combo while its review is closed. */
export function ComboDraftSessionBridge(): null {
  const { user, isAuthenticated, isAuthLoading } = useAuth();
  const { scope, hasHydrated } = useComboDraftLifecycle({
    accountId: user?.id,
    polymarketWallet: user?.polymarketProxyAddress,
    isAuthenticated,
    isAuthLoading,
  });
  const isOwnDraft = useComboBuilderStore((draft) => scope !== null && draft.scope === scope);
  const { executionId, refetch } = useFollowedExecution(
    { feature: 'predict', isOutsideReview: true },
    {
      isTracking: hasHydrated && !isAuthLoading && isOwnDraft,
      // The review deals with it, and shows more.
      leavesEnd: usePathname() === PREDICTION_COMBO_REVIEW_ROUTE,
    },
  );

  // An effect event sees the latest refetch, so the subscription below need not be renewed when
  // that function changes.
  const onReturn = useEffectEvent(() => void refetch());
  const isFollowing = executionId !== null;
  useEffect(() => {
    if (!isFollowing) return;
    return subscribeToAppState((state) => {
      if (state === 'active') onReturn();
    });
  }, [isFollowing]);
  return null;
}
