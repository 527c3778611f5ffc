import * as v from 'valibot';
import { validValues } from '@/core/schemas';
import { createDeviceStore } from '@/core/stores/createStore';
import { removeSecureAgentData } from './keys/secureAgentData';

const Capabilities = v.object({
  builderFeeApproved: v.boolean(),
  hip3Enabled: v.boolean(),
  unifiedAccountEnabled: v.boolean(),
});

const Agent = v.object({
  agentAddress: v.string(),
  /** The kind of wallet that approved the agent, and whose secret encrypts its key. */
  walletType: v.picklist(['mpc', 'eoa']),
  agentName: v.string(),
  capabilities: Capabilities,
  createdAt: v.number(),
  approvedAt: v.number(),
  isActive: v.fallback(v.boolean(), false),
});

export type AgentCapabilities = v.InferOutput<typeof Capabilities>;
export type AgentData = v.InferOutput<typeof Agent>;

export const DEFAULT_AGENT_CAPABILITIES: AgentCapabilities = {
  builderFeeApproved: false,
  hip3Enabled: false,
  unifiedAccountEnabled: false,
};

export function createAgentData(
  agentAddress: string,
  walletType: AgentData['walletType'],
  agentName: string,
  capabilities?: Partial<AgentCapabilities>,
): AgentData {
  const now = Date.now();
  return {
    agentAddress,
    walletType,
    agentName,
    capabilities: { ...DEFAULT_AGENT_CAPABILITIES, ...capabilities },
    createdAt: now,
    approvedAt: now,
    isActive: true,
  };
}

interface AgentState {
  /** By the owner's address in lower case. */
  agents: Record<string, AgentData>;
  getAgent(owner: string): AgentData | undefined;
  setAgent(owner: string, data: AgentData): void;
  removeAgent(owner: string): void;
  hasActiveAgent(owner: string): boolean;
  deactivateAgent(owner: string): void;
  reactivateAgent(owner: string): void;
  updateCapabilities(owner: string, capabilities: Partial<AgentCapabilities>): void;
  reset(): void;
}

type Owner = string | null | undefined;

export const selectAgent = (owner: Owner) => (state: AgentState) =>
  owner ? state.agents[owner.toLowerCase()] : undefined;
export const selectHasActiveAgent = (owner: Owner) => (state: AgentState) =>
  selectAgent(owner)(state)?.isActive === true;
export const selectAgentCapabilities = (owner: Owner) => (state: AgentState) =>
  selectAgent(owner)(state)?.capabilities;
export const selectAgentAddress = (owner: Owner) => (state: AgentState) =>
  selectAgent(owner)(state)?.agentAddress;

/** The public facts of each owner's agent. They outlast a forced sign-out, like the key that they describe. */
export const useHyperliquidAgentStore = createDeviceStore<AgentState>(
  (set, get) => {
    function change(owner: string, fields: (agent: AgentData) => Partial<AgentData>): void {
      const agent = get().getAgent(owner);
      if (agent) get().setAgent(owner, { ...agent, ...fields(agent) });
    }
    return {
      agents: {},
      getAgent: (owner) => selectAgent(owner)(get()),
      setAgent: (owner, data) =>
        set(({ agents }) => ({ agents: { ...agents, [owner.toLowerCase()]: data } })),
      removeAgent(owner) {
        const { [owner.toLowerCase()]: removed, ...agents } = get().agents;
        if (removed) set({ agents });
      },
      hasActiveAgent: (owner) => selectHasActiveAgent(owner)(get()),
      deactivateAgent: (owner) => change(owner, () => ({ isActive: false })),
      reactivateAgent: (owner) => change(owner, () => ({ isActive: true })),
      updateCapabilities: (owner, changed) =>
        change(owner, ({ capabilities }) => ({ capabilities: { ...capabilities, ...changed } })),
      reset: () => set({ agents: {} }),
    };
  },
  {
    name: 'hyperliquid-agent-store',
    version: 1,
    pick: ({ agents }) => ({ agents }),
    schema: v.object({ agents: validValues(Agent) }),
  },
);

/** What a logout removes: every record, and with it every key, which nothing could find any more. */
export async function deleteStoredAgents(evmAddress: string | null): Promise<void> {
  const { agents, reset } = useHyperliquidAgentStore.getState();
  const owners = new Set(Object.keys(agents));
  if (evmAddress) owners.add(evmAddress.toLowerCase());
  await Promise.all([...owners].map(removeSecureAgentData));
  reset();
}
