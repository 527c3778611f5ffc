import '@shopify/flash-list/jestSetup';
import { followProfile } from '@sandbox/world/social/follows.ts';
import { crowdMembers } from '@sandbox/world/social/members.ts';
import { answering, describeLists } from '@test/lists';
import { SportsTradersFeed } from '@/features/sports/traders/SportsTradersFeed';
import { FollowingTradersView } from '@/features/traders/boards/FollowingTradersView';
import { NuvraTraderLeaderboard } from '@/features/traders/boards/NuvraTraderLeaderboard';
import { OfficialPolymarketLeaderboard } from '@/features/traders/boards/OfficialPolymarketLeaderboard';
import { TopAnalystsLeaderboard } from '@/features/traders/boards/TopAnalystsLeaderboard';
import { TraderDetailScreen } from '@/features/traders/detail/TraderDetailScreen';
import { TraderDiscovery } from '@/features/traders/discovery/TraderDiscovery';

jest.setTimeout(60_000);

const ignore = () => undefined;
const GUEST = { user: 'guest' } as const;
const RECORDS = /traders\/performance$/;
const noRecords = answering(RECORDS, { data: [] });
const noBoard = { state: 'ready', observedAt: null, entries: [], nextOffset: null, viewer: null };

/** What the page of a wallet is made of. */
const WALLET = /traders\/0x\w+\/performance$|polymarket-records/;

describeLists({
  'all traders': {
    ui: () => <TraderDiscovery view="all" />,
    reads: RECORDS,
    row: /^0x\w+/,
    empty: noRecords,
    nothing: 'No traders found',
    readsOnReturn: true,
    options: GUEST,
  },
  'sports traders': {
    ui: () => <SportsTradersFeed contentTopInset={0} onBack={ignore} />,
    reads: RECORDS,
    row: /^0x\w+/,
    empty: noRecords,
    nothing: 'No traders found',
    readsOnReturn: true,
    options: GUEST,
  },
  'the app’s own board': {
    ui: () => (
      <NuvraTraderLeaderboard
        isActive
        toolbarStart={null}
        filters={{ orderBy: 'PNL' }}
        onFiltersChange={ignore}
      />
    ),
    reads: /leaderboards\/traders/,
    row: '@misty_falcon',
    empty: answering(/leaderboards\/traders/, { success: true, data: noBoard }),
    nothing: 'Nobody is ranked yet',
    readsOnReturn: true,
    options: GUEST,
  },
  'Polymarket’s board': {
    ui: () => <OfficialPolymarketLeaderboard isActive />,
    reads: /polymarket-leaderboard/,
    row: /^\+?\$[\d.]+[KM]$/,
    empty: answering(/polymarket-leaderboard/, { traders: [], hasMore: false }),
    nothing: 'Nobody is ranked here',
    readsOnReturn: true,
    options: GUEST,
  },
  'the analysts’ board': {
    ui: () => <TopAnalystsLeaderboard isActive />,
    reads: /leaderboards\/analysts/,
    row: /resolved calls$/,
    empty: answering(/leaderboards\/analysts/, { success: true, data: noBoard }),
    nothing: 'Nobody has enough resolved calls here',
    readsOnReturn: true,
    options: GUEST,
  },
  'followed traders': {
    ui: () => <FollowingTradersView isActive onBrowseTopTraders={ignore} />,
    fill({ sandbox, person }) {
      followProfile(sandbox, person.id, crowdMembers()[0]?.profileId ?? '', true);
    },
    reads: /social\/following$/,
    row: 'On Nuvra',
    empty: ignore,
    nothing: 'You don’t follow anybody yet',
    readsOnReturn: true,
  },
  'a trader’s page': {
    ui: () => <TraderDetailScreen />,
    reads: WALLET,
    row: 'Overview',
    empty: ({ sandbox }) =>
      sandbox.faults.add({ kind: 'error', path: WALLET, status: 404, times: Number.POSITIVE_INFINITY }),
    nothing: 'There is no public record for this wallet.',
    readsOnReturn: true,
    options: {
      ...GUEST,
      path: `/prediction/trader/${crowdMembers()[0]?.walletAddress}`,
      route: 'prediction/trader/[address]',
    },
  },
});
