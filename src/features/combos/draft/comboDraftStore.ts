/*
 * Holds the combo draft of one account, saves it, and offers the actions that change it. An action
 * that adds picks first asks whether the draft may change at all, then builds the picks, checks
 * their number and writes the outcome in a single set; the rules themselves are pure functions
 * that return the changed fields. The empty draft has no scope, hydration flag or actions, so
 * setting it leaves those three alone. Once the store exists, startDraft makes the stored draft
 * usable, and signing out clears it and runs the same start again.
 */
import * as v from 'valibot';
import type { ComboValidationIssue } from '@/core/predictions/trading/combos';
import { AnyText, FilledText, maybe, orNull, validItems } from '@/core/schemas';
import { onSignedOut } from '@/core/signOut';
import { createPersonStore } from '@/core/stores/createStore';
import { t } from '@/ui/language';
import {
  type ComboDraft,
  countChanges,
  createPicks,
  EMPTY_COMBO_DRAFT,
  findPick,
  hasExpired,
  mergePicks,
  withExecutionIssues,
  withPicks,
  withValidation,
} from './comboDraft';
import { type ComboDraftPick, type ComboPickInput, createComboDraftPick, sameComboId } from './comboPick';
import { type ComboLegValidation, ValidationIssue } from './legValidation';

export { COMBO_DRAFT_TTL_MS } from './comboDraft';
export {
  type ComboDraftPick,
  type ComboPickInput,
  createComboDraftPick,
  getComboDraftScope,
} from './comboPick';

/**
 * Reasons that leave the picks as they were. A missing scope is reported before a pending
 * execution, and the limit is checked last, once the resulting number of picks is known.
 */
type Refused =
  | { state: 'scope-required' }
  | { state: 'pending'; executionId: string }
  | { state: 'full'; maxLegCount: number };

/**
 * With "already-added" the pick is the one held before, with its old timestamps. With "replaced"
 * it is the new side, carrying the addedAt of the one it ousted.
 */
export type AddPickResult =
  | Refused
  | { state: 'already-added' | 'added'; pick: ComboDraftPick }
  | { state: 'replaced'; pick: ComboDraftPick; replaced: ComboDraftPick };

export type AddPicksResult =
  | Refused
  | { state: 'invalid' }
  | {
      state: 'applied';
      picks: readonly ComboDraftPick[];
      /**
       * A pick that was already held with the same side counts in neither number, so adding only
       * such picks gives "applied" with 0 and 0.
       */
      addedCount: number;
      /** Markets whose other side is now picked. */
      replacedCount: number;
    };

interface ComboDraftActions {
  /** Another account's scope empties the draft. */
  activateScope(scope: string | null, now?: number): void;
  /**
   * Drops the scope too, and does so even while an execution is pending; picks are then refused
   * until a scope is activated.
   */
  clearForLogout(): void;
  /** Drops a draft that is over a day old, unless an execution is pending. */
  reconcile(now?: number): void;
  /** Throws when the pick lacks an id or a title. */
  addPick(input: ComboPickInput, now?: number): AddPickResult;
  /**
   * All or nothing: an empty list, an incomplete pick or two picks of one market give "invalid".
   * Unlike replacePicks, it keeps the picks of other markets and the day already running.
   */
  addPicks(inputs: readonly ComboPickInput[], now?: number): AddPicksResult;
  /** Sets the whole draft at once, and restarts its day. */
  replacePicks(inputs: readonly ComboPickInput[], now?: number): AddPicksResult;
  /**
   * Does nothing while an execution is pending.
   */
  removePick(comboPositionId: string, now?: number): void;
  /**
   * Touches the picks of that market only; the status of the draft as a whole stays. Without a
   * message, the previous one is cleared.
   */
  setPickAvailability(conditionId: string, availability: string, message?: string | null): void;
  applyValidation(result: ComboLegValidation, now?: number): void;
  applyExecutionIssues(issues: readonly ComboValidationIssue[], now?: number): void;
  /**
   * Only puts the status back to "idle" and drops the issues; it asks the backend nothing itself.
   * An empty or frozen draft is left alone.
   */
  beginValidation(): void;
  /**
   * For a check that gave no answer: every pick becomes unknown, while the limit from an earlier
   * answer stays.
   */
  setValidationUnknown(catalogStatus?: string): void;
  /**
   * `stake`: the dollars that were asked for, as decimal text; `price`: what the picks cost together then. Without an id,
   * the draft is free again.
   */
  setPendingExecutionId(
    executionId: string | null,
    linkedAccountId?: string | null,
    stake?: string | null,
    price?: number | null,
  ): void;
  /** Just before a signature of the pending execution's quote is handed over. */
  notePendingSignature(): void;
  setNavigationLockActive(isActive: boolean): void;
  /** While an execution is pending, only `force` clears. */
  clearDraft(force?: boolean): void;
  setHydrated(hasHydrated: boolean): void;
}

interface ComboDraftState extends ComboDraft {
  /** The account that the draft belongs to, from `getComboDraftScope`. */
  scope: string | null;
  /**
   * Not saved, so it starts as false and becomes true in startDraft.
   */
  hasHydrated: boolean;
  actions: ComboDraftActions;
}

const number = orNull(v.number());
const text = orNull(FilledText);
const detail = maybe(v.string());

/** A damaged field costs only itself: a pending execution must not be forgotten. */
const SavedDraft = v.object({
  scope: text,
  picks: v.fallback(
    validItems(
      v.object({
        conditionId: FilledText,
        normalOrderTokenId: FilledText,
        comboPositionId: FilledText,
        side: v.picklist(['YES', 'NO']),
        catalogRevision: FilledText,
        display: v.object({
          marketTitle: FilledText,
          outcomeLabel: FilledText,
          eventTitle: detail,
          imageUrl: detail,
          marketSlug: detail,
          gameId: detail,
          indicativePrice: maybe(v.number()),
        }),
        sourceSurface: AnyText,
        // Nobody knows whether it can still be combined until the backend has been asked.
        availability: v.fallback(v.string(), 'unknown'),
        availabilityMessage: orNull(v.string()),
        addedAt: v.fallback(v.number(), 0),
        updatedAt: v.fallback(v.number(), 0),
      }),
    ),
    [],
  ),
  createdAt: number,
  updatedAt: number,
  expiresAt: number,
  pendingExecutionId: text,
  pendingLinkedAccountId: text,
  pendingStake: text,
  pendingPrice: number,
  pendingIsSigned: v.fallback(v.boolean(), false),
  catalogRevision: text,
  catalogStatus: text,
  validationStatus: v.fallback(v.string(), 'idle'),
  validationIssues: v.fallback(validItems(ValidationIssue), []),
  maxLegCount: number,
});

/** The combo that the signed-in person is putting together for their Polymarket account. */
export const useComboBuilderStore = createPersonStore<ComboDraftState>(
  (set, get) => {
    const refusal = (): Refused | undefined => {
      const { scope, pendingExecutionId: executionId } = get();
      if (!scope) return { state: 'scope-required' };
      return executionId === null ? undefined : { state: 'pending', executionId };
    };
    // Without a known limit every number passes. The limit itself is allowed: with 3, a count of 3
    // passes and 4 is refused.
    const refusalOfCount = (count: number): Refused | undefined => {
      const { maxLegCount } = get();
      return maxLegCount !== null && count > maxLegCount ? { state: 'full', maxLegCount } : undefined;
    };

    const actions: ComboDraftActions = {
      activateScope(scope, now) {
        // Activating the same scope again must keep the picks, so it only drops an expired draft.
        // Everything else falls through to the reset, where an empty scope is stored as null.
        if (scope && scope === get().scope) return actions.reconcile(now);
        set({ ...EMPTY_COMBO_DRAFT, scope: scope || null });
      },
      clearForLogout: () => set({ ...EMPTY_COMBO_DRAFT, scope: null }),
      reconcile(now = Date.now()) {
        if (hasExpired(get(), now)) set(EMPTY_COMBO_DRAFT);
      },

      addPick(input, now = Date.now()) {
        const refused = refusal();
        if (refused) return refused;
        // Must come before the picks are read. Otherwise the new pick would join expired ones and
        // inherit their createdAt, and with it an expiry that has already passed.
        actions.reconcile(now);
        const pick = createComboDraftPick(input, now);
        const { picks } = get();
        const old = findPick(picks, pick);
        if (old && sameComboId(old.comboPositionId, pick.comboPositionId)) {
          return { state: 'already-added', pick: old };
        }
        // The other side of a held market takes its place, so only a new market can exceed the
        // limit.
        const full = old ? undefined : refusalOfCount(picks.length + 1);
        if (full) return full;
        const merged = mergePicks(picks, [pick]);
        set((draft) => withPicks(draft, merged, pick.catalogRevision, now));
        // Looked up again because merging copies a replacing pick to give it the old addedAt; the
        // result should show what is stored.
        const added = findPick(merged, pick) ?? pick;
        return old ? { state: 'replaced', pick: added, replaced: old } : { state: 'added', pick: added };
      },
      addPicks(inputs, now = Date.now()) {
        const refused = refusal();
        if (refused) return refused;
        if (inputs.length === 0) return { state: 'invalid' };
        actions.reconcile(now);
        const added = createPicks(inputs, now);
        if (!added) return { state: 'invalid' };
        const before = get().picks;
        const picks = mergePicks(before, added);
        // Counts the merged list, not the input: with a limit of 3, a draft of a and b still takes
        // the other side of b together with c.
        const full = refusalOfCount(picks.length);
        if (full) return full;
        set((draft) => withPicks(draft, picks, added.at(-1)?.catalogRevision ?? '', now));
        return { state: 'applied', picks, ...countChanges(before, added) };
      },
      replacePicks(inputs, now = Date.now()) {
        const refused = refusal();
        if (refused) return refused;
        const picks = createPicks(inputs, now);
        if (!picks) return { state: 'invalid' };
        const full = refusalOfCount(picks.length);
        if (full) return full;
        const before = get().picks;
        // Without createdAt, withPicks starts the day now. A draft begun at hour 0 and replaced at
        // hour 5 thus ends at hour 29 instead of 24.
        set((draft) =>
          withPicks({ ...draft, createdAt: null }, picks, picks.at(-1)?.catalogRevision ?? '', now),
        );
        return { state: 'applied', picks, ...countChanges(before, picks) };
      },
      removePick(comboPositionId, now = Date.now()) {
        const { picks, pendingExecutionId } = get();
        if (pendingExecutionId !== null) return;
        const rest = picks.filter((pick) => !sameComboId(pick.comboPositionId, comboPositionId));
        // With the last pick gone, the limit and timestamps go too. Otherwise expiresAt is left as
        // it is, so removing a pick does not prolong the draft.
        if (rest.length === 0) set(EMPTY_COMBO_DRAFT);
        else set({ picks: rest, updatedAt: now, validationStatus: 'idle', validationIssues: [] });
      },

      setPickAvailability: (conditionId, availability, availabilityMessage = null) =>
        set(({ picks }) => ({
          picks: picks.map((pick) =>
            sameComboId(pick.conditionId, conditionId)
              ? { ...pick, availability, availabilityMessage, updatedAt: Date.now() }
              : pick,
          ),
        })),
      applyValidation: (result, now = Date.now()) => set((draft) => withValidation(draft, result, now)),
      applyExecutionIssues(issues, now = Date.now()) {
        // An empty list would otherwise set the status to "unknown" with no issue to explain it.
        if (issues.length > 0) set((draft) => withExecutionIssues(draft, issues, now));
      },
      beginValidation() {
        const { picks, pendingExecutionId } = get();
        if (picks.length > 0 && pendingExecutionId === null)
          set({ validationStatus: 'idle', validationIssues: [] });
      },
      setValidationUnknown(catalogStatus = 'unavailable') {
        const availabilityMessage = t(
          'combo.pick.unchecked',
          'Combo eligibility could not be checked. Try again.',
        );
        set(({ picks }) => ({
          picks: picks.map((pick) => ({ ...pick, availability: 'unknown', availabilityMessage })),
          catalogStatus,
          validationStatus: 'unknown',
        }));
      },

      // The account, stake and price are kept only together with an id, so freeing the draft
      // cannot leave those of the last execution behind. The signed flag is reset on every call,
      // so notePendingSignature has to come after this one.
      setPendingExecutionId: (executionId, linkedAccountId = null, stake = null, price = null) =>
        set({
          pendingExecutionId: executionId || null,
          pendingLinkedAccountId: executionId ? linkedAccountId : null,
          pendingStake: executionId ? stake : null,
          pendingPrice: executionId ? price : null,
          pendingIsSigned: false,
          navigationLockActive: Boolean(executionId),
        }),
      notePendingSignature: () => set({ pendingIsSigned: true }),
      setNavigationLockActive: (navigationLockActive) => set({ navigationLockActive }),
      clearDraft(force = false) {
        if (force || get().pendingExecutionId === null) set(EMPTY_COMBO_DRAFT);
      },
      setHydrated: (hasHydrated) => set({ hasHydrated }),
    };
    return { ...EMPTY_COMBO_DRAFT, scope: null, hasHydrated: false, actions };
  },
  {
    name: 'prediction-combo-draft-v2',
    version: 2,
    schema: SavedDraft as v.GenericSchema<unknown, Partial<ComboDraftState>>,
    // Actions are functions and cannot be stored as JSON. The hydration flag and the navigation
    // lock describe the running app, and both begin as false at the next start.
    pick({ actions: _actions, hasHydrated: _hydrated, navigationLockActive: _lock, ...saved }) {
      return saved;
    },
  },
);

/** The stored draft is read while the store is made, so only now can anything be done with it. */
function startDraft(): void {
  const { setHydrated, reconcile, beginValidation } = useComboBuilderStore.getState().actions;
  setHydrated(true);
  // Expiry goes first, so that an expired draft is already empty when the next step looks at it.
  // That step then discards a saved verdict such as "valid", unless an execution is pending.
  reconcile();
  beginValidation();
}
startDraft();

// Frees the draft before any screen is drawn again, so the next person finds it empty and nothing locked.
onSignedOut('combo draft', () => {
  // Clearing first leaves no picks and no pending execution, so the start that follows merely
  // marks the store as hydrated.
  useComboBuilderStore.getState().actions.clearForLogout();
  startDraft();
});
