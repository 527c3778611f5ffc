import { openAuthSessionAsync } from 'expo-web-browser';
import { createAppLink } from './links';

/** "dismissed" when the person closed the page, "failed" when it could not be shown. */
export type AuthSessionResult =
  { type: 'answered'; url: string } | { type: 'dismissed' } | { type: 'failed' };

/** Where another service's page sends people back to. */
export const getAuthReturnAddress = (): string => createAppLink('');

/**
 * Shows another service's page over the app until it leads back to the return address. Called at the press, while its
 * address is still being asked for. Null shows nothing.
 */
export async function openAuthSession(asking: Promise<string | null>): Promise<AuthSessionResult> {
  const url = await asking;
  if (url === null) return { type: 'dismissed' };
  const result = await openAuthSessionAsync(url, getAuthReturnAddress());
  if (result.type === 'success' && 'url' in result) return { type: 'answered', url: result.url };
  const isLeft = result.type === 'cancel' || result.type === 'dismiss';
  return { type: isLeft ? 'dismissed' : 'failed' };
}
