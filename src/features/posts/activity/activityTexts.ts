import { formatPriceCentsWhole } from '@/core/figures';
import { formatTimeAgo } from '@/core/markets/texts/timeTexts';
import { serverNow } from '@/core/serverClock';
import type { SocialPost } from '@/core/social/records/postRecords';
import { t } from '@/ui/language';
import { isSale } from '../card/marketTexts';
import { getEntryProbability } from '../card/postTexts';
import { getSocialPostOutcomeResult, isThesis } from '../postModel';

/** "Bought · Entry 63¢ · 2h ago". */
export function getActivitySummary(post: SocialPost, now = serverNow()): string {
  const age = formatTimeAgo(Date.parse(post.executedAt ?? post.createdAt), now);
  // Authors find their own private posts among the public ones.
  const mark = post.visibility === 'private' && t('social.post.private', 'Private');
  return [describeTrade(post), age, mark].filter(Boolean).join(' · ');
}

function describeTrade(post: SocialPost): string {
  if (!post.tradeCard || isThesis(post)) return t('social.profile.activity.thesis', 'Market thesis');
  const done = isSale(post) ? t('social.post.sold', 'Sold') : t('social.post.bought', 'Bought');
  const probability = getEntryProbability(post);
  if (probability === null) return done;
  const price = formatPriceCentsWhole(probability);
  return isSale(post)
    ? `${done} · ${t('social.market.exitAt', 'Exit {{price}}', { price })}`
    : `${done} · ${t('social.market.entryAt', 'Entry {{price}}', { price })}`;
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
