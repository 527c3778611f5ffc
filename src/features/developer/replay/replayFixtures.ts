import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import type { ReferralAttribution } from '@/core/sdk/rewards/AffiliateService';
import type { WhatsNewAnnouncement } from '@/features/onboarding/launch/whatsNew';
import type { ProfileSetupRuntime } from '@/features/onboarding/profile/profileSetupRuntime';
import type { DailyCheckInModalPayload } from '@/features/rewards/dailyCheckIn/checkInModalStore';

const category = (
  slug: string,
  label: string,
  subtopic: { slug: string; label: string },
): MarketsExploreCategory => ({
  slug,
  label,
  description: `${label} markets`,
  filter: { kind: 'tag', value: slug },
  modules: ['markets'],
  eventCount: 20,
  marketCount: 24,
  subtopics: [{ ...subtopic, eventCount: 5 }],
});

export const REPLAY_CATEGORIES: readonly MarketsExploreCategory[] = [
  category('politics', 'Politics', { slug: 'elections', label: 'Elections' }),
  category('sports', 'Sports', { slug: 'football', label: 'Football' }),
  category('crypto', 'Crypto', { slug: 'bitcoin', label: 'Bitcoin' }),
  category('tech', 'Technology', { slug: 'ai', label: 'AI' }),
];

export const REPLAY_DAILY: DailyCheckInModalPayload = {
  shouldShow: true,
  title: 'Preview · Daily check-in complete',
  xpAwarded: 25,
  streak: { current: 6, previous: 5, increased: true },
  season: {
    xp: 860,
    weight: 860,
    tier: 'silver',
    nextTier: 'gold',
    xpToNextTier: 140,
    progressToNextTier: 0.86,
  },
};

export const REPLAY_ANNOUNCEMENT: WhatsNewAnnouncement = {
  id: 'startup-replay-announcement',
  title: "Preview · What's New",
  subtitle: 'This announcement will not be marked as seen on your account.',
  highlights: [
    {
      title: 'A calmer first session',
      description: 'Profile setup and interests finish before any optional reward or announcement.',
    },
  ],
  ctaLabel: 'Finish preview',
};

export const createReplayAttribution = (isReferred: boolean): ReferralAttribution => ({
  success: true,
  isReferred,
  referrerUsername: isReferred ? 'demo_friend' : null,
  kickbackRate: 0,
});

/** What the profile screen is told in place of an account's answers. */
export const REPLAY_PROFILE: Omit<ProfileSetupRuntime, 'finish'> = {
  user: { id: 'startup-replay' },
  checkUsername: async (name) => name.toLowerCase() !== 'taken',
  updateUsername: async () => true,
  linkX: async () => ({ id: 'preview-x', username: 'demotrader', name: 'Demo Trader' }),
  isLinkingX: false,
  applyReferral: async () => true,
  markXPromptHandled: async () => undefined,
  track: () => undefined,
};
