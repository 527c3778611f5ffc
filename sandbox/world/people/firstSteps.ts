import { defineState } from '../../sandbox.ts';

/**
 * Whether the app greets people after they sign in: it asks for a name, an X account and their interests, offers a
 * first prediction and shows what is new. Tests of anything else switch it off; then people have all that behind them.
 */
export const firstSteps = defineState(() => ({ areDue: true }));
