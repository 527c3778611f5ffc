import { HIDDEN } from '@/core/assets/formatters/hidden';
import { formatSignedPercent, formatSignedUsd, MISSING } from '@/core/figures';
import type { PnlTone } from '@/frame/docks/globalDock';
import type { PositionActions } from '../actions/positionActions';
import { getDockPnlTone } from '../positionPnl';

export interface ShownFigures {
  value: string;
  pnl: string;
  pnlPercent: string | undefined;
  pnlTone: PnlTone;
}

/** What a position is worth and has gained, as texts. What is not known is "—", and hidden balances stay hidden. */
export function getShownFigures(
  { displayEvidence, valueDisplay }: Pick<PositionActions, 'displayEvidence' | 'valueDisplay'>,
  hidden: boolean,
): ShownFigures {
  const { value, pnl, pnlPercent } = displayEvidence;
  const show = (amount: number | undefined, text: string) =>
    amount === undefined ? MISSING : hidden ? HIDDEN : text;
  return {
    value: show(value, valueDisplay),
    pnl: show(pnl, formatSignedUsd(pnl)),
    pnlPercent: formatSignedPercent(pnlPercent),
    pnlTone: getDockPnlTone(pnl ?? 0),
  };
}
