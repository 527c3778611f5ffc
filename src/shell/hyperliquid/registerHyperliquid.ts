import { deleteStoredAgents } from '@/core/hyperliquid/agent/agentStore';
import { noteOwner } from '@/core/session/owner';
import { onLogout } from '@/core/signOut';
import { removePurchaseAgent } from '@/core/trading/purchases/agent/purchaseAgentRecord';
import { provideHyperliquidSteps } from '@/core/wallet/secure/hyperliquidSteps';

/** What must work even when nothing else of the exchange was loaded in this run. */
export function registerHyperliquid(): void {
  onLogout('hyperliquid agent', deleteStoredAgents);
  onLogout('purchase agent', removePurchaseAgent);
  provideHyperliquidSteps(async (item) => {
    const { secureHyperliquidService } = await noteOwner().settle(
      import('@/core/hyperliquid/secure/secureHyperliquidService'),
    );
    return secureHyperliquidService.executeHyperliquidRelayStep(item);
  });
}
