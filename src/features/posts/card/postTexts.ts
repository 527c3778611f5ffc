import { formatPriceCentsWhole } from '@/core/figures';
import { shortWallet } from '@/core/social/names';
import type { SocialAuthor, SocialPost } from '@/core/social/records/postRecords';
import { getVisibleTradeSize } from '@/core/social/records/tradeSize';
import { t } from '@/ui/language';
import { isThesis, readTradeProbability } from '../postModel';
import { isCall, isContextOnly, isSale, type OutcomeResult } from './marketTexts';

/** What the backend takes as a note. */
export const MOST_NOTE_CHARACTERS = 280;

export const getNote = ({ commentary }: Pick<SocialPost, 'commentary'>): string => commentary?.trim() ?? '';

export const getAuthorHandle = ({
  username,
  walletAddress,
}: Pick<SocialAuthor, 'username' | 'walletAddress'>) =>
  username ? `@${username}` : shortWallet(walletAddress);

export const getEntryProbability = ({ tradeCard }: Pick<SocialPost, 'tradeCard'>): number | null =>
  tradeCard ? readTradeProbability(tradeCard.price) : null;

/** What the author did, such as "Won on Yes". */
export function describePostPick(post: SocialPost, outcome: string, result: OutcomeResult): string {
  if (isContextOnly(post)) return t('social.post.contextOnly', 'Context only');
  if (isThesis(post)) return t('social.post.leaning', 'Leaning {{outcome}}', { outcome });
  if (isSale(post)) return t('social.market.soldSpoken', 'Sold {{outcome}}', { outcome });
  // Whether it was bought or sold is not known.
  if (!post.tradeRef) return outcome;
  switch (result) {
    case 'won':
      return t('social.post.wonOutcome', 'Won on {{outcome}}', { outcome });
    case 'lost':
      return t('social.post.lostOutcome', 'Lost on {{outcome}}', { outcome });
    case 'resolved':
      return t('social.post.resolvedOutcome', 'Resolved {{outcome}}', { outcome });
    default:
      return t('social.market.boughtSpoken', 'Bought {{outcome}}', { outcome });
  }
}

/** How much the author traded; a thesis is about the market, not about an amount. */
export const getTradedAmount = (post: SocialPost): string | undefined =>
  post.tradeCard && !isThesis(post) ? getVisibleTradeSize(post.tradeCard) : undefined;

/** The position that the author has shown along with the post, where the market's terms don't tell it. */
export function describeAttachedPosition(post: SocialPost): string | undefined {
  const { positionAttachment, tradeCard } = post;
  const isInTerms = isThesis(post) && !isContextOnly(post) && tradeCard !== null;
  if (!positionAttachment || isInTerms) return undefined;
  const size = getVisibleTradeSize(positionAttachment);
  return t('social.market.positionSpoken', 'Position {{size}}', { size });
}

/** The price that the author traded at, after the amount where one is given: "$250 at 42¢". */
export function describeEntry(post: SocialPost, amount: string | undefined): string | undefined {
  const probability = getEntryProbability(post);
  if (probability === null) return amount;
  const price = formatPriceCentsWhole(probability);
  return amount === undefined
    ? t('social.post.atPrice', 'at {{price}}', { price })
    : t('social.post.amountAtPrice', '{{amount}} at {{price}}', { amount, price });
}

/** What stands before the link when a post is shared. */
export function getShareText(post: SocialPost, outcome: string): string {
  const summary = isCall(post)
    ? describePostPick(post, outcome, null).trim()
    : t('social.share.context', 'Shared market context');
  return `${getNote(post) || summary}\n${post.marketRef.title}`;
}
