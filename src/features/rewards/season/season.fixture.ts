import { normalizeSeasonXpCampaigns, type RawSeasonXpCampaign, type SeasonXpCampaign } from './campaigns';
import type { SeasonXpBalance, SeasonXpSeason } from './seasonXp';

/** A running season for tests. */
export const seasonXpSeason = (changes: Partial<SeasonXpSeason> = {}): SeasonXpSeason => ({
  status: 'active',
  config: { xLinkXp: 50, actionXpRules: { hip4_trade: { baseXp: 10, sqrtMultiplier: 5, maxXp: 100 } } },
  ...changes,
});

/** Somebody's part in it, with today's check-in still to come. */
export const seasonXpBalance = ({
  dailyCheckIn,
  ...changes
}: Partial<Omit<SeasonXpBalance, 'dailyCheckIn'>> & {
  dailyCheckIn?: Partial<SeasonXpBalance['dailyCheckIn']>;
} = {}): SeasonXpBalance => ({
  xp: 120,
  weight: 120,
  tier: 'bronze',
  nextTier: 'silver',
  xpToNextTier: 370,
  progressToNextTier: 0.24,
  lastEventAt: '2026-03-01T12:00:00.000Z',
  dailyCheckIn: { claimedToday: false, currentStreak: 2, ...dailyCheckIn },
  ...changes,
});

/** A mission as the server sends it: make a prediction of $10 for 40 XP. */
export const rawSeasonXpCampaign = (changes: Partial<RawSeasonXpCampaign> = {}): RawSeasonXpCampaign => ({
  id: 'first-trade',
  title: 'Make a prediction',
  description: 'Buy any outcome for $10 or more.',
  status: 'active',
  actionRequirement: { actionType: 'prediction_trade', minAmountUsd: 10, maxCompletionsPerUser: 1 },
  rewards: { xpPoints: 40 },
  task: { id: 'first-trade-task', title: 'Make a prediction', points: 40, type: 'prediction_trade' },
  ...changes,
});

/** The same as screens get it. */
export function seasonXpCampaign(changes: Partial<RawSeasonXpCampaign> = {}): SeasonXpCampaign {
  const [campaign] = normalizeSeasonXpCampaigns([rawSeasonXpCampaign(changes)]);
  if (!campaign) throw new Error('No campaign');
  return campaign;
}
