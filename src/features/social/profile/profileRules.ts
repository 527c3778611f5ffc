import type { SocialPost, SocialProfile } from '@/core/social/records/postRecords';
import { isSale } from '@/features/posts/card/marketTexts';
import { isThesis } from '@/features/posts/postModel';

/** What is read from a link to a profile, and what its tabs show. */

/** The id that an address names, if it can be one. Ids of 24 hex digits are the same in capitals. */
export function readSocialProfileId(id: string): string | undefined {
  if (!/^[\w:-]{1,128}$/.test(id)) return undefined;
  return /^[0-9a-f]{24}$/i.test(id) ? id.toLowerCase() : id;
}

const PROFILE_TABS = ['trades', 'highlights', 'about'] as const;
export type ProfileTab = (typeof PROFILE_TABS)[number];

/** Links have names of their own for two of the tabs. */
const TABS_OF_LINKS: Readonly<Partial<Record<string, ProfileTab>>> = {
  record: 'highlights',
  activity: 'trades',
};

export const readProfileTab = (tab: string): ProfileTab =>
  PROFILE_TABS.find((own) => own === tab) ??
  (Object.hasOwn(TABS_OF_LINKS, tab) ? TABS_OF_LINKS[tab] : undefined) ??
  'trades';

/** The wallet whose record is shown. A link may choose among a person's own ones, and never brings in another. */
export function pickRecordWallet(
  { verifiedPolymarketAddresses: wallets }: Pick<SocialProfile, 'verifiedPolymarketAddresses'>,
  wanted: string,
): string | undefined {
  const address = wanted.trim().toLowerCase();
  return wallets.find((wallet) => wallet.toLowerCase() === address) ?? wallets[0];
}

export const ACTIVITY_FILTERS = ['All', 'Bought', 'Sold'] as const;
export type ActivityFilter = (typeof ACTIVITY_FILTERS)[number];

/** A thesis is an opinion: nothing was bought or sold with it. */
export const filterActivity = (posts: readonly SocialPost[], filter: ActivityFilter): SocialPost[] =>
  posts.filter((post) => filter === 'All' || (!isThesis(post) && isSale(post) === (filter === 'Sold')));

const MOST_SUBJECTS = 5;

/** The categories of somebody's trades, the most frequent first. */
export function getTradedSubjects(posts: readonly SocialPost[]): string[] {
  const counts = new Map<string, number>();
  for (const post of posts) {
    const subject = post.marketRef.category?.trim().replace(/[-_]+/g, ' ').toLowerCase();
    if (subject && !isThesis(post)) counts.set(subject, (counts.get(subject) ?? 0) + 1);
  }
  return [...counts]
    .sort(([, one], [, other]) => other - one)
    .slice(0, MOST_SUBJECTS)
    .map(([subject]) => subject.charAt(0).toUpperCase() + subject.slice(1));
}
