import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatUsd, MISSING } from '@/core/figures';
import { sayOutcome, splitAnswer } from '@/core/markets/texts/outcomeTexts';
import { formatShortDate } from '@/core/positions/positionTexts';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import type { Translate } from '@/ui/language';
import { getPaysIfWin, getPositionEndTime, getPositionSettlement } from '../scoreboard/positionGroups';

/**
 * How somebody's call stands. "settled": nobody won, and each side is paid a part, such as 50¢ a share. "decided": it is
 * over, and what it pays is not known.
 */
export type CallState = 'open' | 'awaiting' | 'won' | 'lost' | 'settled' | 'decided';

const isPaidInPart = ({ isCombo, comboStatus, curPrice = 0 }: PredictionPosition) =>
  isCombo ? comboStatus === 'RESOLVED_PARTIAL' : curPrice > 0.01 && curPrice < 0.99;

export function getCallState(position: PredictionPosition): CallState {
  const { status, curPrice, valueUnavailable } = position;
  if (status === 'open') return 'open';
  // A closed market has no result until the price is one.
  if (status === 'pending_redemption' && curPrice !== 0 && curPrice !== 1) return 'awaiting';
  if (valueUnavailable) return 'decided';
  return isPaidInPart(position) ? 'settled' : (getPositionSettlement(position) ?? 'open');
}

/** The one sentence about a call: "Pays $25.00 if Yes", "Won $25.00", "Lost $10.00". */
export function getCallHeadline(position: PredictionPosition, hidden: boolean, t: Translate): string {
  const { potentialPayout, stake, costUnavailable } = position;
  const outcome = sayOutcome(position.outcomeLabel, t);
  const money = (dollars: number) => (hidden ? HIDDEN : formatUsd(dollars));
  switch (getCallState(position)) {
    case 'won':
      return t('positions.call.wonAmount', 'Won {{amount}}', { amount: money(potentialPayout) });
    case 'lost':
      if (costUnavailable) return t('positions.call.lost', 'Lost');
      return t('positions.call.lostAmount', 'Lost {{amount}}', { amount: money(stake) });
    case 'settled':
      return t('hip4.result.settled', 'Settled');
    case 'decided':
      return t('positions.call.decided', 'Decided');
  }
  const pays = getPaysIfWin(position);
  if (pays === undefined) return outcome;
  const { answer, about } = splitAnswer(position.outcomeLabel);
  // "If Lakers · No" would read as if they had to win.
  return about === undefined
    ? t('positions.call.pays', 'Pays {{amount}} if {{outcome}}', { amount: money(pays), outcome })
    : t('positions.call.paysAnswer', 'Pays {{amount}} if the answer to “{{about}}” is {{answer}}', {
        amount: money(pays),
        about,
        answer: sayOutcome(answer, t),
      });
}

/** Where to collect what a linked account has won; none for a position that is collected here or pays nothing. */
export function getCollectThere(position: PredictionPosition, t: Translate): string | undefined {
  const { redeemable, predictionAccount } = position;
  if (predictionAccount?.kind !== 'linked' || !redeemable || getCallState(position) === 'lost')
    return undefined;
  return t(
    'upOrDown.result.collectThere',
    'This linked account collects its winnings on Polymarket’s own site.',
  );
}

export function getCallEnd(
  position: PredictionPosition,
  now: number,
  t: Translate,
): { ends: string; ended: boolean } {
  const endTime = getPositionEndTime(position);
  const isOver = position.status !== 'open';
  const isPast = endTime !== undefined && endTime <= now;
  // The end date of a market that was decided before it is still to come.
  const ends =
    isOver && endTime !== undefined && !isPast
      ? t('positions.facts.early', 'Early')
      : formatShortDate(endTime);
  return { ends: ends ?? MISSING, ended: isOver || isPast };
}
