import { t } from '@/ui/language';
import { getVisibleTradeSize, readTradeProbability, shortWallet } from '../postModel';
import type { SocialAuthor, SocialPost } from '../postRecords';
import { formatCents, isContextOnly, isSale, isThesis, type OutcomeResult } from './marketTexts';

/** What the backend takes as a note. */
export const MOST_NOTE_CHARACTERS = 280;

export const getNote = ({ commentary }: Pick<SocialPost, 'commentary'>): string => commentary?.trim() ?? '';

export const getHandle = ({ username, walletAddress }: Pick<SocialAuthor, 'username' | 'walletAddress'>) =>
  username ? `@${username}` : shortWallet(walletAddress);

export const getEntryProbability = ({ tradeCard }: Pick<SocialPost, 'tradeCard'>): number | null =>
  tradeCard ? readTradeProbability(tradeCard.price) : null;

export interface AuthorsPick {
  /** What the author did. */
  words: string;
  /** With what, and whether its picture stands before it. */
  outcome?: string;
  hasPicture?: boolean;
}

export function describePick(post: SocialPost, outcome: string, result: OutcomeResult): AuthorsPick {
  if (isContextOnly(post)) return { words: t('social.post.contextOnly', 'Context only') };
  if (isThesis(post)) return { words: t('social.post.leaning', 'Leaning {{outcome}}', { outcome }) };
  return { words: describeTrade(post, result), outcome, hasPicture: true };
}

function describeTrade(post: SocialPost, result: OutcomeResult): string {
  if (isSale(post)) return t('social.post.sold', 'Sold');
  switch (result) {
    case 'won':
      return t('social.post.wonOn', 'Won on');
    case 'lost':
      return t('social.post.lostOn', 'Lost on');
    case 'resolved':
      return t('social.market.resolved', 'Resolved');
    default:
      return t('social.post.bought', 'Bought');
  }
}

/** How much the author traded; a thesis is about the market, not about an amount. */
export const getTradedAmount = (post: SocialPost): string | undefined =>
  post.tradeCard && !isThesis(post) ? getVisibleTradeSize(post.tradeCard) : undefined;

export function getEntryEvidence(post: SocialPost): string | undefined {
  const probability = getEntryProbability(post);
  if (probability === null) return undefined;
  return t('social.post.atPrice', 'at {{price}}', { price: formatCents(probability) });
}

/** What stands before the link when a post is shared. */
export function getShareText(post: SocialPost, outcome: string): string {
  const { words, outcome: traded } = describePick(post, outcome, null);
  const summary =
    post.tradeCard && !isContextOnly(post)
      ? [words, traded].filter(Boolean).join(' ')
      : t('social.share.context', 'Shared market context');
  return `${getNote(post) || summary}\n${post.marketRef.title}`;
}
