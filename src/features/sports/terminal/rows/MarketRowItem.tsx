import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { findTeams } from '@/core/sports/teamWords';
import { normalizeWords } from '@/core/words';
import { useTranslation } from '@/ui/language';
import { getSportsBetSlipOutcomeDisplayLabel } from '../../markets/betSlipDisplay';
import { getMarketTypeLabel } from '../../markets/gameTabs';
import { getNegRiskMoneylineLabel } from '../sections';
import type { MarketRowProps } from './selection';
import { TwoOutcomeRow } from './TwoOutcomeRow';
import { getMarketTitle, getTeamTotalMarketLabel } from './teamScope';

/** Who wins. */
export function MoneylineRow(props: MarketRowProps) {
  const { t } = useTranslation();
  const { market, game, sectionTitle } = props;
  const [home, away] = [game.homeTeam.name, game.awayTeam.name];
  const first = market.negRisk ? getNegRiskMoneylineLabel(market, game, t) : market.outcomes[0] || home;
  return (
    <TwoOutcomeRow
      {...props}
      title={market.negRisk ? first : market.question || `${home} vs ${away}`}
      marketLabel={sectionTitle ?? t('sports.terminal.matchResult', 'Match Result')}
      labels={{ YES: first, NO: market.outcomes[1] || away }}
    />
  );
}

/** Who wins with a head start for one side. */
export function SpreadRow(props: MarketRowProps) {
  const { t } = useTranslation();
  const { market, sectionTitle } = props;
  const spread = t('sports.terminal.spread', 'Spread');
  return (
    <TwoOutcomeRow
      {...props}
      title={market.question || spread}
      marketLabel={sectionTitle ?? spread}
      labels={{
        YES: market.outcomes[0] || t('sports.common.yes', 'Yes'),
        NO: market.outcomes[1] || t('sports.common.no', 'No'),
      }}
      outcomeLabels={{
        YES: getSportsBetSlipOutcomeDisplayLabel(market, 'YES'),
        NO: getSportsBetSlipOutcomeDisplayLabel(market, 'NO'),
      }}
    />
  );
}

/** More or fewer points, of both teams or of one. */
export function TotalsRow(props: MarketRowProps) {
  const { t } = useTranslation();
  const { market, game, sectionTitle } = props;
  const totals = t('sports.terminal.totals', 'Total');
  return (
    <TwoOutcomeRow
      {...props}
      title={getMarketTitle(market, game, totals)}
      marketLabel={getTeamTotalMarketLabel(market, game, sectionTitle ?? totals)}
      labels={{
        YES: market.outcomes[0] || t('sports.common.over', 'Over'),
        NO: market.outcomes[1] || t('sports.common.under', 'Under'),
      }}
      outcomeLabels={{
        YES: getSportsBetSlipOutcomeDisplayLabel(market, 'YES'),
        NO: getSportsBetSlipOutcomeDisplayLabel(market, 'NO'),
      }}
    />
  );
}

/**
 * "Double Chance: Arsenal or draw" and "Luis Korda: Anytime Goalscorer" say the section's name again, "Arsenal vs.
 * Chelsea: Both Teams to Score" the game.
 */
function getTellingPart(question: string, game: HubGame, sectionName = ''): string {
  const [, before = '', rest = ''] = /^([^:]+):\s*(.+)$/.exec(question) ?? [];
  const isSection = (text: string) => normalizeWords(text) === normalizeWords(sectionName);
  if (rest && (isSection(before) || findTeams(before, game).length === 2)) return rest;
  return rest && isSection(rest) ? before : question;
}

/** Everything else: a question with its answers. */
function PropsRow(props: MarketRowProps) {
  const { t } = useTranslation();
  const { market, game, sectionTitle } = props;
  const marketLabel = market.question || sectionTitle || t('sports.terminal.market', 'Market');
  const labels = {
    YES: getSportsBetSlipOutcomeDisplayLabel(market, 'YES'),
    NO: getSportsBetSlipOutcomeDisplayLabel(market, 'NO'),
  };
  // Questions are English, the section's title need not be.
  const sectionName = sectionTitle && getMarketTypeLabel(market.sportsMarketType ?? '');
  const title = getTellingPart(marketLabel, game, sectionName);
  return <TwoOutcomeRow {...props} title={title} marketLabel={marketLabel} labels={labels} />;
}

const MONEYLINE_TYPES = new Set([
  'moneyline',
  'h2h',
  'first_half_moneyline',
  'second_half_moneyline',
  'soccer_halftime_result',
  'tennis_first_set_winner',
  'tennis_set_winner',
]);
const SPREAD_TYPES = new Set([
  'spread',
  'spreads',
  'handicap',
  'first_half_spreads',
  'second_half_spreads',
  'tennis_set_handicap',
]);
const TOTALS_TYPES = new Set([
  'totals',
  'total_goals',
  'total_corners',
  'total_cards',
  'team_totals',
  'first_half_totals',
  'second_half_totals',
  'soccer_team_totals',
  'soccer_home_team_totals',
  'soccer_away_team_totals',
  'soccer_first_half_team_totals',
  'soccer_second_half_team_totals',
  'tennis_total_sets',
  'tennis_match_totals',
  'tennis_first_set_totals',
  'tennis_set_totals',
]);

/** One of several results, which is called like the one thing that it has to buy. */
export const isResultMarket = ({ negRisk, sportsMarketType = '' }: SportsMarket): boolean =>
  negRisk && MONEYLINE_TYPES.has(sportsMarketType);

function rowFor(type: string) {
  if (MONEYLINE_TYPES.has(type)) return MoneylineRow;
  if (SPREAD_TYPES.has(type)) return SpreadRow;
  return TOTALS_TYPES.has(type) ? TotalsRow : PropsRow;
}

/** One market, drawn by its kind. */
export function MarketRowItem(props: MarketRowProps) {
  const Row = rowFor(props.market.sportsMarketType ?? '');
  return <Row {...props} />;
}
