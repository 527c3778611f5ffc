import type { Context } from 'hono';
import { digest, Refusal, stableId } from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { type MoonPaySession, moonPaySessionOf } from '../../../world/ramp/moonPaySessions.ts';

/** A card that somebody has stored at MoonPay. */
interface StoredCard {
  id: string;
  brand: string;
  last4: string;
}

const moonPay = defineState(() => ({
  /** People with an account at MoonPay, and their cards; the newest comes first. */
  accounts: new Map<string, StoredCard[]>(),
  /** The session behind each token that a connected account got. */
  connected: new Map<string, MoonPaySession>(),
  /** Guests who have shown who they are, and may pay more. */
  provenGuests: new Set<string>(),
}));

export interface KitCaller extends MoonPaySession {
  /** They have come with their account, not only with the backend's session. */
  isConnected: boolean;
}

export function needKitCaller(sandbox: Sandbox, c: Context): KitCaller {
  const token = c.req.header('authorization')?.replace(/^Bearer /, '') ?? '';
  const connected = moonPay(sandbox).connected.get(token);
  const session = connected ?? moonPaySessionOf(sandbox, token);
  if (!session) throw new Refusal(401, 'unauthorized', 'This checkout has ended.');
  return { ...session, isConnected: connected !== undefined };
}

/** The person signs in to MoonPay, or makes an account there. */
export const connectAccount = (sandbox: Sandbox, { ownerId }: MoonPaySession): void => {
  const { accounts } = moonPay(sandbox);
  accounts.set(ownerId, accounts.get(ownerId) ?? []);
};

/** How the person stands with MoonPay, with credentials for those who have connected. */
export function connectionOf(sandbox: Sandbox, { isConnected: _, ...session }: KitCaller) {
  const { accounts, connected } = moonPay(sandbox);
  if (session.isGuest && !accounts.has(session.ownerId)) {
    return { status: 'connectionRequired', capabilities: { guestCheckout: true } };
  }
  if (!accounts.has(session.ownerId)) return { status: 'connectionRequired' };
  const accessToken = digest('moonpay account', session.ownerId, connected.size);
  connected.set(accessToken, session);
  return { status: 'active', credentials: { accessToken } };
}

export const cardsOf = (sandbox: Sandbox, personId: string): StoredCard[] =>
  moonPay(sandbox).accounts.get(personId) ?? [];

export function storeCard(sandbox: Sandbox, personId: string, number: string): StoredCard {
  const cards = cardsOf(sandbox, personId);
  const last4 = number.slice(-4);
  const known = cards.find((card) => card.last4 === last4);
  if (known) return known;
  const card = { id: stableId('moonpay card', personId, last4), brand: 'Visa', last4 };
  moonPay(sandbox).accounts.set(personId, [card, ...cards]);
  return card;
}

export const isProvenGuest = (sandbox: Sandbox, personId: string): boolean =>
  moonPay(sandbox).provenGuests.has(personId);

export const proveGuest = (sandbox: Sandbox, personId: string): void => {
  moonPay(sandbox).provenGuests.add(personId);
};
