import { useRampStore } from '../../catalog/rampStore';

/** Resolves as soon as nobody is loading the tokens that can be bought. */
export function waitForRampTokenCatalogToSettle(): Promise<void> {
  return new Promise((resolve) => {
    const check = () => {
      const { isInitializing, isLoadingTokens } = useRampStore.getState();
      if (isInitializing || isLoadingTokens) return;
      stop();
      resolve();
    };
    const stop = useRampStore.subscribe(check);
    check();
  });
}
