import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { resolveMoneylineMarkets } from '@/core/sports/moneyline';
import { type GamePalette, getOutcomeColorForLabel } from '@/core/sports/teamColors';
import { findFullNames, findHomePlace, findTeams, type TeamSide } from '@/core/sports/teamWords';
import { inEnglish, type Translate } from '@/core/translate';
import { containsWords, normalizeWords } from '@/core/words';
import { getTokensForMarket, getTwoWayMarket } from '../../markets/outcomeTokens';
import { getNegRiskMoneylineLabel } from '../sections';

/** What a game's chart shows: the results of the game, or the two sides of one market. */

export interface SportsChartOutcome {
  label: string;
  /** 0 to 1; null while nobody knows. */
  probability: number | null;
  /** The token that it buys. */
  id: string;
  tokenId: string;
  noTokenId: string;
  marketId: string;
  /** As the feed has it, in English. Whose outcome it is goes by this, never by the label. */
  name: string;
  color: string;
}

export type ChartPalette = Pick<GamePalette, 'homeColor' | 'awayColor' | 'drawColor'>;

const SIDES = ['home', 'away'] as const;

export const normalizeLabel = (label: string): string => label.trim().toLowerCase();

/** An outcome as the game spells it. */
export function getSportsOutcomeDisplayLabel(label: string, game: HubGame, drawLabel: string): string {
  if (containsWords(label, 'draw')) return drawLabel;
  const names = SIDES.map((side) => game[`${side}Team`].name);
  return names.find((name) => normalizeLabel(name) === normalizeLabel(label)) ?? label;
}

interface OutcomeSource {
  market: SportsMarket;
  index: 0 | 1;
  name: string;
  game: HubGame;
  palette: ChartPalette;
  fallbackColor: string;
  t: Translate;
}

/** Nothing for a market that cannot be traded. */
function buildOutcome(source: OutcomeSource): SportsChartOutcome[] {
  const { market, index, name, game, palette, fallbackColor, t } = source;
  const tokens = getTokensForMarket(market);
  if (!tokens) return [];
  const { yesTokenId, noTokenId } = tokens;
  const tokenId = index === 0 ? yesTokenId : noTokenId;
  const label = getSportsOutcomeDisplayLabel(name, game, t('sports.common.draw', 'Draw'));
  return [
    {
      id: tokenId,
      tokenId,
      noTokenId: index === 0 ? noTokenId : yesTokenId,
      marketId: market.id,
      name,
      label,
      probability: market.outcomePrices[index] ?? null,
      color: getOutcomeColorForLabel(name, game, palette, fallbackColor),
    },
  ];
}

/** The home team stands first, as in the score above the chart. */
export function buildOutcomesFromSingleMarket(
  market: SportsMarket,
  game: HubGame,
  t: Translate,
  palette: ChartPalette,
): SportsChartOutcome[] {
  const [first = t('sports.common.yes', 'Yes'), second = t('sports.common.no', 'No')] = market.outcomes;
  const source = { market, game, palette, t };
  const outcomes = [
    { ...source, index: 0, name: first },
    { ...source, index: 1, name: second },
  ] as const;
  const isAwayFirst = findHomePlace(market.outcomes, game) === 1;
  const [left, right] = isAwayFirst ? [outcomes[1], outcomes[0]] : outcomes;
  return [
    ...buildOutcome({ ...left, fallbackColor: palette.homeColor }),
    ...buildOutcome({ ...right, fallbackColor: palette.awayColor }),
  ];
}

export function buildOutcomesFromMarkets(
  game: HubGame,
  selectedMarket: SportsMarket | null | undefined,
  t: Translate,
  palette: ChartPalette,
): SportsChartOutcome[] {
  const { markets, isThreeWay } = resolveMoneylineMarkets(game);
  const single = selectedMarket ?? (isThreeWay ? undefined : getTwoWayMarket(markets));
  if (single) return buildOutcomesFromSingleMarket(single, game, t, palette);
  return markets.flatMap((market) =>
    buildOutcome({
      market,
      game,
      palette,
      t,
      index: 0,
      // As its tile is called: by the market's place in the game first, and by its question only then.
      name: getNegRiskMoneylineLabel(market, game, inEnglish),
      fallbackColor: palette.drawColor,
    }),
  );
}

/** The chance of each result, 0 to 1; null where no outcome stands for it. */
export interface OutcomeProbabilities {
  homePrice: number | null;
  awayPrice: number | null;
  drawPrice: number | null;
}

/** Which chance is whose. Of several outcomes for one side the last counts. */
export function resolveOutcomeProbabilities(
  game: HubGame,
  outcomes: readonly Pick<SportsChartOutcome, 'name' | 'probability'>[],
): OutcomeProbabilities {
  const found: OutcomeProbabilities = { homePrice: null, awayPrice: null, drawPrice: null };
  for (const { name, probability } of outcomes) {
    const side = containsWords(name, 'draw') ? 'draw' : findSide(name, game);
    if (side) found[`${side}Price`] = probability;
  }
  return found;
}

/** By a name within the label, or by an abbreviation that is all of it. */
function findSide(label: string, game: HubGame): TeamSide | undefined {
  const [named] = findFullNames(label, game);
  if (named || normalizeWords(label).includes(' ')) return named;
  return findTeams(label, game)[0];
}
