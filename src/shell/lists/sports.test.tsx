import '@shopify/flash-list/jestSetup';
import { needMarket } from '@sandbox/world/markets/marketViews.ts';
import { answeringWith, describeLists, type ListSample } from '@test/lists';
import type { TestApp } from '@test/testApp';
import { LeaguesBrowserScreen } from '@/features/sports/catalog/LeaguesBrowserScreen';
import { ComboReadyPage } from '@/features/sports/comboReady/ComboReadyPage';
import { TradesPanel } from '@/features/sports/depth/trades/TradesPanel';
import { EsportsFutures } from '@/features/sports/esports/EsportsFutures';
import { EsportsScreen } from '@/features/sports/esports/EsportsScreen';
import { SportPage } from '@/features/sports/hub/pages/SportPage';
import { useDiscoveryPresses } from '@/features/sports/hub/pages/useDiscoveryPresses';
import { SportsDiscoveryContent } from '@/features/sports/hub/SportsDiscoveryContent';
import { ActiveLeagueDetailScreen } from '@/features/sports/league/LeagueDetailScreen';
import { SportsUpcomingGamesScreen } from '@/features/sports/upcoming/SportsUpcomingGamesScreen';

jest.setTimeout(60_000);

const ignore = () => undefined;
const options: ListSample['options'] = { user: 'guest' };
const NO_PAGE = { gamesById: {}, sections: { live: [], soon: [], dates: {} }, nextCursor: null };

function Basketball() {
  const presses = useDiscoveryPresses();
  return (
    <SportPage
      sportId="basketball"
      hub={undefined}
      actions={{ ...presses, onLeaguePress: ignore }}
      isActive
    />
  );
}

const ComboReady = () => (
  <ComboReadyPage
    sportId="all"
    isActive
    contentTopInset={0}
    presses={useDiscoveryPresses()}
    onBack={ignore}
  />
);

let conditionId: string;
const chooseMarket = ({ sandbox }: TestApp) => {
  ({ conditionId } = needMarket(sandbox, 'will-turnout-in-the-norlund-election-exceed-70'));
};

describeLists({
  'games of today': {
    ui: () => <SportsDiscoveryContent isActive />,
    reads: '/api/sports',
    row: / vol/,
    empty: async (app) => {
      const none = { live: [], upcoming: [], startingSoon: [], hotEvents: [] };
      await answeringWith('/api/sports/home', none)(app);
    },
    nothing: 'No upcoming games',
    options,
  },
  'a sport': {
    ui: () => <Basketball />,
    reads: '/api/sports',
    row: / vol/,
    empty: answeringWith('/api/sports/pages/basketball', NO_PAGE),
    nothing: 'No upcoming games',
    options,
  },
  'picks for combos': {
    ui: () => <ComboReady />,
    reads: '/api/sports',
    row: / vol/,
    empty: answeringWith('/api/sports/combo-ready?sport=all', { items: [], total: 0, hasMore: false }),
    nothing: /^No Combo-ready picks/,
    options,
  },
  leagues: {
    ui: () => <LeaguesBrowserScreen />,
    reads: '/api/sports',
    row: 'Premier League',
    empty: answeringWith('/api/sports/home', { sports: [], leagues: [] }),
    nothing: 'No leagues found',
    options,
  },
  'a league': {
    ui: () => <ActiveLeagueDetailScreen leagueId="nba" />,
    reads: '/api/sports',
    row: / vol/,
    empty: answeringWith('/api/sports/leagues/nba', { games: [], total: 0 }),
    nothing: 'No games',
    options,
  },
  'upcoming games': {
    ui: () => <SportsUpcomingGamesScreen />,
    reads: '/api/sports',
    row: / vol/,
    empty: answeringWith('/api/sports/upcoming', { games: [], count: 0 }),
    nothing: 'No upcoming games',
    options,
  },
  'esports matches': {
    ui: () => <EsportsScreen />,
    reads: '/api/sports',
    row: / vol/,
    empty: answeringWith('/api/sports/pages/esports', NO_PAGE),
    nothing: 'No matches',
    options,
  },
  'esports futures': {
    ui: () => <EsportsFutures />,
    reads: '/api/sports',
    row: 'League of Legends',
    empty: answeringWith('/api/sports/home', { sports: [] }),
    nothing: 'No futures',
    options,
  },
  'the trades of a game’s market': {
    ui: () => <TradesPanel conditionId={conditionId} />,
    reads: /\/trades$/,
    row: /ago$/,
    fill: chooseMarket,
    empty: async (app) => {
      chooseMarket(app);
      const path = `/api/v1/prediction-markets/${conditionId}/trades`;
      app.sandbox.faults.add({ kind: 'error', status: 200, path, body: [], times: Number.POSITIVE_INFINITY });
    },
    nothing: 'No trades to show',
    options,
  },
});
