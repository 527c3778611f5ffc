import { type Href, router } from 'expo-router';
import { openLink } from '@/platform/links';

/** Opens what a mission is about: a screen of the app or an address outside it. */
export function openMission(deepLink: string | undefined): void {
  if (!deepLink) return;
  if (/^\/(?![/\\])/.test(deepLink)) router.push(deepLink as Href);
  else void openLink(deepLink);
}
