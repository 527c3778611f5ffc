import { defineState, type Sandbox } from '../../sandbox.ts';

/** What the stores offer, and which features are on. */
export const appVersion = defineState(() => ({
  android: '1.0.0',
  ios: '1.0.0',
  minRequiredVersion: '1.0.0',
  forceOTA: false,
  message: '',
  features: {
    crossVenuePredictionClusters: true,
    askNuvra: true,
    socialGuilds: true,
    socialCatalysts: true,
    socialMorningDigest: true,
    seasonXp: true,
  } as Record<string, boolean>,
}));

export function appVersions(sandbox: Sandbox): void {
  sandbox.app.get('/api/app-versions', (c) => c.json({ success: true, data: appVersion(sandbox) }));
}
