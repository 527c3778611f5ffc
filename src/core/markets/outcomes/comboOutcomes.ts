// Apart from `comboEligibility.ts`, which loads with the first card.
import { isRecord, parseJson } from '@/core/records';
import { withTokenIds } from '../tokenIds';
import {
  type ComboSide,
  getEligibleCombo,
  getEligibleComboPositionId,
  getEligibleComboSide,
} from './comboEligibility';
import type { ParsedOutcome } from './marketOutcomes';

/** One side of a market as combos name it. */
interface ComboOutcomeIdentity {
  positionId: string;
  side: ComboSide;
}

/** Null when combos don't take the outcome, or its opposite. */
export function resolveComboOutcomeIdentity(
  outcome: ParsedOutcome | null | undefined,
  opposite = false,
): ComboOutcomeIdentity | null {
  const positionId = opposite ? outcome?.comboOppositePositionId : outcome?.comboPositionId;
  const side = opposite ? outcome?.comboOppositeSide : outcome?.comboSide;
  return positionId && side ? { positionId, side } : null;
}

/** The combo position of the outcome that this token is traded by. */
export const getComboPositionIdForOrdinaryToken = (market: unknown, tokenId?: string): string | undefined =>
  getEligibleComboPositionId(ownCombo(market), outcomeIndexOf(market, tokenId));

export const getComboSideForOrdinaryToken = (market: unknown, tokenId?: string): ComboSide | undefined =>
  getEligibleComboSide(ownCombo(market), outcomeIndexOf(market, tokenId));

const ownCombo = (market: unknown) =>
  isRecord(market) && isRecord(market.comboEligibility)
    ? getEligibleCombo(market.comboEligibility)
    : undefined;

const outcomeIndexOf = (market: unknown, tokenId: string | undefined): number =>
  isRecord(market) && tokenId ? readTokenIds(withTokenIds(market).clobTokenIds).indexOf(tokenId) : -1;

/** Some sources send them as a list, some as its JSON, some with commas between them. */
function readTokenIds(value: unknown): string[] {
  const list = typeof value === 'string' ? parseJson(value) : value;
  if (Array.isArray(list)) return list.map(String);
  if (typeof value !== 'string') return [];
  return value
    .split(',')
    .map((id) => id.trim())
    .filter(Boolean);
}
