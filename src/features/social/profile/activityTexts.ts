import { formatPriceCentsWhole } from '@/features/positions/scoreboard/scoreboardTexts';
import { formatTimeAgo } from '@/features/traders/traderFormat';
import { t } from '@/ui/language';
import { isSale, isThesis } from '../posts/card/marketTexts';
import { getEntryProbability } from '../posts/card/postTexts';
import { getSocialPostOutcomeResult } from '../posts/postModel';
import type { SocialPost } from '../posts/postRecords';

/** "Bought · Entry 63¢ · 2h ago". */
export function getActivitySummary(post: SocialPost): string {
  return `${describeTrade(post)} · ${formatTimeAgo(Date.parse(post.executedAt ?? post.createdAt))}`;
}

function describeTrade(post: SocialPost): string {
  const probability = getEntryProbability(post);
  if (probability === null || isThesis(post)) return t('social.profile.activity.thesis', 'Market thesis');
  const price = formatPriceCentsWhole(probability);
  return isSale(post)
    ? `${t('social.post.sold', 'Sold')} · ${t('social.market.exitAt', 'Exit {{price}}', { price })}`
    : `${t('social.post.bought', 'Bought')} · ${t('social.market.entryAt', 'Entry {{price}}', { price })}`;
}

/** How things stand with it today. */
export function getActivityState(post: SocialPost): string {
  if (isSale(post) && !isThesis(post)) return t('social.profile.activity.sold', 'Sold position');
  switch (getSocialPostOutcomeResult(post)) {
    case 'won':
      return t('social.profile.activity.won', 'Outcome won');
    case 'lost':
      return t('social.profile.activity.lost', 'Outcome lost');
    case 'resolved':
      return t('social.market.resolved', 'Resolved');
    default:
      return t('social.profile.activity.open', 'Open discussion');
  }
}
