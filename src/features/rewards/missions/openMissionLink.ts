import type { Href } from 'expo-router';
import { openLink } from '@/platform/links';

/** A page of the app, or an address outside it. Throws when nothing on the device could open it. */
export async function openMissionLink(link: string, push: (href: Href) => void): Promise<void> {
  // The router would take "//elsewhere" for another site.
  if (/^\/(?![/\\])/.test(link)) push(link as Href);
  else if (!(await openLink(link))) throw new Error('Nothing on this device could open the link');
}
