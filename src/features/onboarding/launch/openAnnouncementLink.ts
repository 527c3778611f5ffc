import type { Href } from 'expo-router';
import { canOpenLink, openLink } from '@/platform/links';

/** Opens where an announcement's button leads. What can't be opened is left alone. */
export async function openAnnouncementLink(
  link: string | undefined,
  push: (path: Href) => void,
): Promise<void> {
  const target = link?.trim() ?? '';
  if (!target) return;
  // Two slashes in front would leave the app.
  if (!target.includes('://')) push(`/${target.replace(/^[/\\]+/, '')}` as Href);
  else if (await canOpenLink(target)) await openLink(target);
}
