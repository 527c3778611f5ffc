import { openAuthSessionAsync } from 'expo-web-browser';

/**
 * Shows a page over the app, signed in wherever the person's browser is, and settles when they close it. Rejects when
 * it cannot be opened. Called at the press, whatever the address still waits for.
 */
export async function openBrowserSession(asking: Promise<string>): Promise<void> {
  await openAuthSessionAsync(await asking, null, { preferEphemeralSession: false });
}
