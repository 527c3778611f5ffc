import type { ComboEligibility } from '@/core/predictions/unifiedRecords';
import { isRecord, type UnknownRecord } from '@/core/records';

export type ComboSide = 'YES' | 'NO';
type EligibleCombo = Extract<ComboEligibility, { state: 'eligible' }>;

/**
 * Whether a market can be a leg of a combo, from the market or from its record alone. A record of any other
 * shape counts as none.
 */
export function getComboEligibility(value: unknown): ComboEligibility | undefined {
  if (!isRecord(value)) return undefined;
  const record = isRecord(value.comboEligibility) ? value.comboEligibility : value;
  return isComboEligibility(record) ? record : undefined;
}

export function getEligibleCombo(value: unknown): EligibleCombo | undefined {
  const eligibility = getComboEligibility(value);
  return eligibility?.state === 'eligible' ? eligibility : undefined;
}

export function isComboEligible(value: unknown): boolean {
  return getEligibleCombo(value) !== undefined;
}

/** How many of the markets, or of their records, can be legs of a combo. */
export const countEligibleComboMarkets = (values: readonly unknown[]): number =>
  values.filter(isComboEligible).length;

/** Only the first two outcomes of a market have combo positions. */
export function getEligibleComboPositionId(value: unknown, outcomeIndex: number): string | undefined {
  return getEligibleCombo(value)?.comboPositionIds[outcomeIndex];
}

export function getEligibleComboSide(value: unknown, outcomeIndex: number): ComboSide | undefined {
  if (getEligibleComboPositionId(value, outcomeIndex) === undefined) return undefined;
  return outcomeIndex === 0 ? 'YES' : 'NO';
}

function isComboEligibility(record: UnknownRecord): record is UnknownRecord & ComboEligibility {
  const { state, catalogStatus, comboPositionIds } = record;
  const isChecked = typeof record.revision === 'string' && typeof record.checkedAt === 'string';
  switch (state) {
    case 'eligible':
      return (
        isChecked &&
        (catalogStatus === 'fresh' || catalogStatus === 'stale') &&
        Array.isArray(comboPositionIds) &&
        comboPositionIds.length === 2 &&
        comboPositionIds.every((id) => typeof id === 'string' && id.trim() !== '')
      );
    case 'ineligible':
      return isChecked && catalogStatus === 'fresh';
    case 'unknown':
      return catalogStatus === 'stale' || catalogStatus === 'warming' || catalogStatus === 'unavailable';
    default:
      return false;
  }
}
