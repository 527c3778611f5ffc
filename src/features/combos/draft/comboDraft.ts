import type { ComboValidationIssue } from '@/core/predictions/trading/combos';
import { t } from '@/ui/language';
import {
  type ComboDraftPick,
  type ComboPickInput,
  comboIdKey,
  createComboDraftPick,
  sameComboId,
} from './comboPick';
import type { ComboLegValidation } from './legValidation';

/** The rules of the combo draft: each takes a draft and gives what changes in it. */

export const COMBO_DRAFT_TTL_MS = 24 * 60 * 60 * 1000;

export interface ComboDraft {
  /** In the order added; a replaced pick keeps its place. */
  picks: readonly ComboDraftPick[];
  createdAt: number | null;
  updatedAt: number | null;
  expiresAt: number | null;
  /** The request for quote that runs for this draft. Until it has ended, the draft is frozen. */
  pendingExecutionId: string | null;
  /** The linked account that it runs on; null for the managed one. */
  pendingLinkedAccountId: string | null;
  /** What it was asked for, in dollars as decimal text. */
  pendingStake: string | null;
  /** What its picks cost together when its quote was asked for, if that was known. */
  pendingPrice: number | null;
  /** Its quote has been signed: whoever did that waits for its end. */
  pendingIsSigned: boolean;
  catalogRevision: string | null;
  catalogStatus: string | null;
  /** "idle" until a check answers, then what it said, "invalid" or "unknown". */
  validationStatus: string;
  validationIssues: readonly ComboValidationIssue[];
  /** The most picks that the backend takes; null while it has not said. */
  maxLegCount: number | null;
  /** Set while a placement runs or an execution is pending. */
  navigationLockActive: boolean;
}

export const EMPTY_COMBO_DRAFT: ComboDraft = {
  picks: [],
  createdAt: null,
  updatedAt: null,
  expiresAt: null,
  pendingExecutionId: null,
  pendingLinkedAccountId: null,
  pendingStake: null,
  pendingPrice: null,
  pendingIsSigned: false,
  catalogRevision: null,
  catalogStatus: null,
  validationStatus: 'idle',
  validationIssues: [],
  maxLegCount: null,
  navigationLockActive: false,
};

export const hasExpired = ({ expiresAt, pendingExecutionId }: ComboDraft, now: number): boolean =>
  expiresAt !== null && now >= expiresAt && pendingExecutionId === null;

export const findPick = (picks: readonly ComboDraftPick[], { conditionId }: { conditionId: string }) =>
  picks.find((pick) => sameComboId(pick.conditionId, conditionId));

/** The draft with these picks, which nobody has checked yet. */
export function withPicks(
  draft: ComboDraft,
  picks: readonly ComboDraftPick[],
  catalogRevision: string,
  now: number,
): Partial<ComboDraft> {
  const createdAt = draft.createdAt ?? now;
  return {
    picks,
    createdAt,
    updatedAt: now,
    expiresAt: createdAt + COMBO_DRAFT_TTL_MS,
    pendingExecutionId: null,
    pendingLinkedAccountId: null,
    pendingStake: null,
    pendingPrice: null,
    pendingIsSigned: false,
    catalogRevision,
    catalogStatus: 'fresh',
    validationStatus: 'idle',
    validationIssues: [],
  };
}

/** New picks take the places of those of the same markets; the others follow at the end. */
export function mergePicks(
  picks: readonly ComboDraftPick[],
  added: readonly ComboDraftPick[],
): ComboDraftPick[] {
  const kept = picks.map((pick) => {
    const next = findPick(added, pick);
    return next ? { ...next, addedAt: pick.addedAt } : pick;
  });
  return [...kept, ...added.filter((pick) => !findPick(picks, pick))];
}

/** How many of the new picks are of other markets, and how many only change a side. */
export function countChanges(picks: readonly ComboDraftPick[], added: readonly ComboDraftPick[]) {
  const before = added.map((pick) => ({ pick, old: findPick(picks, pick) }));
  return {
    addedCount: before.filter(({ old }) => !old).length,
    replacedCount: before.filter(
      ({ pick, old }) => old && !sameComboId(old.comboPositionId, pick.comboPositionId),
    ).length,
  };
}

/** Nothing when the list is empty, a pick lacks something, or two are of the same market. */
export function createPicks(inputs: readonly ComboPickInput[], now: number): ComboDraftPick[] | undefined {
  try {
    const picks = inputs.map((input) => createComboDraftPick(input, now));
    const markets = new Set(picks.map(({ conditionId }) => comboIdKey(conditionId)));
    return picks.length > 0 && markets.size === picks.length ? picks : undefined;
  } catch {
    return undefined;
  }
}

/** Writes the backend's answer onto the picks. */
export function withValidation(
  draft: ComboDraft,
  result: ComboLegValidation,
  now: number,
): Partial<ComboDraft> {
  const keyOf = (conditionId: string, positionId: string) =>
    `${comboIdKey(conditionId)}:${comboIdKey(positionId)}`;
  const states = new Map(
    result.legs.map(({ conditionId, positionId, state }) => [keyOf(conditionId, positionId), state]),
  );
  const messages = new Map(
    result.issues.flatMap(({ conditionIds, message }) => conditionIds.map((id) => [comboIdKey(id), message])),
  );
  const check = (pick: ComboDraftPick): ComboDraftPick => {
    const availability = states.get(keyOf(pick.conditionId, pick.comboPositionId)) ?? 'unknown';
    const reason =
      availability === 'removed'
        ? t('combo.pick.removed', 'This pick is no longer available for Combos.')
        : t('combo.pick.unconfirmed', 'Combo eligibility could not be confirmed.');
    const availabilityMessage =
      availability === 'eligible' ? null : (messages.get(comboIdKey(pick.conditionId)) ?? reason);
    return { ...pick, availability, availabilityMessage, updatedAt: now };
  };
  return {
    picks: draft.picks.map(check),
    catalogRevision: result.revision,
    catalogStatus: result.catalogStatus,
    validationStatus: result.status,
    validationIssues: result.issues,
    maxLegCount: result.maxLegCount,
    ...(draft.picks.length > 0 && { updatedAt: now }),
  };
}

const INVALIDATING =
  /INVALID|CONFLICT|CORRELAT|DUPLICATE|SAME_CONDITION|MAX_LEG|MIN_LEG|NOT_ELIGIBLE|REMOVED/i;

/** Writes onto the picks why a placement was refused. */
export function withExecutionIssues(
  draft: ComboDraft,
  issues: readonly ComboValidationIssue[],
  now: number,
): Partial<ComboDraft> {
  const isInvalid = issues.some(({ code, resolution }) => resolution || INVALIDATING.test(code));
  const mark = (pick: ComboDraftPick): ComboDraftPick => {
    const issue = issues.find(({ conditionIds }) =>
      conditionIds.some((id) => sameComboId(id, pick.conditionId)),
    );
    if (!issue) return pick;
    const availability = issue.resolution ? 'removed' : 'unknown';
    return { ...pick, availability, availabilityMessage: issue.message, updatedAt: now };
  };
  return {
    picks: draft.picks.map(mark),
    validationStatus: isInvalid ? 'invalid' : 'unknown',
    validationIssues: issues,
    ...(draft.picks.length > 0 && { updatedAt: now }),
  };
}
