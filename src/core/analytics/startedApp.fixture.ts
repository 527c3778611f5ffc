import type { CapturedEvent } from '@sandbox/services/analytics/analytics.ts';
import { capturedEvents } from '@sandbox/services/analytics/analytics.ts';
import type { ConnectedSandbox } from '../../../jest/sandbox';

export const CAPTURE_KEY = `tst_${'a1B2'.repeat(11)}`;

type StartedApp = typeof import('./index') & {
  queue: typeof import('./delivery/deliveryQueue');
};

/** The analytics of an app that was just started: memory is empty, what the device stored is still there. */
export function startApp({ configured = true } = {}): StartedApp {
  let app: StartedApp | undefined;
  jest.isolateModules(() => {
    const { reportingSettings } = require('./settings') as typeof import('./settings');
    if (configured) {
      reportingSettings.analyticsOrigin = 'http://localhost:8787';
      reportingSettings.analyticsKey = CAPTURE_KEY;
    }
    app = { ...require('./index'), queue: require('./delivery/deliveryQueue') };
  });
  if (!app) throw new Error('The app did not start');
  return app;
}

/** What reached the analytics service, in order. */
export function arrived(sandbox: ConnectedSandbox): CapturedEvent[] {
  return capturedEvents(sandbox);
}

export function arrivedNames(sandbox: ConnectedSandbox): string[] {
  return arrived(sandbox).map(({ event }) => event);
}

/** No request leaves the device until the returned function is called. */
export function goOffline(): () => void {
  const online = globalThis.fetch;
  globalThis.fetch = () => Promise.reject(new TypeError('Network request failed'));
  return () => {
    globalThis.fetch = online;
  };
}
