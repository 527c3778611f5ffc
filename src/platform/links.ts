import * as Linking from 'expo-linking';
import { openBrowserAsync } from 'expo-web-browser';

/** Opens an address outside the app. False when nothing on the device could. */
export async function openLink(url: string): Promise<boolean> {
  try {
    await Linking.openURL(url);
    return true;
  } catch {
    return false;
  }
}

/**
 * The same with an address that is still being asked for, for which a browser opens its window now. Null opens nothing.
 */
export async function openLinkOnceKnown(asking: Promise<string | null>, _window?: string): Promise<boolean> {
  const url = await asking;
  return url !== null && openLink(url);
}

/** Shows a page of the web over the app, in the device's own browser. False when it could not. */
export async function openPageOverApp(url: string): Promise<boolean> {
  try {
    await openBrowserAsync(url);
    return true;
  } catch {
    return false;
  }
}

/** Opens the device's own settings of this app, where its permissions are. Browsers have none that a page could open. */
export const openAppSettings: (() => Promise<void>) | undefined = Linking.openSettings;

/**
 * Whether something on the device opens links of this kind. For another app's own scheme the answer is only true when
 * app.config.ts declares it.
 */
export async function canOpenLink(url: string): Promise<boolean> {
  return Linking.canOpenURL(url).catch(() => false);
}

/** The link that started the app, if one did. */
export function getInitialLink(): Promise<string | null> {
  return Linking.getInitialURL();
}

/** Calls the listener with every link that reaches the running app. */
export function subscribeToLinks(listener: (url: string) => void): () => void {
  const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
  return () => subscription.remove();
}

/** A link that opens this app at a path. */
export function createAppLink(path: string, params?: Record<string, string>): string {
  return Linking.createURL(path, { queryParams: params });
}
