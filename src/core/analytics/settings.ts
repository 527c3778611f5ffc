/**
 * Where events and crash reports go: settings of the build. Without them nothing is recorded or sent.
 * Each is written out in full, because the bundler puts its value here.
 */
export const reportingSettings = {
  analyticsOrigin: process.env.EXPO_PUBLIC_ANALYTICS_ORIGIN || undefined,
  analyticsKey: process.env.EXPO_PUBLIC_ANALYTICS_KEY || undefined,
  crashReportsDsn: process.env.EXPO_PUBLIC_CRASH_REPORTS_DSN || undefined,
};
