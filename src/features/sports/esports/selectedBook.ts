import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import type { SportsMarketDepthPayload } from '../depth/depthSheet';
import { type SportsSide, toOutcomeIndex } from '../markets/outcomeTokens';

export type SelectedSportsBook = Required<Omit<SportsMarketDepthPayload, 'onPriceSelect'>>;

/** What the depth sheet needs to show one side of a market; null when the game no longer has it. */
export function selectedSportsBook(
  { markets }: Pick<HubGame, 'markets'>,
  selected: Pick<SportsMarket, 'conditionId'> | null | undefined,
  side: SportsSide,
): SelectedSportsBook | null {
  // The game's own record is newer than what was selected.
  const market = selected && markets.find(({ conditionId }) => conditionId === selected.conditionId);
  const index = toOutcomeIndex(side);
  const tokenId = market?.clobTokenIds[index];
  if (!market || !tokenId) return null;
  const { conditionId, question, outcomes } = market;
  const name = outcomes[index];
  return { tokenId, conditionId, marketLabel: `${question} · ${name ? sayOutcome(name) : side}` };
}
