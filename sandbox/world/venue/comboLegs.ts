/*
 * Turns combo position ids into market outcomes and judges whether a set of them may form one
 * combo. Ids that match no eligible outcome give no leg, so the caller drops them and passes the
 * original count along. The check gathers every issue before anything is thrown, and a separate
 * step turns a non-empty list into one refusal.
 */
import { Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { comboEligibility } from '../markets/unified.ts';
import { allEvents } from '../markets/world.ts';
import type { ComboLeg } from './heldCombos.ts';

/** Which outcomes can be combined, and what is wrong with those that cannot. */

export const MOST_LEGS = 10;

interface ComboIssue {
  code: string;
  /** The markets concerned; none when it is the whole combo. */
  conditionIds: string[];
  message: string;
  resolution?: 'remove' | 'replace';
}

/** By condition id: markets that the catalogue of combos has dropped. */
const removed = defineState(() => new Set<string>());

export function removeComboLeg(sandbox: Sandbox, conditionId: string): void {
  removed(sandbox).add(conditionId);
}

export const isRemovedLeg = (sandbox: Sandbox, { market }: ComboLeg): boolean =>
  removed(sandbox).has(market.conditionId);

/** Finds the outcome behind a combo position id. */
export function findComboLeg(sandbox: Sandbox, positionId: string): ComboLeg | undefined {
  for (const event of allEvents(sandbox)) {
    for (const market of event.markets) {
      const eligibility = comboEligibility(sandbox, market);
      const outcome =
        eligibility.state === 'eligible' ? eligibility.comboPositionIds.indexOf(positionId) : -1;
      // An id that isn't in this market gives -1 and the search goes on to the next one.
      if (outcome === 0 || outcome === 1) return { market, outcome, positionId };
    }
  }
  return undefined;
}

/** `asked`: how many were named, those that are no legs among them. */
export function issuesOf(sandbox: Sandbox, legs: readonly ComboLeg[], asked = legs.length): ComboIssue[] {
  const issues: ComboIssue[] = [];
  // Three ids of which one is unknown arrive as two legs with `asked` 3: this issue is raised, but
  // not MIN_LEGS, since the limits below count what was named.
  if (asked > legs.length) {
    const message = 'One of the picks cannot be combined.';
    issues.push({ code: 'LEG_NOT_ELIGIBLE', conditionIds: [], message });
  }
  if (asked < 2) {
    issues.push({ code: 'MIN_LEGS', conditionIds: [], message: 'A Combo needs at least two picks.' });
  }
  if (asked > MOST_LEGS) {
    const message = `A Combo takes at most ${MOST_LEGS} picks.`;
    issues.push({ code: 'MAX_LEGS', conditionIds: [], message });
  }
  for (const [index, leg] of legs.entries()) {
    const { conditionId, event } = leg.market;
    if (isRemovedLeg(sandbox, leg)) {
      const message = 'This market has left Combos. Remove the pick.';
      issues.push({ code: 'LEG_REMOVED', conditionIds: [conditionId], message, resolution: 'remove' });
    }
    // Looks only at earlier legs, so a pair is reported once. Naming the same outcome twice
    // clashes too, as both share the event.
    const clashing = legs.slice(0, index).find((other) => other.market.event === event);
    if (clashing) {
      const isGame = event.odds.kind === 'game';
      issues.push({
        code: 'CORRELATED_LEGS',
        conditionIds: [clashing.market.conditionId, conditionId],
        message: `Two picks of the same ${isGame ? 'game' : 'event'} cannot be combined.`,
      });
    }
  }
  return issues;
}

export function refuseIssues(issues: readonly ComboIssue[]): void {
  if (issues.length === 0) return;
  // The first issue supplies the message, so the order of the checks above decides what is read
  // first; the details carry them all.
  throw new Refusal(422, 'COMBO_INVALID', issues[0]?.message ?? '', { issues });
}
