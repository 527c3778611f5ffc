import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { findBestFit, findTeams, type TeamSide } from '@/core/sports/teamWords';
import { containsWords, normalizeWords } from '@/core/words';
import { t } from '@/ui/language';
import { formatLine, getSportsBetSlipMarketLine } from '../../markets/betSlipDisplay';
import { marketsOfItem, type TerminalMarketListItem, type TerminalMarketSection } from '../sections';

/** Which markets are about one team, and what those are called. */

interface TeamScope {
  id: TeamSide;
  /** The team's name. */
  label: string;
}

export function getMarketTeamScope(market: SportsMarket, game: HubGame): TeamScope | undefined {
  const scopeOf = (id: TeamSide): TeamScope => ({
    id,
    label: (id === 'home' ? game.homeTeam : game.awayTeam).name,
  });
  for (const side of ['home', 'away'] as const) {
    const isTold =
      containsWords(market.sportsMarketType, `${side} team`) ||
      containsWords(market.slug, `team total ${side}`);
    if (isTold) return scopeOf(side);
  }
  // Before the colon stand the game's two teams.
  const question = market.question ?? '';
  const subject = question.slice(question.indexOf(':') + 1);
  const [team, other] = findTeams(subject, game);
  // A question about both is about neither alone.
  if (other) return undefined;
  // A team's total is about one of them, however short its name is there. The line is no part of a name.
  const side = team ?? (isOfTeamTotalType(market) && findBestFit(subject.replace(/\bo\/u\b.*/i, ''), game));
  return side ? scopeOf(side) : undefined;
}

function isOfTeamTotalType({ sportsMarketType }: SportsMarket): boolean {
  const type = normalizeWords(sportsMarketType);
  return type.includes('team') && type.includes('total');
}

/** Whether only one team's score counts. */
export function isTeamTotalsMarket(market: SportsMarket, game: HubGame): boolean {
  if (isOfTeamTotalType(market)) return true;
  const asksForTotal = ['o u', 'total', 'totals'].some((words) => containsWords(market.question, words));
  return asksForTotal && getMarketTeamScope(market, game) !== undefined;
}

/** "Arsenal 1st half team total"; any other market keeps the fallback. */
export function getTeamTotalMarketLabel(market: SportsMarket, game: HubGame, fallback: string): string {
  const team = getMarketTeamScope(market, game)?.label;
  if (!team || !isTeamTotalsMarket(market, game)) return fallback;
  const isAbout = (half: string) =>
    containsWords(market.sportsMarketType, half) || containsWords(market.question, half);
  if (isAbout('first half'))
    return t('sports.terminal.firstHalfTeamTotal', '{{team}} 1st half team total', { team });
  if (isAbout('second half'))
    return t('sports.terminal.secondHalfTeamTotal', '{{team}} 2nd half team total', { team });
  return t('sports.terminal.teamTotal', '{{team}} team total', { team });
}

/** A row's title: its question, or for a team's total "Arsenal team total O/U +1.5". */
export function getMarketTitle(market: SportsMarket, game: HubGame, fallback: string): string {
  if (!isTeamTotalsMarket(market, game)) return market.question || fallback;
  // Of a team that is not known only the question says which it is.
  if (market.question && !getMarketTeamScope(market, game)) return market.question;
  const label = getTeamTotalMarketLabel(market, game, fallback);
  const line = Math.abs(getSportsBetSlipMarketLine(market) ?? Number.NaN);
  if (Number.isNaN(line)) return label;
  return `${label} O/U ${line > 0 ? '+' : ''}${formatLine(line)}`;
}

/** The lines of one team, or all lines of a section. */
export interface SelectorGroup {
  id: TeamSide | 'other' | 'lines';
  /** The team's name. */
  title?: string;
  items: readonly TerminalMarketListItem[];
}

/** A section of team totals falls into one group a team; any other line section is one group. */
export function getSelectorGroups(section: TerminalMarketSection, game: HubGame): SelectorGroup[] {
  if (!section.usesSelector) return [];
  const teamTotals = section.selectorItems.flatMap((item) => {
    const [market] = marketsOfItem(item);
    if (!market || !isTeamTotalsMarket(market, game)) return [];
    return [{ item, side: getMarketTeamScope(market, game)?.id }];
  });
  const itemsOf = (side: TeamSide | undefined) =>
    teamTotals.filter((entry) => entry.side === side).map(({ item }) => item);
  const groups: SelectorGroup[] = [
    { id: 'home', title: game.homeTeam.name, items: itemsOf('home') },
    { id: 'away', title: game.awayTeam.name, items: itemsOf('away') },
    { id: 'other', items: itemsOf(undefined) },
  ];
  const filled = groups.filter(({ items }) => items.length > 0);
  return filled.length > 0 ? filled : [{ id: 'lines', items: section.selectorItems }];
}
