import { digest } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { RampOrder } from './rampOrders.ts';

/** What MoonPay knows of a checkout inside the app, by the token that the backend got for it. */
export interface MoonPaySession {
  ownerId: string;
  /** The person pays without an account at MoonPay. */
  isGuest: boolean;
  /** The one order that the session is bound to; without it, the frame that takes the payment names its own. */
  order?: RampOrder;
}

const sessions = defineState(() => new Map<string, MoonPaySession>());

export function openMoonPaySession(sandbox: Sandbox, session: MoonPaySession): string {
  const token = digest('moonpay session', session.ownerId, sessions(sandbox).size);
  sessions(sandbox).set(token, session);
  return token;
}

export const moonPaySessionOf = (sandbox: Sandbox, token: string): MoonPaySession | undefined =>
  sessions(sandbox).get(token);
