import { useEffect, useEffectEvent, useRef } from 'react';
import { subscribeToAppState } from '@/platform/appState';
import { getComboDraftScope, useComboBuilderStore } from './comboDraftStore';
import { comboSelectionKey } from './comboPick';
import { validateActiveComboDraft } from './validateActiveComboDraft';

interface ComboDraftLifecycleInput {
  accountId: string | number | null | undefined;
  /** Their wallet on Polymarket. */
  polymarketWallet: string | null | undefined;
  isAuthenticated: boolean;
  isAuthLoading?: boolean;
  enabled?: boolean;
}

/** Gives the draft to whoever is signed in, and has its picks checked when they change or the app returns. */
export function useComboDraftLifecycle({
  accountId,
  polymarketWallet,
  isAuthenticated,
  isAuthLoading = false,
  enabled = true,
}: ComboDraftLifecycleInput) {
  const scope = isAuthenticated ? getComboDraftScope(accountId, polymarketWallet) : null;
  const isReady = !isAuthLoading && scope !== null;
  const isActive = enabled && isReady;
  const hasHydrated = useComboBuilderStore((draft) => draft.hasHydrated);
  const selection = useComboBuilderStore((draft) => comboSelectionKey(draft.picks));
  const isFree = useComboBuilderStore((draft) => draft.pendingExecutionId === null);
  // Also while a check runs: then another one joins it.
  const isUnchecked = useComboBuilderStore((draft) => draft.validationStatus === 'idle');
  const validatedKey = useRef<string | null>(null);
  const validate = () => (isActive ? validateActiveComboDraft(scope) : undefined);

  useEffect(() => {
    if (isAuthLoading) return;
    if (scope) useComboBuilderStore.getState().actions.activateScope(scope);
    else if (!isAuthenticated) validatedKey.current = null;
  }, [isAuthLoading, isAuthenticated, scope]);

  useEffect(() => {
    if (!isActive || !hasHydrated || !isFree || selection === '') return;
    const key = `${scope}:${selection}`;
    // The same picks may have been set anew.
    if (key === validatedKey.current && !isUnchecked) return;
    // Only a check that has run counts: until then the next change tries again.
    if (validateActiveComboDraft(scope)) validatedKey.current = key;
  }, [isActive, hasHydrated, isFree, selection, isUnchecked, scope]);

  const onReturn = useEffectEvent(() => {
    useComboBuilderStore.getState().actions.reconcile();
    void validate();
  });
  useEffect(() => {
    if (!isActive) return;
    return subscribeToAppState((state) => {
      if (state === 'active') onReturn();
    });
  }, [isActive]);

  return { scope, hasHydrated, validate };
}
