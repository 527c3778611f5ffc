/*
 * Tells the app which versions exist, which is the lowest that may run and which features are on.
 * One state object for each sandbox holds it all: the route reads it, and two levers change it in
 * place.
 */
import { addLever, field } from '../../levers.ts';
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
  // Both levers hold on to this object, so it has to be changed and not replaced; otherwise they
  // and the route would drift apart.
  const state = appVersion(sandbox);
  const takesAWhile = 'An app asks again after five minutes.';
  addLever(sandbox, {
    path: '/app-versions',
    name: 'Force an update',
    about: `Sets the lowest version that may run, or demands the newest bundle. ${takesAWhile}`,
    fields: {
      minRequiredVersion: field.optional(field.text('Minimum version', { example: '2.0.0' })),
      forceOTA: field.optional(field.yesOrNo('Demand the newest bundle')),
      message: field.optional(field.text('Message')),
    },
    // Fields left out keep their present value, except the message, which is cleared so that an
    // old text does not linger.
    run({ minRequiredVersion = state.minRequiredVersion, forceOTA = state.forceOTA, message = '' }) {
      Object.assign(state, { minRequiredVersion, forceOTA, message });
      return { message: `The minimum is ${minRequiredVersion}; forceOTA is ${forceOTA}.` };
    },
  });
  // The flags on offer are the keys that exist when the levers are set up.
  addLever(sandbox, {
    path: '/flags',
    name: 'Switch a feature',
    about: `Turns a feature flag on or off. ${takesAWhile}`,
    fields: { flag: field.oneOf('Flag', Object.keys(state.features)), on: field.yesOrNo('On') },
    run({ flag, on }) {
      state.features[flag] = on;
      return { message: `${flag} is ${on ? 'on' : 'off'}.` };
    },
  });
}
