import * as Linking from 'expo-linking';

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
