import { lateScreen } from '../lateScreen';
import { type Pages, PagesRoute } from './PagesRoute';

/** Every page under "/social/". */
const SOCIAL_PAGES: Pages = new Map([
  [
    'contributions',
    lateScreen(
      () => import('@/features/social/contributions/SocialContributionsScreen'),
      'SocialContributionsScreen',
    ),
  ],
  [
    'counter-signal/*',
    lateScreen(
      () => import('@/features/social/catalysts/SocialCounterSignalScreen'),
      'SocialCounterSignalRoute',
    ),
  ],
  [
    'digest/*',
    lateScreen(
      () => import('@/features/digest/delivery/MorningDigestDeliveryScreen'),
      'MorningDigestDeliveryScreen',
    ),
  ],
  [
    'profile/*',
    lateScreen(() => import('@/features/social/profile/SocialProfileScreen'), 'SocialProfileRoute'),
  ],
  [
    'thesis/*',
    lateScreen(
      () => import('@/features/social/thesis/SocialThesisComposerScreen'),
      'SocialThesisComposerScreen',
    ),
  ],
]);

/** Every page under "/prediction/social/". */
const PREDICTION_SOCIAL_PAGES: Pages = new Map([
  [
    'post/*',
    lateScreen(() => import('@/features/posts/detail/SocialPostDetailScreen'), 'SocialPostDetailScreen'),
  ],
  [
    'search',
    lateScreen(
      () => import('@/features/social/search/SocialProfileSearchScreen'),
      'SocialProfileSearchScreen',
    ),
  ],
]);

/** "/guilds" itself and every page under it. */
const GUILD_PAGES: Pages = new Map([
  ['', lateScreen(() => import('@/features/guilds/screens/GuildHomeScreen'), 'GuildHomeScreen')],
  ['create', lateScreen(() => import('@/features/guilds/screens/GuildCreateScreen'), 'GuildCreateScreen')],
  ['invite/*', lateScreen(() => import('@/features/guilds/screens/GuildInviteScreen'), 'GuildInviteRoute')],
  ['*', lateScreen(() => import('@/features/guilds/screens/GuildDetailScreen'), 'GuildRoute')],
]);

const agentThread = lateScreen(
  () => import('@/features/support/AgentSupportThreadScreen'),
  'AgentSupportThreadScreen',
);

/** "/support" itself and every page under it. */
const SUPPORT_PAGES: Pages = new Map([
  ['', lateScreen(() => import('@/features/support/SupportScreen'), 'SupportScreen')],
  ['inbox', agentThread],
  ['inbox/*', agentThread],
]);

export const SocialPageRoute = () => <PagesRoute pages={SOCIAL_PAGES} />;
export const PredictionSocialPageRoute = () => <PagesRoute pages={PREDICTION_SOCIAL_PAGES} />;
export const GuildPageRoute = () => <PagesRoute pages={GUILD_PAGES} />;
export const SupportPageRoute = () => <PagesRoute pages={SUPPORT_PAGES} />;
