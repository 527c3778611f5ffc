import { getSocialProfileName } from '@/core/social/names';
import type { SocialPost } from '@/core/social/records/postRecords';
import type { HubGame } from '@/core/sports/hubGame';
import { inEnglish } from '@/core/translate';
import type { SocialTradeShareInput } from '@/features/share/cards/socialTradeCard';
import { getShareCardSports } from '@/features/share/draw/sports/shareCardSports';
import { t } from '@/ui/language';
import { getTradedTokenId } from '../marketData/tradedMarket';
import { isThesis } from '../postModel';
import { isContextOnly } from './marketTexts';
import { getSocialFeedOutcomeLabel } from './outcomeLabel';
import { getEntryProbability } from './postTexts';

/** What the post's card shows besides the post. */
export interface ShownMarket {
  /** What was traded, in words that stand alone. */
  outcome: string;
  /** Of the traded outcome, from 0 to 1. */
  price: number | null;
  game: HubGame | null;
}

/** What a shared picture tells of the trade. None for an opinion: nobody has bought anything there. */
export function describeSharedTrade(
  post: SocialPost,
  { price, game }: Pick<ShownMarket, 'price' | 'game'>,
): SocialTradeShareInput | undefined {
  const { id, author, marketRef, tradeCard, tradeRef, executedAt } = post;
  if (!tradeCard || isThesis(post) || isContextOnly(post)) return undefined;
  const isSports = post.product === 'sports';
  const executedMs = Date.parse(executedAt ?? '');
  return {
    authorName: getSocialProfileName(author),
    authorHandle: author.username,
    authorAvatarUrl: author.avatarUrl || undefined,
    marketTitle: marketRef.title,
    // The card's own words are English.
    outcome: getSocialFeedOutcomeLabel(post, game, inEnglish),
    side: tradeRef?.action,
    price: getEntryProbability(post),
    currentPrice: price,
    imageUrl: marketRef.imageUrl || tradeCard.outcomeImageUrl,
    productLabel: isSports
      ? t('social.feed.product.sports', 'Sports')
      : t('social.feed.product.predictions', 'Predictions'),
    tokenId: tradeRef?.platform === 'polymarket' ? getTradedTokenId(post) : undefined,
    timestamp: Number.isNaN(executedMs) ? undefined : executedMs / 1000,
    sportsGameId: marketRef.gameId || (isSports && marketRef.slug) || undefined,
    predictionEventId: marketRef.slug ? `${marketRef.platform}:${marketRef.slug}` : undefined,
    sports: getShareCardSports(game),
    route: { type: 'socialPost', postId: id },
    shareId: id,
  };
}
