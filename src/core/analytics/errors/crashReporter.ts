import type * as SentryClient from '@sentry/react-native';
import type { UnknownRecord } from '@/core/records';
import { createAnalyticsId } from '../analyticsId';
import { redactSecrets } from '../redactSecrets';
import { reportingSettings } from '../settings';

export type ReportLevel = 'fatal' | 'error' | 'warning' | 'info' | 'debug';

export interface CrashReport {
  error: Error;
  level: ReportLevel;
  tags: Record<string, string>;
  fingerprint: string[];
  contexts: Record<string, UnknownRecord>;
}

let loading: Promise<typeof SentryClient | undefined> | undefined;

/**
 * Loads the crash reporter, if this build has one. It is large, so call this once the first screen is shown;
 * a report that comes earlier starts it as well and waits for it.
 */
export function startCrashReporting(): void {
  void loadClient();
}

/** Hands over a caught error. Gives the report's id, or undefined where no reporter is configured. */
export function reportError({ error, level, tags, fingerprint, contexts }: CrashReport): string | undefined {
  const eventId = createAnalyticsId().replaceAll('-', '');
  const handedOver = withClient((client) => {
    client.withScope((scope) => {
      scope.setLevel(level);
      scope.setTags(tags);
      scope.setFingerprint(fingerprint);
      for (const [name, context] of Object.entries(contexts)) scope.setContext(name, context);
      scope.captureException(error, { event_id: eventId });
    });
  });
  return handedOver ? eventId : undefined;
}

/** Reports something worth knowing that is not an error. */
export function reportMessage(
  message: string,
  details: { level?: ReportLevel; tags?: Record<string, string>; extra?: UnknownRecord } = {},
): void {
  withClient((client) => client.captureMessage(message, details));
}

/** Leaves a note of what happened, which travels with the next report. */
export function leaveBreadcrumb(breadcrumb: {
  category: string;
  message: string;
  level?: ReportLevel;
  data?: UnknownRecord;
}): void {
  withClient((client) => client.addBreadcrumb(breadcrumb));
}

function withClient(work: (client: typeof SentryClient) => void): boolean {
  if (!reportingSettings.crashReportsDsn) return false;
  loadClient()
    .then((client) => client && work(client))
    .catch(() => undefined);
  return true;
}

function loadClient(): Promise<typeof SentryClient | undefined> {
  loading ??= openClient().catch(() => undefined);
  return loading;
}

async function openClient(): Promise<typeof SentryClient | undefined> {
  const dsn = reportingSettings.crashReportsDsn;
  if (!dsn) return undefined;
  const client = await import('@sentry/react-native');
  client.init({
    dsn,
    sendDefaultPii: false,
    // Requests to the backend, the chains and the venues carry no headers of the reporter.
    tracePropagationTargets: [],
    beforeSend: (event) => redactSecrets(event),
    beforeBreadcrumb: (breadcrumb) => redactSecrets(breadcrumb),
  });
  return client;
}
