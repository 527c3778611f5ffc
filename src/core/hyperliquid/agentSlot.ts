import type { ExchangeClient } from '@nktkas/hyperliquid';
import type { PrivateKeyAccount } from 'viem/accounts';
import { onSignedOut } from '@/core/signOut';
import { createListeners } from '@/platform/listeners';
import { onNetworkSwitch } from './network';

/** The one unlocked agent. It lives in memory only. */
export interface AgentSlot {
  client: ExchangeClient;
  wallet: PrivateKeyAccount;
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
