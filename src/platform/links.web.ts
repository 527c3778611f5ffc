const opensOutside = new Set(['https:', 'http:', 'mailto:', 'tel:', 'sms:']);

/** Anything else could run as a script of this page. */
const isOpenedOutside = (url: string): boolean =>
  URL.canParse(url) && opensOutside.has(new URL(url).protocol);

/** Opens an address outside the app. False when the browser refused. */
export async function openLink(url: string): Promise<boolean> {
  if (!isOpenedOutside(url)) return false;
  const opened = window.open(url, '_blank');
  if (!opened) return false;
  opened.opener = null;
  return true;
}

/**
 * The same with an address that is still being asked for. Safari opens windows only in answer to a press, not to what a
 * server says after it: so the window comes first, and goes again when there is no address.
 */
export async function openLinkOnceKnown(asking: Promise<string | null>, look?: string): Promise<boolean> {
  const opened = window.open('', '_blank', look);
  const url = await asking.catch((failure) => {
    opened?.close();
    throw failure;
  });
  if (!opened || !url || !isOpenedOutside(url)) {
    opened?.close();
    return false;
  }
  opened.opener = null;
  opened.location.href = url;
  return true;
}

/** Shows a page of the web over the app. A browser has its tabs for that. */
export const openPageOverApp = openLink;

/** Of a page's permissions, only the browser's own buttons lead to the settings. */
export const openAppSettings: (() => Promise<void>) | undefined = undefined;

/** Whether something on the device opens links of this kind. Of other apps a browser tells nothing. */
export async function canOpenLink(url: string): Promise<boolean> {
  return isOpenedOutside(url);
}

/** The link that started the app, if one did. A page that is reloaded, or come back to, only shows where somebody was. */
export async function getInitialLink(): Promise<string | null> {
  const [load] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  if (load?.type === 'reload' || load?.type === 'back_forward') return null;
  // By now a redirect may have changed the address.
  return load?.name ?? window.location.href;
}

/** Calls the listener with every link that reaches the running app. A browser reloads the page instead. */
export function subscribeToLinks(_listener: (url: string) => void): () => void {
  return () => undefined;
}

/** A link that opens this app at a path. */
export function createAppLink(path: string, params?: Record<string, string>): string {
  const link = new URL(path.replace(/^\/*/, '/'), window.location.origin);
  for (const [name, value] of Object.entries(params ?? {})) link.searchParams.set(name, value);
  return link.href;
}
