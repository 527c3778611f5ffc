import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { getMarketName } from '@/core/sports/gameTexts';
import type { HubGame, SportsMarket, SportsTeam } from '@/core/sports/hubGame';
import { getMoneyline } from '@/core/sports/moneyline';
import { findHomePlace, findTeams, type TeamSide } from '@/core/sports/teamWords';
import { containsWords, normalizeWords } from '@/core/words';
import type { Translate } from '@/ui/language';
import { getSportsBetSlipOutcomeDisplayLabel } from '../../markets/betSlipDisplay';
import { getMarketTypeLabel } from '../../markets/gameTabs';
import type { SportsSide } from '../../markets/outcomeTokens';
import { getCompactTeamName } from '../../markets/quickBet';
import { getMarketTeamScope } from '../rows/teamScope';
import { getNegRiskMoneylineLabel } from '../sections';

/** What somebody holds, in the words that it was bought by. */
export interface HeldPick {
  title: string;
  /** The market, where the title alone could stand for several. */
  about?: string;
  /** Whose crest stands beside it. */
  team?: SportsTeam;
}

interface HeldRecord {
  conditionId?: string;
  outcome?: string;
  outcomeIndex?: number;
  marketTitle?: string;
}

export function describeHeldPick(record: HeldRecord, game: HubGame, t: Translate): HeldPick {
  const outcome = record.outcome?.trim() ?? '';
  const market = game.markets.find(({ conditionId }) => conditionId === record.conditionId);
  // The outcome says whose it is: "Chelsea" in "Arsenal vs. Chelsea" is not Arsenal's.
  const named = findTeam(outcome, game) ?? (market && findBackedTeam(market, outcome, game));
  const side = named ?? (market && getMarketTeamScope(market, game)?.id);
  const team = side && game[`${side}Team`];
  if (!outcome || !market) {
    return { title: outcome || record.marketTitle || t('sports.terminal.position', 'Position'), team };
  }
  const held = (record.outcomeIndex ?? market.outcomes.indexOf(outcome)) === 1 ? 'NO' : 'YES';
  return { ...namePick({ market, outcome, held, named, game, t }), team };
}

/** Of a market between the two teams an outcome is one of them, whatever it is called. */
function findBackedTeam({ outcomes }: SportsMarket, outcome: string, game: HubGame): TeamSide | undefined {
  const [place, homePlace] = [outcomes.indexOf(outcome), findHomePlace(outcomes, game)];
  if (place < 0 || homePlace === undefined) return undefined;
  return place === homePlace ? 'home' : 'away';
}

/** A team that is named in full, by its short name, or by its letters. */
function findTeam(text: string, game: HubGame): TeamSide | undefined {
  const shorten = (team: SportsTeam) => ({ ...team, name: getCompactTeamName(team.name) });
  const short = { homeTeam: shorten(game.homeTeam), awayTeam: shorten(game.awayTeam) };
  return findTeams(text, game)[0] ?? findTeams(text, short)[0];
}

function namePick(pick: {
  market: SportsMarket;
  outcome: string;
  held: SportsSide;
  named?: TeamSide;
  game: HubGame;
  t: Translate;
}): HeldPick {
  const { market, outcome, held, named, game, t } = pick;
  const answer = normalizeWords(outcome);
  const kind = getMarketTypeLabel(market.sportsMarketType ?? '');
  const toWin = (name: string) => {
    const team = getCompactTeamName(name);
    return { title: t('sports.gameDay.teamToWin', '{{team}} to win', { team }) };
  };
  if (getMoneyline(game).some(({ id }) => id === market.id)) {
    if (named) return toWin(game[`${named}Team`].name);
    const result = getNegRiskMoneylineLabel(market, game, t);
    if (answer !== 'yes') return { title: sayOutcome(outcome, t), about: result };
    return findTeam(result, game) ? toWin(result) : { title: result };
  }
  // "Chelsea +1.5" is not Chelsea to win.
  if (named) return { title: getSportsBetSlipOutcomeDisplayLabel(market, held), about: kind };
  const name = getMarketName(market);
  if (answer !== 'yes' && answer !== 'no') return { title: outcome, about: name };
  // "0-1" alone could be anything.
  const rest = containsWords(name, kind) ? [] : [kind];
  const [title = name, ...about] =
    answer === 'yes' ? [name, ...rest] : [sayOutcome(outcome, t), name, ...rest];
  return { title, about: about.join(' · ') || undefined };
}
