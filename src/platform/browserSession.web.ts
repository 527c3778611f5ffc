import { openLinkOnceKnown } from './links';

/** A browser doesn't tell when the page is closed, so this settles as soon as it is open. */
export async function openBrowserSession(asking: Promise<string>): Promise<void> {
  if (!(await openLinkOnceKnown(asking))) throw new Error('The browser refused the window');
}
