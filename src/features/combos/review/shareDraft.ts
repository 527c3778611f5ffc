import type { ComboShareInput } from '@/features/share/cards/comboCard';
import { type ComboDraftPick, readPickQuestion } from '../draft/comboPick';
import type { ComboGame } from '../markets/comboMarkets';
import { type ComboLeg, withComboLegPrice } from '../markets/comboQuote';
import { formatComboTicketTitle } from '../ticket/ComboTicket';
import { type ComboShareLeg, createComboShareLegs, normalizeShareText } from './comboShareLegs';
import { formatExactUsd } from './comboTexts';
import type { ReviewFigures } from './reviewFigures';

/** The ticket as it stands, for a picture. `prices` are those of the picks, in their order. */
export function describeSharedDraft(
  picks: readonly ComboDraftPick[],
  prices: readonly unknown[],
  stake: string,
  { toWin, odds }: ReviewFigures,
): ComboShareInput {
  const legs = picks.map((pick, index) => withComboLegPrice(toLeg(pick), prices[index]));
  return {
    title: formatComboTicketTitle(picks.length),
    legs: createComboShareLegs(legs, new Map(picks.map((pick) => [pick.conditionId, toGame(pick)]))).map(
      withoutRepetition,
    ),
    stake: stake && formatExactUsd(stake),
    estimatedReturn: toWin,
    odds,
  };
}

/** Below its own question, a plain answer says all. "No: Rain in Oslo" would have no room for more. */
function withoutRepetition(leg: ComboShareLeg): ComboShareLeg {
  const statement = normalizeShareText(leg.eventLabel).replace(/^will /, '');
  if (!statement || !normalizeShareText(leg.outcomeLabel).endsWith(statement)) return leg;
  const answer = leg.side === 'YES' ? 'Yes' : 'No';
  return { ...leg, label: answer, outcomeLabel: answer };
}

function toLeg({ conditionId, side, display }: ComboDraftPick): ComboLeg {
  const picked = { label: readPickQuestion(display) ? undefined : display.outcomeLabel };
  const market = { conditionId, title: display.marketTitle, imageUrl: display.imageUrl };
  return { market: { ...market, outcomes: { yes: picked, no: picked } }, side };
}

const toGame = ({ display }: ComboDraftPick): ComboGame => ({
  title: display.eventTitle || display.marketTitle,
  legs: {},
});
