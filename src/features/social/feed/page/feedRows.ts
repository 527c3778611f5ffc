import type { SocialTimelineItem } from '../followingTimeline';

/** Among the posts of Latest stands one row with other ways to go on. */
export type FeedRow = SocialTimelineItem | { id: 'more-to-explore'; kind: 'more_to_explore' };

const POSTS_BEFORE = 6;

export const withMoreToExplore = (items: readonly SocialTimelineItem[]): FeedRow[] =>
  items.length < POSTS_BEFORE
    ? [...items]
    : [
        ...items.slice(0, POSTS_BEFORE),
        { id: 'more-to-explore', kind: 'more_to_explore' },
        ...items.slice(POSTS_BEFORE),
      ];
