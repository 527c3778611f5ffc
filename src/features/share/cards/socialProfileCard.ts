import { formatCount } from '@/core/figures';
import type { ShareRoute } from '@/frame/routes/shareRoutes';
import { getPredictionProfitShareBackground } from './backgrounds';
import { listMetrics, withFactoryOptions } from './cardRules';
import type { ShareCardModel, ShareCardOptions } from './shareCard';

export interface SocialProfileShareInput {
  displayName: string;
  username?: string | null;
  avatarUrl?: string | null;
  /** Null for a figure that nobody knows: the card then goes without it. */
  publicTrades: number | null;
  followers: number | null;
  following: number | null;
  /** How often others copied a trade. */
  tails: number | null;
  route?: ShareRoute;
  shareUrl?: string;
  shareId?: string;
}

const known = (count: number | null): string | undefined => (count == null ? undefined : formatCount(count));

/** Invites others to follow a trader. All of it is public. */
export function createSocialProfileShareCard(
  input: SocialProfileShareInput,
  options?: ShareCardOptions,
): ShareCardModel {
  const { displayName, username, publicTrades } = input;
  const followers = known(input.followers);
  const copies = known(input.tails);
  const trades = known(publicTrades);
  const tradesText = trades && `${trades} ${publicTrades === 1 ? 'trade' : 'trades'}`;
  const card: ShareCardModel = {
    kind: 'social-profile',
    template: 'profile-flex',
    productLabel: 'Social',
    headline: 'Nuvra trader profile',
    title: `${displayName}'s picks`,
    subtitle: username ? `@${username}` : undefined,
    imageUrl: input.avatarUrl || undefined,
    hideAssetFallback: true,
    iconText: displayName,
    backgroundImage: getPredictionProfitShareBackground(),
    statusLabel: 'Trader',
    hero: {
      value: tradesText ?? displayName,
      label: followers ? `${followers} followers` : 'Nuvra trader',
      tone: 'neutral',
    },
    primaryPill: tradesText,
    secondaryPill: copies && `${copies} copies`,
    metrics: listMetrics(
      ['Followers', followers],
      ['Following', known(input.following)],
      ['Trades', trades],
      ['Copies', copies],
    ),
    route: input.route,
    shareUrl: input.shareUrl,
    shareId: input.shareId,
    messageTitle: `${displayName}'s Nuvra picks`,
    messageBody: `Follow ${displayName}'s trades on Nuvra.`,
    hashtags: ['Nuvra', 'Predictions'],
    ctaLabel: 'Follow on Nuvra',
  };
  return withFactoryOptions(card, options);
}
