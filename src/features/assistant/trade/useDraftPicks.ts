import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { borrowBuilder } from '@/features/combos/draft/borrowBuilder';
import {
  type AddPicksResult,
  getComboDraftScope,
  useComboBuilderStore,
} from '@/features/combos/draft/comboDraftStore';
import { dropQuote } from '@/features/combos/execution/dropQuote';
import { useComboPlacementStore } from '@/features/combos/execution/placementStore';
import { t } from '@/ui/language';
import { type AskNuvraComboDraft, comboPickInputsFromAssistantDraft } from '../followUps/comboDrafts';
import { getDraftProblem } from './reviewTrade';

/** Why a drafted Combo can't be placed as it is, and what the button does about it. */
export interface DraftPicksProblem {
  notice: string;
  action: 'setup' | 'pending' | 'refresh';
}

interface DraftPicks {
  /** The draft's picks are in the builder. They may have been changed there since. */
  isApplied: boolean;
  problem: DraftPicksProblem | null;
}

/**
 * Puts a draft's picks into the Combo builder: once, and as soon as the account is ready for them. What was collected
 * there comes back once the card is closed.
 */
export function useDraftPicks(draft: AskNuvraComboDraft): DraftPicks {
  const { user, isAuthenticated } = useAuth();
  const scope = isAuthenticated ? getComboDraftScope(user?.id, user?.polymarketProxyAddress) : null;
  const isBuilderFree = useComboBuilderStore(({ pendingExecutionId }) => pendingExecutionId === null);
  const isCanceling = useComboPlacementStore(({ phase }) => phase === 'canceling');
  const givenUp = useRef<string>(undefined);
  const [appliedId, setAppliedId] = useState<string | null>(null);
  const [problem, setProblem] = useState<DraftPicksProblem | null>(null);
  const giveBack = useRef<() => void>(undefined);

  const apply = useEffectEvent(() => {
    if (appliedId === draft.id || isCanceling) return;
    if (givesUpLeftQuote(givenUp)) return;
    const found = applyDraft(draft, scope, (end) => {
      giveBack.current = end;
    });
    setProblem(found);
    if (!found) setAppliedId(draft.id);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them may have been what stood in the way.
  useEffect(() => apply(), [draft.id, scope, isBuilderFree, isCanceling]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each draft borrows the builder for itself.
  useEffect(
    () => () => {
      giveBack.current?.();
      giveBack.current = undefined;
    },
    [draft.id],
  );

  return { isApplied: appliedId === draft.id, problem: appliedId === draft.id ? null : problem };
}

/** Nobody has signed what a closed card has left. It is cancelled, once: what can't be is still pending. */
function givesUpLeftQuote(givenUp: RefObject<string | undefined>): boolean {
  const { pendingExecutionId, pendingIsSigned } = useComboBuilderStore.getState();
  const isIdle = useComboPlacementStore.getState().phase === 'idle';
  if (!pendingExecutionId || pendingIsSigned || !isIdle || givenUp.current === pendingExecutionId)
    return false;
  givenUp.current = pendingExecutionId;
  void dropQuote('ask_nuvra');
  return true;
}

function applyDraft(
  draft: AskNuvraComboDraft,
  scope: string | null,
  onBorrowed: (giveBack: () => void) => void,
): DraftPicksProblem | null {
  const expired = getDraftProblem(draft);
  if (expired) return { notice: expired, action: 'refresh' };
  if (!scope) {
    const notice = t('assistant.combo.setup', 'Finish prediction setup before building this Combo.');
    return { notice, action: 'setup' };
  }
  useComboBuilderStore.getState().actions.activateScope(scope);
  const { result, giveBack } = borrowBuilder(comboPickInputsFromAssistantDraft(draft));
  onBorrowed(giveBack);
  return toProblem(result);
}

function toProblem(result: AddPicksResult): DraftPicksProblem | null {
  switch (result.state) {
    case 'applied':
      return null;
    case 'full': {
      const notice = t(
        'assistant.combo.full',
        'This request exceeds the current {{maxLegCount}}-pick Combo limit. Ask Nuvra which exact pick to remove.',
        { maxLegCount: result.maxLegCount },
      );
      return { notice, action: 'refresh' };
    }
    case 'pending': {
      const notice = t(
        'assistant.combo.pending',
        'Your current Combo is still pending. Nuvra will keep checking it before another ticket can be changed.',
      );
      return { notice, action: 'pending' };
    }
    case 'scope-required': {
      const notice = t('assistant.combo.noWallet', 'Your prediction wallet is not ready for a Combo draft.');
      return { notice, action: 'setup' };
    }
    case 'invalid': {
      const notice = t(
        'assistant.combo.invalid',
        'These exact picks could not be added safely. Ask Nuvra to refresh them.',
      );
      return { notice, action: 'refresh' };
    }
  }
}
