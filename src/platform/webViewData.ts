import { type TurboModule, TurboModuleRegistry } from 'react-native';

/** The web view's package has no such function of its own: its mend in `patches` gives it one. */
interface WebViewModule extends TurboModule {
  clearData?: () => Promise<void>;
}

/** Forgets who has signed in on other people's pages: all their cookies and storage. Fails while Android updates its web view. */
export async function clearWebViewData(): Promise<void> {
  await TurboModuleRegistry.get<WebViewModule>('RNCWebViewModule')?.clearData?.();
}
