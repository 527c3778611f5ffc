import { serverNow } from '@/core/serverClock';
import { formatDateAs, formatNumber } from '@/platform/formats';
import type { Translate } from '@/ui/language';
import { isCampaignAwaitingReview, isCampaignCompleted } from '../missions/campaignTexts';
import type { SeasonXpCampaign, SeasonXpEvent } from '../season/campaigns';

/** How many awards the feed shows before it is opened up. */
export const FEED_PREVIEW_COUNT = 2;

const MINUTE = 60_000;
const HOUR = 3_600_000;
const DAY = 86_400_000;

type MissionGroupKey = 'trading' | 'reviews' | 'referrals' | 'more';

export interface MissionGroup {
  key: MissionGroupKey;
  title: string;
  subtitle: string;
  icon: string;
  items: SeasonXpCampaign[];
}

/** Whole and never negative: "12,500". */
export const formatInt = (value: number | string | null | undefined): string =>
  formatNumber(Math.max(0, Math.floor(Number(value ?? 0)) || 0));

/** In the letters that it has: another case would be another code. */
export const formatReferralCodeDisplay = (code: string): string =>
  code.length > 12 ? `${code.slice(0, 6)}...${code.slice(-4)}` : code;

/** "daily_check_in" as "Daily Check In" */
export const titleCase = (word: string): string =>
  word
    .split('_')
    .filter(Boolean)
    .map((piece) => piece.charAt(0).toUpperCase() + piece.slice(1))
    .join(' ');

export function getSeasonTierLabel(t: Translate, tier: string): string {
  switch (tier) {
    case 'bronze':
      return t('engagement.season.tiers.bronze', 'Bronze');
    case 'silver':
      return t('engagement.season.tiers.silver', 'Silver');
    case 'gold':
      return t('engagement.season.tiers.gold', 'Gold');
    case 'platinum':
      return t('engagement.season.tiers.platinum', 'Platinum');
    case 'diamond':
      return t('engagement.season.tiers.diamond', 'Diamond');
  }
  // Tiers of later seasons have no translation.
  return titleCase(tier);
}

export function eventTitle({ actionType, reason }: SeasonXpEvent, t: Translate): string {
  switch (actionType) {
    case 'daily_check_in':
      return t('engagement.season.events.dailyCheckIn', 'Daily check-in');
    case 'swap':
      return t('engagement.season.events.swap', 'Token converted');
    case 'prediction_trade':
      return t('engagement.season.events.predictionTrade', 'Prediction traded');
    case 'combo_execution':
      return t('engagement.season.events.comboExecution', 'Combo placed');
    case 'review_ios':
      return t('engagement.season.events.reviewIos', 'App Store review');
    case 'review_android':
      return t('engagement.season.events.reviewAndroid', 'Google Play review');
    case 'x_link':
      return t('engagement.season.events.xLink', 'X connected');
  }
  return reason || titleCase(actionType) || t('engagement.season.points.title', 'Season points');
}

const EVENT_ICONS = new Map([
  ['daily_check_in', 'calendar-check-outline'],
  ['swap', 'swap-horizontal'],
  ['prediction_trade', 'chart-timeline-variant'],
  ['combo_execution', 'vector-combine'],
  ['review_ios', 'star-outline'],
  ['review_android', 'star-outline'],
  ['x_link', 'link-variant'],
]);

export const eventIcon = ({ actionType }: Pick<SeasonXpEvent, 'actionType'>): string =>
  EVENT_ICONS.get(actionType) ?? 'lightning-bolt-outline';

const missionTypeOf = ({ actionRequirement, task }: SeasonXpCampaign): string =>
  actionRequirement?.actionType ?? task.type ?? '';

const MISSION_ICONS = new Map([
  ['swap', 'swap-horizontal-bold'],
  ['onramp', 'wallet-plus'],
  ['prediction_trade', 'chart-line'],
  ['combo_execution', 'select-group'],
  ['review_ios', 'star-check'],
  ['review_android', 'star-check'],
  ['review', 'star-check'],
]);

export const missionIcon = (campaign: SeasonXpCampaign): string =>
  MISSION_ICONS.get(missionTypeOf(campaign)) ?? 'bullseye-arrow';

/** "now", "5m ago", "3h ago", "Mar 5" */
export function formatEventTime(value: string | null | undefined, t: Translate, now = serverNow()): string {
  const time = Date.parse(value ?? '');
  if (Number.isNaN(time)) return '';
  const age = now - time;
  if (age < MINUTE) return t('engagement.season.time.now', 'Just now');
  if (age < HOUR) {
    return t('engagement.season.time.minutesAgo', '{{count}}m ago', { count: Math.floor(age / MINUTE) });
  }
  if (age < DAY) {
    return t('engagement.season.time.hoursAgo', '{{count}}h ago', { count: Math.floor(age / HOUR) });
  }
  return formatDateAs(time, { month: 'short', day: 'numeric' });
}

const GROUP_OF_TYPE = new Map<string, MissionGroupKey>([
  ['review_ios', 'reviews'],
  ['review_android', 'reviews'],
  ['review', 'reviews'],
  ['swap', 'trading'],
  ['prediction_trade', 'trading'],
  ['combo_execution', 'trading'],
  ['onramp', 'trading'],
  ['referral', 'referrals'],
]);

const isActive = ({ status }: SeasonXpCampaign): boolean => status === 'active';

/** The running missions by what they are about. Those that are done stay among them. */
export function groupCampaigns(
  campaigns: readonly SeasonXpCampaign[] | null | undefined,
  t: Translate,
): MissionGroup[] {
  const itemsOf = (key: MissionGroupKey) =>
    (campaigns ?? []).filter(
      (campaign) => isActive(campaign) && (GROUP_OF_TYPE.get(missionTypeOf(campaign)) ?? 'more') === key,
    );
  const groups: MissionGroup[] = [
    {
      key: 'trading',
      title: t('engagement.season.missionGroups.trading.title', 'Trade'),
      subtitle: t('engagement.season.missionGroups.trading.subtitle', 'Earn XP with what you do anyway'),
      icon: 'finance',
      items: itemsOf('trading'),
    },
    {
      key: 'reviews',
      title: t('engagement.season.missionGroups.reviews.title', 'Review'),
      subtitle: t('engagement.season.missionGroups.reviews.subtitle', 'Tell others what you think'),
      icon: 'star-check',
      items: itemsOf('reviews'),
    },
    {
      key: 'referrals',
      title: t('engagement.season.missionGroups.referrals.title', 'Invite'),
      subtitle: t('engagement.season.missionGroups.referrals.subtitle', 'Bring your friends'),
      icon: 'account-multiple-plus',
      items: itemsOf('referrals'),
    },
    {
      key: 'more',
      title: t('engagement.season.missionGroups.more.title', 'More'),
      subtitle: t('engagement.season.missionGroups.more.subtitle', 'Other ways to earn XP'),
      icon: 'bullseye-arrow',
      items: itemsOf('more'),
    },
  ];
  return groups.filter(({ items }) => items.length > 0);
}

export function campaignStatusLabel(campaign: SeasonXpCampaign, t: Translate): string {
  if (isCampaignCompleted(campaign)) return t('engagement.season.status.completed', 'Done');
  if (isCampaignAwaitingReview(campaign)) return t('engagement.season.status.pending', 'In review');
  return t('engagement.season.status.open', 'Open');
}

/** Missions that somebody can still do something for: unlike the badge of the menu, without those under review. */
export const countOpenCampaigns = (campaigns: readonly SeasonXpCampaign[] | null | undefined): number =>
  (campaigns ?? []).filter(
    (campaign) => isActive(campaign) && !isCampaignCompleted(campaign) && !isCampaignAwaitingReview(campaign),
  ).length;
