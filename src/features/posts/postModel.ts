import { isYesNoName } from '@/core/markets/outcomes/marketOutcomes';
import { decimalOdds, readProbability } from '@/core/markets/outcomes/odds';
import { getSocialProfileName, shortWallet } from '@/core/social/names';
import type {
  SocialAttribution,
  SocialMarketRef,
  SocialPost,
  SocialProfile,
} from '@/core/social/records/postRecords';
import type { PredictionBuyInputActionPayload } from '@/features/trade/predictionBuy';
import { formatDateAs } from '@/platform/formats';
import { t } from '@/ui/language';

/** The one reader of a trade card's price, as a chance of 0 to 1. Above 1 it is in cents. Null while it is unknown. */
export function readTradeProbability(price: number | null): number | null {
  if (price === null) return null;
  return Number.isFinite(price) ? readProbability(price) : 0;
}

export function getCopyTraderAddress({
  copyTraderAddress,
}: Pick<SocialProfile, 'copyTraderAddress'>): string | null {
  const address = copyTraderAddress.trim().toLowerCase();
  return /^0x[0-9a-f]{40}$/.test(address) ? address : null;
}

export const canCopySocialProfile = (profile: Pick<SocialProfile, 'copyTraderAddress' | 'stats'>): boolean =>
  getCopyTraderAddress(profile) !== null && profile.stats.publicTrades !== 0;

const statusWord = ({ status }: SocialMarketRef): string => status?.trim().toLowerCase() ?? '';

export function isSocialPostResolved({ marketRef }: Pick<SocialPost, 'marketRef'>): boolean {
  const isDecided = marketRef.isResolved === true || Boolean(marketRef.winningOutcome);
  return isDecided || ['resolved', 'settled'].includes(statusWord(marketRef));
}

/** An opinion on a market. Whatever price it shows, its author has traded nothing. */
export const isThesis = ({ postType }: Pick<SocialPost, 'postType'>): boolean => postType === 'market_thesis';

/** Whether one may buy the same now, as far as the post itself tells. */
export function isSocialPostTradable(post: SocialPost): boolean {
  const { marketRef, thesisType, tradeCard, tradeRef } = post;
  if (thesisType === 'context_only' || !tradeRef || !tradeCard) return false;
  if (marketRef.isTradable === false || isSocialPostResolved(post)) return false;
  return !['closed', 'paused', 'cancelled', 'canceled'].includes(statusWord(marketRef));
}

/** Whether the viewer may buy the same as the author. Nobody tails themselves. */
export const canTail = (post: SocialPost): boolean =>
  !post.author.viewerRelationship.isSelf && isSocialPostTradable(post);

const plainName = (name: string | null | undefined) => name?.trim().toLowerCase().replace(/\s+/g, ' ') ?? '';

const SIDE_WORDS: Readonly<Partial<Record<string, 'YES' | 'NO'>>> = {
  yes: 'YES',
  up: 'YES',
  over: 'YES',
  no: 'NO',
  down: 'NO',
  under: 'NO',
};

/** How the traded outcome ended, whether it was bought or sold. Null while the market is undecided. */
export function getSocialPostOutcomeResult(post: SocialPost): 'resolved' | 'won' | 'lost' | null {
  const { marketRef, tradeCard, tradeRef } = post;
  if (!isSocialPostResolved(post)) return null;
  if (!tradeCard) return 'resolved';
  const winner = plainName(marketRef.winningOutcome);
  const winningSide = SIDE_WORDS[winner];
  const tradedSide = tradeRef?.side ?? tradeCard.side;
  if (winningSide && tradedSide) return winningSide === tradedSide ? 'won' : 'lost';
  const traded = plainName(tradeCard.outcomeLabel);
  if (!winner || !traded) return 'resolved';
  return winner === traded ? 'won' : 'lost';
}

/** Empty where there is no date. */
const formatDay = (text: string | null): string =>
  formatDateAs(text ?? '', { month: 'short', day: 'numeric', year: 'numeric' });

/** The line that tells how a post's market stands. Null when there is nothing to tell. */
export function getSocialPostStatusLabel(post: Pick<SocialPost, 'marketRef'>): string | null {
  const { marketRef } = post;
  if (isSocialPostResolved(post)) {
    const date = formatDay(marketRef.resolvedAt);
    return date
      ? t('social.market.resolvedOn', 'Resolved {{date}}', { date })
      : t('social.market.resolved', 'Resolved');
  }
  const status = marketRef.status?.trim() ?? '';
  if (status === 'checking') return t('social.market.checking', 'Checking market status…');
  if (status === 'status_unavailable')
    return t('social.market.statusUnavailable', 'Market status unavailable');
  const word = status.toLowerCase();
  if (word === 'closed') return t('social.market.closed', 'Market closed');
  if (word === 'paused') return t('social.market.paused', 'Trading paused');
  if (word === 'cancelled' || word === 'canceled') return t('social.market.cancelled', 'Market cancelled');
  if (marketRef.isTradable === false) return t('social.market.untradable', 'Trading unavailable');
  if (!marketRef.endDate) {
    return word && word !== 'open' ? status.charAt(0).toUpperCase() + status.slice(1) : null;
  }
  const date = formatDay(marketRef.endDate);
  return date
    ? t('social.market.resolvesOn', 'Resolves {{date}}', { date })
    : t('social.market.resolves', 'Resolves');
}

export const buildSocialAttribution = (
  { id, author }: Pick<SocialPost, 'id' | 'author'>,
  action: string,
): SocialAttribution => ({ sourcePostId: id, sourceProfileId: author.id, action });

/** What the buy modal needs to buy the same as the author did, at today's price. Null where that can't be done. */
export function buildPredictionBuyPayloadFromSocialPost(
  post: SocialPost,
): PredictionBuyInputActionPayload | null {
  const { author, marketRef, tradeCard, tradeRef } = post;
  if (!tradeRef || !tradeCard || tradeRef.action === 'SELL' || !isSocialPostTradable(post)) return null;
  const { marketId, noTokenId, side } = tradeRef;
  const tokenId = side === 'YES' ? tradeRef.tokenId : noTokenId;
  const entryPrice = readTradeProbability(tradeCard.price);
  if (!side || !tokenId || !tradeRef.tokenId || entryPrice === null) return null;

  // The modal wants the chance of the YES side, whichever side it opens on.
  const probability = side === 'YES' ? entryPrice : 1 - entryPrice;
  const conditionId = tradeRef.conditionId || marketRef.conditionId || undefined;
  return {
    eventTitle: marketRef.title,
    outcome: {
      id: tradeCard.outcomeLabel,
      ...nameOutcomes(tradeCard.outcomeLabel, side),
      probability,
      price: decimalOdds(probability),
      tokenId: tradeRef.tokenId,
      noTokenId: noTokenId ?? undefined,
      outcomeIndex: 0,
      conditionId,
      marketId: marketId === null ? undefined : String(marketId),
    },
    side,
    tokenId,
    negRisk: tradeRef.negRisk,
    eventImageUrl: marketRef.imageUrl ?? undefined,
    platform: tradeRef.platform,
    conditionId,
    marketId: typeof marketId === 'number' ? marketId : undefined,
    shareRoute: marketRef.slug ? { type: 'prediction', slug: marketRef.slug } : undefined,
    socialAttribution: buildSocialAttribution(post, 'tail'),
    // What the author paid: for a thesis, nothing.
    socialSource: isThesis(post)
      ? undefined
      : {
          authorName: getSocialProfileName(author),
          authorHandle: author.username ? `@${author.username}` : shortWallet(author.walletAddress),
          entryPrice,
        },
  };
}

/**
 * A post names only what was traded. When that is the second of two teams, the modal must not call it "Elks · No", and
 * the other side must not read "Elks" as well.
 */
function nameOutcomes(traded: string, side: 'YES' | 'NO'): { label: string; oppositeLabel?: string } {
  if (side === 'YES' || !traded || isYesNoName(traded)) return { label: traded };
  return { label: t('social.post.otherThan', 'Not {{name}}', { name: traded }), oppositeLabel: traded };
}
