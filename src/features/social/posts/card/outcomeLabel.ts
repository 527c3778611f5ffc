import { isYesNoName } from '@/core/markets/outcomes/marketOutcomes';
import type { Translate } from '@/core/markets/translate';
import type { HubGame, SportsMarket } from '@/features/sports/hubGame';
import { t as spoken } from '@/ui/language';
import { getTradedConditionId, getTradedTokenId } from '../marketData/tradedMarket';
import type { SocialPost } from '../postRecords';

/**
 * What the author traded, in words that stand alone. A game's markets answer "Yes" and "No"; the market's own title says
 * to whom. Empty for a post without a trade.
 */
export function getSocialFeedOutcomeLabel(
  post: SocialPost,
  game: HubGame | null,
  t: Translate = spoken,
): string {
  const label = post.tradeCard?.outcomeLabel.trim() ?? '';
  if (!game || !isYesNoName(label)) return label;
  const name = nameMarket(findMarket(post, game), t);
  if (!name || isYesNoName(name)) return label;
  const side = post.tradeRef?.side ?? post.tradeCard?.side;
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
