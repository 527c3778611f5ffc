import * as v from 'valibot';
import { isTechnicalFailure } from '@/core/errorMessage';
import type { ComboValidationIssue } from '@/core/predictions/trading/combos';
import { isRecord, type UnknownRecord } from '@/core/records';
import { t } from '@/ui/language';
import { ValidationIssue } from './legValidation';

export type { ComboValidationIssue } from '@/core/predictions/trading/combos';

/** What can be said of a combo's stake and errors without knowing the screen. */

export function validateComboStake(stake: number | string): { valid: boolean; reason: string | null } {
  const dollars = Number(stake);
  if (!Number.isFinite(dollars) || dollars <= 0) {
    return { valid: false, reason: t('combo.stake.missing', 'Enter a stake.') };
  }
  if (dollars < 1) {
    return { valid: false, reason: t('combo.stake.tooSmall', 'Minimum Combo stake is $1.') };
  }
  return { valid: true, reason: null };
}

export interface ComboReviewState {
  isOpen: boolean;
  /** There is a trading account to place it from. */
  accountReady: boolean;
  /** The picks have passed the backend's check. */
  draftValid: boolean;
  stakeValid: boolean;
  /** The pending execution can no longer be changed. */
  executionLocked: boolean;
  executionBusy: boolean;
  hasPersistedExecution: boolean;
  /** The pending execution offers a quote that a press can sign, or renew. */
  actionableQuoteSafe: boolean;
  phaseIdle: boolean;
}

export function canSubmitComboReview(state: ComboReviewState): boolean {
  const { actionableQuoteSafe } = state;
  return (
    state.isOpen &&
    state.accountReady &&
    state.stakeValid &&
    state.phaseIdle &&
    (actionableQuoteSafe || state.draftValid) &&
    !state.executionLocked &&
    !state.executionBusy &&
    (!state.hasPersistedExecution || actionableQuoteSafe)
  );
}

// Failures come from two clients and are nested in many ways. Their readers never throw.

const CODE_DEPTH = 4;
const ISSUE_DEPTH = 5;
const TEXT_DEPTH = 4;

/** The outermost code wins. */
function findCode(value: unknown, depth = 0): string | undefined {
  if (depth > CODE_DEPTH || !isRecord(value)) return undefined;
  if (typeof value.code === 'string') return value.code;
  for (const name of ['error', 'response', 'data', 'body', 'cause']) {
    const code = findCode(value[name], depth + 1);
    if (code !== undefined) return code;
  }
  return undefined;
}

export const isComboPlatformCredsMissing = (error: unknown): boolean =>
  findCode(error) === 'PLATFORM_CREDS_MISSING';

/** What the backend has against the combo or single picks, each thing once. */
export function getComboValidationIssues(error: unknown): ComboValidationIssue[] {
  const seen = new Set<unknown>();
  const found = new Map<string, ComboValidationIssue>();

  function search(value: unknown, depth: number): void {
    if (depth > ISSUE_DEPTH || typeof value !== 'object' || value === null || seen.has(value)) return;
    seen.add(value);
    if (Array.isArray(value)) {
      for (const item of value) keep(item);
      return;
    }
    const record = value as UnknownRecord;
    if (Array.isArray(record.issues)) search(record.issues, depth + 1);
    for (const name of ['details', 'responseBody', 'response', 'data', 'body', 'error', 'cause']) {
      search(record[name], depth + 1);
    }
  }
  function keep(item: unknown): void {
    const read = v.safeParse(ValidationIssue, item);
    if (!read.success) return;
    const { code, conditionIds, message } = read.output;
    const key = JSON.stringify([code, conditionIds.join(','), message]);
    if (!found.has(key)) found.set(key, read.output);
  }

  search(error, 0);
  return [...found.values()];
}

/** All that the error says in words. Codes are for machines. */
function collectText(value: unknown, depth = 0): string {
  if (depth > TEXT_DEPTH || value === null || value === undefined) return '';
  if (['string', 'number', 'boolean'].includes(typeof value)) return String(value);
  const inner = (part: unknown) => collectText(part, depth + 1);
  if (value instanceof Error) return joined([value.message, inner(value.cause)]);
  if (!isRecord(value)) return '';
  return joined([
    ...[value.message, value.reason].filter((part) => typeof part === 'string'),
    ...['error', 'response', 'data', 'body', 'details', 'cause'].map((name) => inner(value[name])),
  ]);
}

const joined = (texts: readonly string[]): string => texts.filter(Boolean).join(' ');

/** One text for the person; `fallback` when the error says nothing of use. */
export function getComboDisplayError(error: unknown, fallback: string): string {
  const code = findCode(error);
  switch (code) {
    case 'PLATFORM_CREDS_MISSING':
      return t('combo.error.auth', 'Approve Polymarket auth to refresh live RFQ.');
    case 'COMBOS_DISABLED':
      return t('combo.error.disabled', 'Combos are temporarily unavailable.');
    case 'DUPLICATE_REQUEST':
      return t('combo.error.duplicate', 'Combo quote is still being prepared. Try again in a moment.');
  }
  const [issue] = getComboValidationIssues(error);
  if (issue) return issue.message;
  if (code === 'UPSTREAM_ERROR' || isTechnicalFailure(error)) return fallback;
  return collectText(error).trim() || fallback;
}
