import type { ExchangeClient } from '@nktkas/hyperliquid';
import type { signL1Action } from '@nktkas/hyperliquid/signing';
import { onSignedOut } from '@/core/signOut';
import type { Reviewed } from '@/core/wallet/signing/review';
import { createListeners } from '@/platform/listeners';
import { onNetworkSwitch } from './network';

type ActionToSign = Omit<Parameters<typeof signL1Action>[0], 'wallet'>;

/** The one unlocked agent. It lives in memory only. */
export interface AgentSlot {
  /** Sends what the app itself puts together. */
  client: ExchangeClient;
  /** For what somebody else has prepared. */
  signAction(action: Reviewed<ActionToSign>): ReturnType<typeof signL1Action>;
  /** In lower case, like the owner's. */
  agentAddress: string;
  ownerAddress: string | null;
}

type Owner = string | null | undefined;

let slot: AgentSlot | null = null;
const changes = createListeners();

export const normalizeOwner = (owner: Owner): string | null => owner?.trim().toLowerCase() || null;

/** Calls the listener whenever an agent is unlocked or locked. Returns what unsubscribes it. */
export const onAgentSlotChange = changes.subscribe;

export const peekAgentSlot = (): AgentSlot | null => slot;

export function setAgentSlot(next: AgentSlot | null): void {
  if (next === slot) return;
  slot = next;
  changes.emit();
}

/** The slot, if it is this owner's. No owner finds nothing, not even a slot without one. */
export function getAgentSlot(owner: Owner): AgentSlot | null {
  const wanted = normalizeOwner(owner);
  return wanted !== null && slot?.ownerAddress === wanted ? slot : null;
}

export const getAgentExchangeClient = (owner: Owner): ExchangeClient | null =>
  getAgentSlot(owner)?.client ?? null;

export const hasAgentExchangeClient = (owner: Owner): boolean => getAgentSlot(owner) !== null;

/** Locks this owner's agent; without an owner, whichever is unlocked. */
export function clearAgentExchangeClient(owner?: Owner): void {
  if (normalizeOwner(owner) === null || getAgentSlot(owner)) setAgentSlot(null);
}

onSignedOut('hyperliquid agent slot', () => clearAgentExchangeClient());
onNetworkSwitch(() => clearAgentExchangeClient());
