import { formatChance, formatPriceCents } from '@/core/figures';
import { isOpenForTrading } from '@/core/markets/outcomes/eventOutcomes';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { findOutcomeMarket, getOutcomeDisplayLabel, sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { UnifiedMarket } from '@/core/predictions/unifiedRecords';
import type { Translate } from '@/ui/language';
import type { OutcomeRailItem } from './outcomes/MarketOutcomeRail';

/** "positive" for Yes and Up, "negative" for No and Down; none for an outcome with a name of its own. */
export function sideOf({ label }: Pick<ParsedOutcome, 'label'>): 'positive' | 'negative' | undefined {
  const name = label.trim().toLowerCase();
  if (name === 'yes' || name === 'up') return 'positive';
  return name === 'no' || name === 'down' ? 'negative' : undefined;
}

/** Yes always stands left of No, however likely it is: people press by habit. */
export function inReadingOrder<Outcome extends Pick<ParsedOutcome, 'label'>>(outcomes: Outcome[]): Outcome[] {
  const [first, second] = outcomes;
  const isReversed = outcomes.length === 2 && first && second && sideOf(first) === 'negative';
  return isReversed && sideOf(second) === 'positive' ? [second, first] : outcomes;
}

interface OutcomeItemsInput {
  outcomes: readonly ParsedOutcome[];
  markets: readonly UnifiedMarket[];
  changes: ReadonlyMap<string, number | null>;
  /** Tokens whose markets were decided since the event was loaded. */
  decided?: ReadonlySet<string>;
  onOutcomePress?: (outcome: ParsedOutcome) => void;
  /** Opens the market, where outcomes cannot be bought from the card. */
  onDetails?: () => void;
  colorOf?: (outcome: ParsedOutcome, index: number) => string | undefined;
  t: Translate;
}

/** What the card's buttons show, say and do. */
export function buildOutcomeItems({
  outcomes,
  markets,
  changes,
  decided,
  onOutcomePress,
  onDetails,
  colorOf,
  t,
}: OutcomeItemsInput): OutcomeRailItem[] {
  return outcomes.map((outcome, index) => {
    const market = findOutcomeMarket(markets, outcome);
    const isOpen = !market || isOpenForTrading(market);
    const canTrade =
      isOpen && Boolean(onOutcomePress && outcome.tokenId) && !decided?.has(outcome.tokenId ?? '');
    const label = sayOutcome(getOutcomeDisplayLabel(outcome.label, market?.question), t);
    const id = outcome.id ?? `${outcome.marketId}/${index}`;
    return {
      key: id,
      label,
      price: formatPriceCents(outcome.probability),
      probability: formatChance(outcome.probability),
      tone: sideOf(outcome),
      color: colorOf?.(outcome, index),
      change: changes.get(id) ?? null,
      comboEligible: Boolean(outcome.comboPositionId),
      disabled: !canTrade && !onDetails,
      accessibilityLabel: describeOutcome({ label, outcome, hasDetails: Boolean(onDetails), t }),
      testID: `prediction.marketCard.outcome.${index}`,
      onPress: canTrade ? () => onOutcomePress?.(outcome) : onDetails,
    };
  });
}

/** What a screen reader says of an outcome. The suffix is for places that show no mark of their own. */
function describeOutcome({
  label,
  outcome,
  hasDetails,
  withComboSuffix = false,
  t,
}: {
  label: string;
  outcome: Pick<ParsedOutcome, 'probability' | 'comboPositionId'>;
  hasDetails: boolean;
  withComboSuffix?: boolean;
  t: Translate;
}): string {
  if (hasDetails) return `${label}, ${t('prediction.discovery.openMarket', 'View market')}`;
  const chance = formatChance(outcome.probability);
  const text = t('prediction.discovery.outcomes.review', '{{label}}, {{chance}} chance. Review trade', {
    label,
    chance,
  });
  return withComboSuffix && outcome.comboPositionId
    ? t('prediction.combo.eligible', '{{outcome}}, Combo eligible', { outcome: text })
    : text;
}
