import { track, trackFlowStep } from '@/core/analytics';
import { toasts } from '@/core/toasts';
import { t } from '@/ui/language';
import { type AddPickResult, useComboBuilderStore } from '../draft/comboDraftStore';
import { type ComboDraftPick, type ComboPickInput, sameComboId } from '../draft/comboPick';

type ComboSecondaryState = 'sign-in' | 'setup' | 'pending' | 'added' | 'replace' | 'add' | 'full';

interface ComboSecondaryModel {
  state: ComboSecondaryState;
  label: string;
  /** Of the same market, when the state is "added" or "replace". */
  existingPick: ComboDraftPick | null;
}

export interface ComboSecondaryInput {
  pick: Pick<ComboPickInput, 'conditionId' | 'comboPositionId'>;
  picks: readonly ComboDraftPick[];
  isAuthenticated: boolean;
  /** Null while nobody knows. */
  maxLegCount: number | null;
  pendingExecutionId: string | null;
  accountReady?: boolean;
}

/** What the combo action beside an outcome offers. */
export function getComboSecondaryActionModel(input: ComboSecondaryInput): ComboSecondaryModel {
  const { pick, picks, maxLegCount, accountReady = true } = input;
  const existing = picks.find(({ conditionId }) => sameComboId(conditionId, pick.conditionId));
  const offer = (state: ComboSecondaryState, label: string, existingPick: ComboDraftPick | null = null) => ({
    state,
    label,
    existingPick,
  });
  if (!input.isAuthenticated) return offer('sign-in', t('combo.action.signIn', 'Sign in to use Combos'));
  if (!accountReady) return offer('setup', t('combo.action.setup', 'Set up trading for Combos'));
  if (input.pendingExecutionId) {
    return offer('pending', t('combo.action.pending', 'Combo pending · View ticket'));
  }
  if (existing && sameComboId(existing.comboPositionId, pick.comboPositionId)) {
    return offer('added', t('combo.action.added', 'In Combo · View ticket'), existing);
  }
  if (existing) return offer('replace', t('combo.action.replace', 'Replace existing pick'), existing);
  if (maxLegCount === null || picks.length < maxLegCount) {
    return offer('add', t('combo.action.add', 'Add to Combo'));
  }
  return offer('full', t('combo.action.full', 'Combo full · Review'));
}

export interface ComboSecondaryActionOptions {
  pick: ComboPickInput;
  isAuthenticated: boolean;
  /** The draft of whoever is signed in; none before their account is set up. */
  scope: string | null | undefined;
  maxLegCount?: number | null;
  onRequireSignIn: () => void;
  onRequireSetup: () => void;
  onViewTicket: () => void;
  onAdded?: (result: AddPickResult) => void;
}

const FLOW = 'prediction_combo';
const readDraft = () => useComboBuilderStore.getState();

export function useComboSecondaryAction(
  options: ComboSecondaryActionOptions,
): ComboSecondaryModel & { onPress: () => AddPickResult | undefined } {
  const { pick, isAuthenticated, scope, onViewTicket } = options;
  const draft = useComboBuilderStore();
  const isOwn = Boolean(scope) && draft.scope === scope;
  const model = getComboSecondaryActionModel({
    pick,
    picks: isOwn ? draft.picks : [],
    isAuthenticated,
    maxLegCount: options.maxLegCount ?? draft.maxLegCount,
    pendingExecutionId: isOwn ? draft.pendingExecutionId : null,
    accountReady: Boolean(scope),
  });
  const origin = { feature: 'predict', source_surface: pick.sourceSurface };

  function add(): AddPickResult | undefined {
    let result: AddPickResult;
    try {
      result = readDraft().actions.addPick(pick);
    } catch {
      // The outcome came without one of its ids.
      toasts.error(t('combo.action.notEligible', 'This outcome cannot be combined right now.'));
      return undefined;
    }
    if (result.state === 'full') onViewTicket();
    if (result.state !== 'added' && result.state !== 'replaced') return result;
    const { length } = readDraft().picks;
    const isNew = result.state === 'added';
    if (isNew && length === 1) void track('flow_started', { flow: FLOW, ...origin });
    void trackFlowStep(FLOW, isNew ? 'pick_added' : 'pick_replaced', {
      ...origin,
      pick_count: length,
      reached_minimum: length === 2,
    });
    options.onAdded?.(result);
    return result;
  }

  return {
    ...model,
    onPress() {
      const { state } = model;
      if (state === 'sign-in') {
        void trackFlowStep(FLOW, 'sign_in_requested', origin);
        options.onRequireSignIn();
        return undefined;
      }
      if (state === 'setup') {
        void trackFlowStep(FLOW, 'setup_requested', origin);
        options.onRequireSetup();
        return undefined;
      }
      if (scope) readDraft().actions.activateScope(scope);
      if (state === 'add' || state === 'replace') return add();
      void trackFlowStep(FLOW, 'ticket_opened_from_order', {
        ...origin,
        action_state: state,
        pick_count: readDraft().picks.length,
      });
      onViewTicket();
      return undefined;
    },
  };
}
