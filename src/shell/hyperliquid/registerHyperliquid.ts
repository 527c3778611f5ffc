import { deleteStoredAgents } from '@/core/hyperliquid/agent/agentStore';
import { onLogout } from '@/core/signOut';
import { removePurchaseAgent } from '@/core/trading/purchases/agent/purchaseAgentRecord';

/** What must work even when nothing else of the exchange was loaded in this run. */
export function registerHyperliquid(): void {
  onLogout('hyperliquid agent', deleteStoredAgents);
  onLogout('purchase agent', removePurchaseAgent);
}
