import type { HubGame, SportsMarket, SportsTeam } from '@/core/sports/hubGame';
import { getSportsOutcomeFallbackPrice } from '@/core/sports/moneyline';
import { findHomePlace, type TeamSide } from '@/core/sports/teamWords';
import { normalizeWords } from '@/core/words';
import {
  formatLine,
  getSportsBetSlipMarketLine,
  getSportsBetSlipOutcomeDisplayLabel,
} from '../../markets/betSlipDisplay';
import { type SportsSide, toOutcomeIndex } from '../../markets/outcomeTokens';
import type { TerminalMarketListItem } from '../sections';

/** One outcome of a line. */
export interface LineOption {
  id: string;
  market: SportsMarket;
  side: SportsSide;
  /** With its line: "Over 2.5". */
  label: string;
}

/** One line of a section. */
export interface LineEntry {
  /** Tells it from the other lines of its group. */
  key: string;
  label: string;
  /** "YES" first. */
  options: readonly [LineOption, ...LineOption[]];
}

function toOption(market: SportsMarket, side: SportsSide): LineOption {
  const label = getSportsBetSlipOutcomeDisplayLabel(market, side);
  return { id: normalizeWords(`${label}-${side}`), market, side, label };
}

/** A group's markets by line. Of two markets for the same bet only the first counts. */
export function buildLineEntries(items: readonly TerminalMarketListItem[]): LineEntry[] {
  const entries: LineEntry[] = [];
  const known = new Set<string>();
  for (const [index, item] of items.entries()) {
    if (item.type !== 'market') continue;
    const { market } = item;
    const line = getSportsBetSlipMarketLine(market);
    const label = line === null ? String(index + 1) : formatLine(line);
    // Both teams can give away a goal and a half: two bets with one line.
    const bet = `${label} ${normalizeWords(market.outcomes[0])}`;
    if (known.has(bet)) continue;
    known.add(bet);
    entries.push({
      key: entries.some(({ key }) => key === label) ? bet : label,
      label,
      options: market.negRisk ? [toOption(market, 'YES')] : [toOption(market, 'YES'), toOption(market, 'NO')],
    });
  }
  return entries;
}

/** Which team an option backs; neither's in a total. */
export function sideOfOption({ market, side }: LineOption, game: HubGame): TeamSide | undefined {
  const homePlace = findHomePlace(market.outcomes, game);
  if (homePlace === undefined) return undefined;
  return toOutcomeIndex(side) === homePlace ? 'home' : 'away';
}

/** The team whose line it is: the first outcome's. */
export function teamOfLine({ options }: LineEntry, game: HubGame): SportsTeam | undefined {
  const side = sideOfOption(options[0], game);
  return side && game[`${side}Team`];
}

/** What the market calls that team. "Over 2.5" and "Yes" name nobody. */
export function getOwnerName(entry: LineEntry | undefined): string | undefined {
  const name = entry?.options[0].market.outcomes[0];
  return /^(yes|no|(over|under)\b.*)$/i.test(name ?? '') ? undefined : name;
}

/** Along a scale: totals from low to high, spreads from the home team's largest handicap to the away team's. */
export function sortLineEntries(entries: readonly LineEntry[], game: HubGame): LineEntry[] {
  const placeOf = (entry: LineEntry) => {
    const line = getSportsBetSlipMarketLine(entry.options[0].market) ?? 0;
    const team = teamOfLine(entry, game);
    // Of teams that nobody knows by these names, the one that comes first stands in the home team's place.
    const isOther = team ? team === game.awayTeam : getOwnerName(entry) !== getOwnerName(entries[0]);
    return isOther ? -line : line;
  };
  return [...entries].sort((one, other) => placeOf(one) - placeOf(other));
}

/** The line on which the market is most divided. */
export function findEvenLine(entries: readonly LineEntry[]): LineEntry | undefined {
  const distanceOf = ({ options }: LineEntry) =>
    Math.abs((getSportsOutcomeFallbackPrice(options[0].market, 0) ?? 1) - 0.5);
  return entries.reduce<LineEntry | undefined>(
    (best, entry) => (best && distanceOf(best) <= distanceOf(entry) ? best : entry),
    undefined,
  );
}
