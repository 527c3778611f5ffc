import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { AuthProvider } from '@/core/auth/AuthProvider';
import { queryClient } from '@/core/query';
import { NuvraSDKProvider } from '@/core/sdk/NuvraSDKProvider';
import { MPCWalletProvider } from '@/core/wallet/MPCWalletProvider';
import { TraderInsightsProvider } from '@/features/traders/highlights/TraderInsightsProvider';
import { joinTestApp, type TestApp, type TestAppOptions } from './testApp';

/**
 * Runs a hook inside the app's data providers, without router or screens. Quick answers may be in `result` already;
 * `firstResult` is what the first frame showed. See `startTestApp` for the options.
 */
export async function renderAppHook<Result, Props>(
  hook: (props: Props) => Result,
  { initialProps, ...options }: TestAppOptions & { initialProps?: Props } = {},
) {
  const app = await joinTestApp(options, cleanup);
  const results: Result[] = [];
  const watched = (props: Props) => {
    const result = hook(props);
    results.push(result);
    return result;
  };
  const view = await act(async () => renderHook(watched, { initialProps, wrapper: DataProviders }));
  return rendered(app, { ...view, firstResult: results[0] as Result });
}

function DataProviders({ children }: { children: ReactNode }) {
  return (
    <QueryClientProvider client={queryClient}>
      <NuvraSDKProvider>
        <TraderInsightsProvider>
          <AuthProvider>
            <MPCWalletProvider>{children}</MPCWalletProvider>
          </AuthProvider>
        </TraderInsightsProvider>
      </NuvraSDKProvider>
    </QueryClientProvider>
  );
}

/** The app together with what was rendered in it; React has caught up when a sign-in or sign-out settles. */
export function rendered<View extends object>(app: TestApp, view: View): View & TestApp {
  const drawn = {
    ...view,
    sandbox: app.sandbox,
    signIn: (email?: string) => act(() => app.signIn(email)),
    signOut: () => act(() => app.signOut()),
  };
  // Not enumerable, so that spreading the result is safe for a guest.
  return Object.defineProperty(drawn, 'person', { get: () => app.person }) as View & TestApp;
}
