import { openAuthSessionAsync } from 'expo-web-browser';

/**
 * Shows a page over the app, signed in wherever the person's browser is, and settles when they close it. Rejects when
 * it cannot be opened.
 */
export async function openBrowserSession(url: string): Promise<void> {
  await openAuthSessionAsync(url, null, { preferEphemeralSession: false });
}
