import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { ComboValidationIssue } from '@/core/predictions/trading/combos';
import { t } from '@/ui/language';
import { type ComboDraftPick, readPickQuestion } from '../draft/comboPick';
import { QUOTING_STATUSES, SIGNABLE_STATUSES } from '../execution/comboExecution';
import type { ComboPhase } from '../execution/placementStore';
import type { ComboTicketLeg } from '../ticket/ComboTicketRow';
import { formatCents } from './comboTexts';

interface PickActions {
  removePick?: (comboPositionId: string) => void;
  replacePick?: (pick: ComboDraftPick) => void;
}

export function toReviewLeg(pick: ComboDraftPick, price: unknown, actions: PickActions): ComboTicketLeg {
  const { conditionId, comboPositionId, display, availability, availabilityMessage } = pick;
  const { removePick, replacePick } = actions;
  const question = readPickQuestion(display);
  const needsSide = question || ['YES', 'NO'].includes(display.outcomeLabel.trim().toUpperCase());
  return {
    key: `${conditionId}:${comboPositionId}`,
    outcome: question ?? sayOutcome(display.outcomeLabel, t),
    event: display.eventTitle || display.marketTitle,
    price: formatCents(price),
    imageUrl: display.imageUrl,
    issue:
      availability === 'eligible'
        ? undefined
        : availabilityMessage || t('combo.pick.invalid', 'This pick could not be validated.'),
    sideLabel: needsSide ? sayOutcome(pick.side, t).toUpperCase() : undefined,
    onReplace: replacePick && (() => replacePick(pick)),
    onRemove: removePick && (() => removePick(comboPositionId)),
  };
}

/** What stands against the combo as a whole. What concerns one pick is said beside it, and the last error by itself. */
export function getComboNotices(
  issues: readonly ComboValidationIssue[],
  picks: readonly ComboDraftPick[],
  lastError: string | null = null,
): string[] {
  const marked = picks.filter(({ availability }) => availability !== 'eligible');
  const said = new Set([lastError, ...marked.map(({ availabilityMessage }) => availabilityMessage)]);
  return [...new Set(issues.map(({ message }) => message))].filter((message) => !said.has(message));
}

export const isBeingSigned = (phase: string): boolean => phase === 'signing' || phase === 'submitting';

/** While a quote can be signed, its time is counted down here. Afterwards a press signs the next one, on the terms on screen. */
export const sayQuoteLapsed = (): string =>
  t('combo.status.lapsed', 'This quote has ended. You get the next one if it pays at least this much.');

const sayPlacing = () => t('combo.status.placing', 'Your combo is being placed.');

/** The line under the stake: what the next press does, or what is happening. */
export function getReviewStatus({
  status,
  phase = 'idle',
  stake,
  validationStatus,
  picks,
}: {
  /** Of the pending execution. */
  status: string | undefined;
  phase?: ComboPhase;
  stake: string;
  validationStatus: string;
  picks: readonly Pick<ComboDraftPick, 'availability'>[];
}): string {
  if (status === undefined) {
    const marked = picks.filter(({ availability }) => availability !== 'eligible');
    if (marked.length > 0) {
      // Nothing is wrong with them: nobody could be asked.
      const areUnchecked =
        validationStatus === 'unknown' && marked.every(({ availability }) => availability === 'unknown');
      return areUnchecked
        ? t('combo.pick.unchecked', 'Combo eligibility could not be checked. Try again.')
        : t('combo.status.fix', 'Replace or remove the marked picks to go on.');
    }
    if (validationStatus === 'invalid') return t('combo.status.clash', 'Change your picks to go on.');
    if (validationStatus === 'idle') return t('combo.status.checkingPicks', 'Checking your picks…');
    return stake === ''
      ? t('combo.status.enterStake', 'Live estimate. Enter a stake to get your exact quote.')
      : t('combo.status.estimate', 'Live estimate. You see the exact quote before you sign.');
  }
  if (QUOTING_STATUSES.has(status)) return t('combo.status.quoting', 'Getting your exact quote…');
  if (SIGNABLE_STATUSES.has(status)) return isBeingSigned(phase) ? sayPlacing() : sayQuoteLapsed();
  if (status === 'quote_expired') return t('combo.status.expired', 'The quote has run out. Get a fresh one.');
  if (status === 'acceptance_unknown') {
    return t('combo.status.unknown', 'Checking whether your combo was placed. Nothing is signed twice.');
  }
  return sayPlacing();
}
