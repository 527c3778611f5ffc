import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import {
  buildSportsBetSlipDisplayContext,
  type SportsBetSlipDisplayContext,
} from '../../markets/betSlipDisplay';
import type { SportsSide } from '../../markets/outcomeTokens';
import { isTeamTotalsMarket } from './teamScope';

/** "card": the rows share a card, and their buttons are lower. */
export type RowPresentation = 'default' | 'card';

/** What the game's screen has picked, and how a row tells it another pick. Rows never open the bet slip themselves. */
export interface TerminalSelection {
  selectedMarketId?: string | null;
  selectedSide: SportsSide;
  onSelectMarket(market: SportsMarket, side: SportsSide, display: SportsBetSlipDisplayContext): void;
}

/** What every row of one market takes. */
export interface MarketRowProps {
  market: SportsMarket;
  game: HubGame;
  sectionTitle?: string;
  /** The market is the one that is picked. */
  isSelected: boolean;
  selectedSide: SportsSide;
  onPress(side: SportsSide, display: SportsBetSlipDisplayContext): void;
  presentation?: RowPresentation;
  /** Only in the card: the section's heading says it already. */
  hideTitle?: boolean;
}

interface Pick {
  market: SportsMarket;
  game: HubGame;
  side: SportsSide;
  marketLabel: string;
  selectedOutcomeLabel: string;
}

/** What the bet slip says of a pick. "Over 1.5" alone would leave open whose goals count. */
export function describePick(pick: Pick): SportsBetSlipDisplayContext {
  const { market, game, marketLabel, selectedOutcomeLabel } = pick;
  const primaryLabel = isTeamTotalsMarket(market, game)
    ? `${marketLabel} ${selectedOutcomeLabel.toLowerCase()}`
    : selectedOutcomeLabel;
  return buildSportsBetSlipDisplayContext({ ...pick, primaryLabel });
}
