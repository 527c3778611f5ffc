import { useAuth } from '@/core/auth/AuthProvider';
import type { ComboValidationIssue } from '@/core/predictions/trading/combos';
import { type ComboDraftPick, getComboDraftScope, useComboBuilderStore } from './comboDraftStore';

interface OwnComboDraft {
  /** Null until the person has an account that combos are bought with. */
  scope: string | null;
  picks: readonly ComboDraftPick[];
  pendingExecutionId: string | null;
  validationStatus: string;
  validationIssues: readonly ComboValidationIssue[];
  maxLegCount: number | null;
}

const NOTHING: Omit<OwnComboDraft, 'scope'> = {
  picks: [],
  pendingExecutionId: null,
  validationStatus: 'idle',
  validationIssues: [],
  maxLegCount: null,
};

/** The draft of whoever is signed in. One that belongs to another account counts as empty. */
export function useOwnComboDraft(): OwnComboDraft {
  const { user } = useAuth();
  const scope = getComboDraftScope(user?.id, user?.polymarketProxyAddress);
  const draft = useComboBuilderStore();
  if (!scope || draft.scope !== scope) return { scope, ...NOTHING };
  const { picks, pendingExecutionId, validationStatus, validationIssues, maxLegCount } = draft;
  return { scope, picks, pendingExecutionId, validationStatus, validationIssues, maxLegCount };
}
