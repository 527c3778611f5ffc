import { isYesNoName } from '@/core/markets/outcomes/marketOutcomes';
import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';
import type { PositionPresentation } from '@/core/positions/presentation';
import type { Translate } from '@/core/translate';
import type { ComboShareInput } from '@/features/share/cards/comboCard';
import type { PositionShareInput } from '@/features/share/cards/positionCard';
import type { ShareCardLeg } from '@/features/share/cards/shareCard';
import type { ShareRoute } from '@/frame/routes/shareRoutes';
import { getCallState } from '../rows/callTexts';
import { formatComboShareCurrency, formatComboShareMultiplier, getComboLegSharePrice } from './comboActions';

/** Up to this many dollars, a settled position was lost. */
const DUST = 0.01;

/** A position's figures, all of them known: a card that says less would say something else. */
type KnownFigures = Required<Pick<PositionPresentation, 'size' | 'cost' | 'value'>> & PositionPresentation;

export function hasShareableFigures(figures: PositionPresentation): figures is KnownFigures {
  return figures.size !== undefined && figures.cost !== undefined && figures.value !== undefined;
}

export function createPositionCard(position: PredictionPosition, figures: KnownFigures): PositionShareInput {
  const { question, outcomeLabel, icon, avgPrice = Number.NaN } = position;
  const { size, cost, value, pnl = value - cost, pnlPercent = 0 } = figures;
  // A market that has closed without a result can still end either way.
  const state = getCallState(position);
  const isResolved = !['open', 'awaiting'].includes(state);
  return {
    question,
    outcome: outcomeLabel,
    icon,
    shares: size,
    avgPrice,
    invested: cost,
    value,
    pnl,
    pnlPercent,
    isResolved,
    // Where nobody won, the gain decides.
    isWin: isResolved && state !== 'settled' ? value > DUST : undefined,
    ...nameMarket(position),
  };
}

/** Only Polymarket's markets are known by a token and a slug. */
function nameMarket(position: PredictionPosition): Partial<PositionShareInput> {
  const { platform, tokenId, sportsGameId, eventSlug, conditionId, hip4OutcomeId } = position;
  if (platform === 'hyperliquid') {
    const eventId = eventSlug || position.slug;
    return { route: eventId ? { type: 'hip4', eventId, outcomeId: hip4OutcomeId } : undefined };
  }
  const slug = eventSlug || position.slug || conditionId;
  const route: ShareRoute | undefined = slug ? { type: 'prediction', slug } : undefined;
  return { tokenId, sportsGameId, eventSlug, slug, route };
}

export function createComboCard(position: PredictionPosition, t: Translate): ComboShareInput {
  const stake = formatComboShareCurrency(position.stake);
  const value = position.valueUnavailable ? undefined : formatComboShareCurrency(position.potentialPayout);
  const estimatedReturn = formatComboShareCurrency(position.comboPotentialPayout) ?? value;
  return {
    title: position.question,
    legs: (position.comboLegs ?? []).map((leg) => createLeg(leg, t)),
    stake,
    estimatedReturn,
    estimatedReturnLabel: t('prediction.positionRow.metrics.payout', 'Payout'),
    payoffLabel:
      stake && value && estimatedReturn
        ? t('prediction.positionRow.comboShare.summaryWithPayout', '{{cost}} in, worth {{value}} now', {
            cost: stake,
            value,
          })
        : undefined,
    odds: formatComboShareMultiplier(position.comboEntryMultiplier),
  };
}

function createLeg(leg: ComboPositionLeg, t: Translate): ShareCardLeg {
  const { outcome, side, eventTitle, meta, icon } = leg;
  const pick = leg.pick ?? outcome;
  const question = leg.marketTitle ?? leg.title;
  return {
    label: pick,
    side: side ?? outcome,
    price: getComboLegSharePrice(leg, t),
    // "No" is no answer to "Who will win?", only to the market's own question.
    eventLabel: isYesNoName(pick) ? (question ?? eventTitle) : (eventTitle ?? question),
    outcomeLabel: pick,
    meta,
    iconUrl: icon,
  };
}
