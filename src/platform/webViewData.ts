import { type TurboModule, TurboModuleRegistry } from 'react-native';

/** The web view's package has no such function of its own: tools/patchPackages.mjs gives it one. */
interface WebViewModule extends TurboModule {
  clearData?: () => void;
}

/** Forgets who has signed in on other people's pages: all their cookies and storage. */
export function clearWebViewData(): void {
  TurboModuleRegistry.get<WebViewModule>('RNCWebViewModule')?.clearData?.();
}
