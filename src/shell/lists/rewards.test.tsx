import { cashbackOf } from '@sandbox/services/rewards/cashback.ts';
import { awardXp } from '@sandbox/world/people/xpLedger.ts';
import { answering, describeLists, type ListSample } from '@test/lists';
import { queryClient } from '@/core/query';
import { TraderCashbackScreen } from '@/features/rewards/cashback/TraderCashbackScreen';
import { gamificationKeys } from '@/features/rewards/gamificationQueries';
import { SeasonHubScreen } from '@/features/rewards/hub/SeasonHubScreen';
import { GamificationTasksSheet } from '@/features/rewards/missions/GamificationTasksSheet';
import { CreatorReferralsScreen } from '@/features/rewards/referrals/CreatorReferralsScreen';
import { EarningsDetails } from '@/features/rewards/referrals/creator/sheets/EarningsDetails';

jest.setTimeout(60_000);

const ignore = () => undefined;

/** The app reads the season as it starts. Here that happens once more, under the sample's conditions. */
const anew =
  (ui: ListSample['ui']): ListSample['ui'] =>
  (app) => {
    void queryClient.resetQueries({ queryKey: gamificationKeys.all });
    return ui(app);
  };

const missions = {
  readsOnReturn: true as const,
  reads: /xp\/campaigns$/,
  row: 'Make a prediction',
  empty: answering(/xp\/campaigns$/, { success: true, data: { campaigns: [] } }),
};

describeLists({
  'the season’s missions': {
    ...missions,
    ui: anew(() => <SeasonHubScreen />),
    nothing: 'No missions right now',
  },
  'the day’s tasks': {
    ...missions,
    ui: anew(() => <GamificationTasksSheet onClose={ignore} scrollRef={ignore} />),
    nothing: 'No active missions',
  },
  'XP activity': {
    readsOnReturn: true,
    ui: anew(() => <SeasonHubScreen />),
    fill: ({ sandbox, person }) => awardXp(sandbox, person.id, 'gift', 25, 'A present'),
    reads: /xp\/events$/,
    row: '+25 XP',
    empty: answering(/xp\/events$/, { success: true, data: { items: [], nextCursor: null } }),
    nothing: 'No XP yet',
  },
  referrals: {
    readsOnReturn: true,
    ui: () => <CreatorReferralsScreen />,
    reads: /affiliate\/referrals$/,
    row: 'mira',
    empty: answering(/affiliate\/referrals$/, { success: true, referrals: [] }),
    nothing: 'Nobody yet',
  },
  commissions: {
    ui: () => <EarningsDetails />,
    reads: /affiliate\/commissions$/,
    row: /@mira/,
    empty: answering(/affiliate\/commissions$/, {
      success: true,
      commissions: [],
      pagination: { page: 1, hasMore: false },
    }),
    nothing: /Commission shows up here/,
  },
  cashback: {
    readsOnReturn: true,
    ui: () => <TraderCashbackScreen />,
    reads: /trader-cashback$/,
    row: 'Claim USDC',
    empty({ sandbox, person }) {
      cashbackOf(sandbox, person.id).condition = 'no-offer';
    },
    nothing: 'No cashback to claim yet',
  },
});
