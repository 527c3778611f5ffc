import { isYesNoName } from '@/core/markets/outcomes/marketOutcomes';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { SocialPost } from '@/core/social/records/postRecords';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import type { Translate } from '@/core/translate';
import { t as spoken } from '@/ui/language';
import { getTradedConditionId, getTradedTokenId } from '../marketData/tradedMarket';
import { getCalledSide, isCall } from './marketTexts';

/**
 * What the author traded or leans towards, in words that stand alone. A game's markets answer "Yes" and "No"; the
 * market's own title says to whom. Empty for a post that takes no side.
 */
export function getSocialFeedOutcomeLabel(
  post: SocialPost,
  game: HubGame | null,
  t: Translate = spoken,
): string {
  const side = getCalledSide(post);
  const traded = post.tradeCard?.outcomeLabel.trim();
  const isLeaning = traded === undefined && isCall(post);
  const leaning = side === 'NO' ? t('prediction.common.no', 'No') : t('prediction.common.yes', 'Yes');
  const label = traded ?? (isLeaning ? leaning : '');
  if (!game || !(isLeaning || isYesNoName(label))) return sayOutcome(label, t);
  const name = nameMarket(findMarket(post, game), t);
  if (!name || isYesNoName(name)) return sayOutcome(label, t);
  return side === 'NO' ? t('social.post.otherThan', 'Not {{name}}', { name }) : name;
}

function findMarket(post: SocialPost, game: HubGame): SportsMarket | undefined {
  const conditionId = getTradedConditionId(post);
  const tokenId = getTradedTokenId(post);
  const { slug } = post.marketRef;
  return game.markets.find(
    (market) =>
      (conditionId && market.conditionId === conditionId) ||
      (tokenId && market.clobTokenIds.includes(tokenId)) ||
      (slug && market.slug === slug),
  );
}

function nameMarket(market: SportsMarket | undefined, t: Translate): string {
  const title = market?.groupItemTitle?.trim() ?? '';
  return /^draw \(.+ vs\.? .+\)$/i.test(title) ? t('social.post.draw', 'Draw') : title;
}
