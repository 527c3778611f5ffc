import type { SocialPost, SocialProfile } from '@/core/social/records/postRecords';

export type SocialProfileListItem =
  | { id: 'profile-hero'; type: 'hero'; profile: SocialProfile }
  | { id: 'profile-tabs'; type: 'tabs' }
  | { id: 'profile-about'; type: 'about'; profile: SocialProfile }
  | { id: 'profile-highlights'; type: 'highlights' }
  | { id: string; type: 'post'; post: SocialPost };

/** The rows of a profile's page: who it is, the tabs, and what the chosen tab shows. */
export function buildSocialProfileListItems(
  profile: SocialProfile,
  posts: readonly SocialPost[],
  tab: string,
): SocialProfileListItem[] {
  const items: SocialProfileListItem[] = [
    { id: 'profile-hero', type: 'hero', profile },
    { id: 'profile-tabs', type: 'tabs' },
  ];
  if (tab === 'about') return [...items, { id: 'profile-about', type: 'about', profile }];
  if (tab === 'highlights') return [...items, { id: 'profile-highlights', type: 'highlights' }];
  return [...items, ...posts.map((post) => ({ id: post.id, type: 'post' as const, post }))];
}
