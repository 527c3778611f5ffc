/** What this run of the app knows of agents. All hooks share it; every key in it is an owner in lower case. */
import { useSyncExternalStore } from 'react';
import { onSignedOut } from '@/core/signOut';
import { createListeners } from '@/platform/listeners';
import { clearAgentExchangeClient, hasAgentExchangeClient, onAgentSlotChange } from '../agentSlot';
import { onNetworkSwitch } from '../network';
import { useHyperliquidAgentStore } from './agentStore';
import { removeSecureAgentData } from './keys/secureAgentData';

const mpcAgentSessionCache = new Map<string, string>();
const hip3EnabledOwners = new Set<string>();
export const unifiedCheckedOwners = new Set<string>();
export const referralCheckedOwners = new Set<string>();

const changes = createListeners();
onAgentSlotChange(changes.emit);

/** A switch of network keeps the key and drops the client, and the agent must be unlocked again. */
export const isMPCAgentUnlocked = (owner: string): boolean =>
  mpcAgentSessionCache.has(owner.toLowerCase()) && hasAgentExchangeClient(owner);

export function rememberMPCAgentKey(owner: string, privateKey: string): void {
  mpcAgentSessionCache.set(owner.toLowerCase(), privateKey);
  changes.emit();
}

export const isHip3Enabled = (owner: string): boolean => hip3EnabledOwners.has(owner.toLowerCase());

export function rememberHip3Enabled(owner: string): void {
  hip3EnabledOwners.add(owner.toLowerCase());
  changes.emit();
}

/** Follows one fact of an owner's session; false without an owner. */
export function useSessionFact(read: (owner: string) => boolean, owner: string | undefined): boolean {
  return useSyncExternalStore(changes.subscribe, () => owner !== undefined && read(owner));
}

/** Forgets an owner's agent everywhere on this device. The exchange lists it until the next one is approved. */
export async function discardAgent(owner: string): Promise<void> {
  useHyperliquidAgentStore.getState().removeAgent(owner);
  mpcAgentSessionCache.delete(owner.toLowerCase());
  clearAgentExchangeClient(owner);
  changes.emit();
  await removeSecureAgentData(owner);
}

export function clearMPCAgentSessionCache(): void {
  mpcAgentSessionCache.clear();
  clearAgentExchangeClient();
  changes.emit();
}

/** A seed wallet's agent key is held by its client alone. */
export const clearAgentSession = (): void => clearAgentExchangeClient();

onSignedOut('hyperliquid agent keys', clearMPCAgentSessionCache);

onNetworkSwitch(() => {
  for (const owners of [hip3EnabledOwners, unifiedCheckedOwners, referralCheckedOwners]) owners.clear();
  changes.emit();
});
