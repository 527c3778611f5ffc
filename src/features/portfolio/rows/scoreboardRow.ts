import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatPriceCentsWhole, formatSignedUsd, formatUsd, MISSING } from '@/core/figures';
import { formatShortDate } from '@/core/positions/positionTexts';
import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';
import { getPositionPresentation, isComboPaying } from '@/core/positions/presentation';
import { sayComboIsPaying } from '@/features/positions/actions/comboActions';
import { type CallState, getCallState } from '@/features/positions/rows/callTexts';
import {
  getPaysIfWin,
  getPositionEndTime,
  type ScoreboardGroup,
} from '@/features/positions/scoreboard/positionGroups';
import type { Translate } from '@/ui/language';

/** All that a row of the scoreboard says of its position. */
export interface ScoreboardRowModel {
  state: CallState;
  /** "84¢ · pays $50.00 · Jan 5". */
  detail: string;
  value: string;
  /** Missing while the gain is not known. */
  result?: string;
  /** Gives the result its colour, also while it is masked. */
  pnl?: number;
  /** While the position is about to be decided. In milliseconds. */
  countsDownTo?: number;
}

export interface ScoreboardRowInput {
  position: PredictionPosition;
  group: ScoreboardGroup['key'];
  livePrice: number | null;
  isBalanceHidden: boolean;
}

export function getScoreboardRow(
  { position, group, livePrice, isBalanceHidden }: ScoreboardRowInput,
  t: Translate,
): ScoreboardRowModel {
  const state = getCallState(position);
  const { price, value, pnl } = getPositionPresentation(position, livePrice);
  const mask = (text: string) => (isBalanceHidden ? HIDDEN : text);
  const endTime = getPositionEndTime(position);
  const pays = getPaysIfWin(position);
  const isRunning = state === 'open';
  const details = [
    // What a combo's shares cost says nothing to anybody.
    isRunning && !position.isCombo && price !== undefined && formatPriceCentsWhole(price),
    isRunning &&
      pays !== undefined &&
      t('portfolio.row.pays', 'pays {{amount}}', { amount: mask(formatUsd(pays)) }),
    isRunning && group === 'live' && formatShortDate(endTime),
    state === 'lost' && t('portfolio.row.lost', 'Lost'),
    state === 'settled' && t('hip4.result.settled', 'Settled'),
    state === 'decided' && t('portfolio.row.decided', 'Decided'),
    isComboPaying(position.comboStatus) && sayComboIsPaying(t),
  ];
  return {
    state,
    detail: details.filter((part) => part).join(' · '),
    value: value === undefined ? MISSING : mask(formatUsd(value)),
    result: pnl === undefined ? undefined : mask(formatSignedUsd(pnl)),
    pnl,
    // From its end on, a market waits for its result.
    countsDownTo: state === 'awaiting' ? 0 : group === 'resolving' ? endTime : undefined,
  };
}

/** What was picked: "Yes", "Lions". */
export const getLegLabel = ({ side, outcome }: ComboPositionLeg): string | undefined => side || outcome;
