import { formatChance, formatMarketPrice } from '@/core/figures';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { formatBinaryChances, formatMove } from '@/core/markets/texts/priceTexts';
import { formatEtDateTime } from '@/core/markets/texts/timeTexts';
import type { MarketResolution } from '@/core/predictions/discovery/marketDetail';
import { t } from '@/ui/language';
import type { PredictionDetail } from '../../model/usePredictionDetail';
import type { ResolutionSummary } from '../../summaries/resolutionSummary';
import type { MarketPriceHeroProps } from './MarketPriceHero';

export interface MarketResult extends ResolutionSummary {
  /** The outcome that the result names; none before one does. */
  outcome?: ParsedOutcome;
}

type Reading = Pick<
  PredictionDetail,
  'outcomes' | 'contenders' | 'yesOutcome' | 'leadingOutcome' | 'priceChanges' | 'noTrading' | 'negRisk'
>;

/** "Yes" names the row of its market, a team's name that team. "No" among several rows names nobody. */
function findNamedOutcome(outcomes: readonly ParsedOutcome[], lead: MarketResolution | undefined) {
  const answer = lead?.status === 'resolved' ? lead.finalOutcome : lead?.proposedOutcome;
  if (!lead || !answer) return undefined;
  const rows = outcomes.filter(({ conditionId }) => conditionId === lead.conditionId);
  const named = rows.find(({ label }) => label.toLowerCase() === answer.toLowerCase());
  return named ?? (answer === 'Yes' && rows.length === 1 ? rows[0] : undefined);
}

/**
 * What the page may say of the result. That one of several answers is being ruled out is no result of the event, nor is
 * that one comes true early while others, which it does not rule out, trade on.
 */
export function readMarketResult(
  summary: ResolutionSummary,
  { outcomes, contenders, yesOutcome, noTrading, negRisk }: Reading,
): MarketResult {
  const { phase, lead } = summary;
  const outcome = findNamedOutcome(outcomes, lead);
  if (yesOutcome || !lead) return { ...summary, outcome };
  const isOneOfMany = !negRisk && contenders.some(({ conditionId }) => conditionId !== lead.conditionId);
  if (phase === 'resolving' && !noTrading && (!outcome || isOneOfMany)) {
    return { phase: 'open', disputed: false };
  }
  return outcome ? { ...summary, outcome } : { ...summary, lead: undefined };
}

/** A decided market prices its winner at a dollar. Any lower leader is only the last favourite. */
const WINNING_PRICE = 0.999;

/** The page's headline figure; none when there is nothing true to say. */
export function buildPriceHero(
  { phase, lead, disputed, outcome }: MarketResult,
  { yesOutcome, leadingOutcome: leader, priceChanges }: Reading,
): MarketPriceHeroProps | undefined {
  if (phase === 'resolved') {
    const answer = yesOutcome && lead?.finalOutcome;
    // Decided for neither side, as "50-50": each share pays half a dollar, and nobody has won.
    if (answer && !/^(yes|no)$/i.test(answer)) return undefined;
    const named = answer || outcome?.label;
    const label = named ?? (leader && leader.probability >= WINNING_PRICE ? leader.label : undefined);
    return label
      ? {
          overline: t('market.result.winner', 'Winner'),
          value: formatMarketPrice(1),
          label: sayOutcome(label, t),
        }
      : undefined;
  }
  if (phase === 'resolving') {
    const told = { time: formatEtDateTime(lead?.updatedAt) ?? '' };
    const news = disputed
      ? t('market.result.disputedAt', 'Result disputed {{time}}', told)
      : t('market.result.proposedAt', 'Result proposed {{time}}', told);
    const shown = outcome ?? leader;
    const label = yesOutcome ? lead?.proposedOutcome : shown?.label;
    return {
      overline: lead ? news.trim() : t('scoreboard.awaitingResult', 'Awaiting result'),
      value: formatMarketPrice(shown?.probability),
      label: label ? sayOutcome(label, t) : undefined,
    };
  }
  const shown = yesOutcome ?? leader;
  if (!shown) return undefined;
  const change = priceChanges.get(shown.id ?? '');
  const move = change == null ? undefined : formatMove(Math.round(change * 100));
  const { probability, label } = shown;
  return yesOutcome
    ? {
        value: formatBinaryChances(probability).yes,
        label: t('market.result.chanceOfYes', 'chance of Yes'),
        move,
        binaryYes: probability,
      }
    : {
        overline: t('hip4.outcome.leading', 'Most likely'),
        value: formatChance(probability),
        label: sayOutcome(label, t),
        move,
      };
}

/** "Maren Oduya: Yes · other 3: No", where one answer rules the others out. */
export function describeProposal(
  { lead, outcome }: MarketResult,
  outcomeCount: number,
  isExclusive: boolean,
): string | undefined {
  const answer = lead?.proposedOutcome ?? undefined;
  if (!answer || !outcome || outcome.label.toLowerCase() === answer.toLowerCase()) {
    return answer && sayOutcome(answer, t);
  }
  return isExclusive
    ? t('market.result.onlyWinner', '{{outcome}}: Yes · other {{others}}: No', {
        outcome: outcome.label,
        others: outcomeCount - 1,
      })
    : t('market.result.oneWinner', '{{outcome}}: Yes', { outcome: outcome.label });
}
