import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { captureHandledError } from '@/core/analytics';
import type { UnknownRecord } from '@/core/records';
import { getAccessToken, onUnauthorized, restore } from '@/core/session';
import { API_TIMEOUT, SERVER_URL } from './environment';
import { NuvraSDK } from './NuvraSDK';
import { secureStorage } from './secureStorage';
import { backgroundTasks, sdkInitializers } from './startUp';

interface SdkState {
  /** Null until it is built, and for good when that failed: callers then have nothing to ask. */
  sdk: NuvraSDK | null;
  isInitialized: boolean;
  isLoading: boolean;
  error: string | null;
}

interface NuvraSDKContextValue extends SdkState {
  /** Never fails: a person's feedback is not worth an error message. */
  submitFeedback(feedback: UnknownRecord): Promise<void>;
}

const NuvraSDKContext = createContext<NuvraSDKContextValue>({
  sdk: null,
  isInitialized: false,
  isLoading: false,
  error: null,
  submitFeedback: async () => undefined,
});

function buildSdk(): SdkState {
  try {
    const sdk = new NuvraSDK(
      { baseUrl: SERVER_URL, timeout: API_TIMEOUT, auth: { getAccessToken, onUnauthorized } },
      secureStorage,
    );
    for (const initialize of sdkInitializers) initialize(sdk);
    return { sdk, isInitialized: true, isLoading: false, error: null };
  } catch (error) {
    captureHandledError(error, { location: 'NuvraSDKProvider.initSDK' });
    const message = error instanceof Error ? error.message : 'Failed to initialize SDK';
    return { sdk: null, isInitialized: false, isLoading: false, error: message };
  }
}

/** Builds the app's one SDK and gives it to every screen through `useNuvraSDK`. Its children are always drawn. */
export function NuvraSDKProvider({ children }: { children: ReactNode }) {
  const [state, setState] = useState<SdkState>({
    sdk: null,
    isInitialized: false,
    isLoading: true,
    error: null,
  });
  const { sdk } = state;

  useEffect(() => {
    // Every request waits for the session by itself.
    restore().catch(() => undefined);
    setState(buildSdk());
  }, []);

  useEffect(() => {
    if (!sdk) return;
    const stops = backgroundTasks.map((start) => start(sdk));
    return () => {
      for (const stop of stops) stop?.();
    };
  }, [sdk]);

  const submitFeedback = async (feedback: UnknownRecord) => {
    await sdk?.app.submitFeedback(feedback).catch(() => undefined);
  };
  return <NuvraSDKContext value={{ ...state, submitFeedback }}>{children}</NuvraSDKContext>;
}

export function useNuvraSDK(): NuvraSDKContextValue {
  return useContext(NuvraSDKContext);
}
