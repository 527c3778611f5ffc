import type { DepositWalletTypedData } from '@/core/chains/venue/depositWallet';
import type { PolymarketOrderToSign } from '@/core/chains/venue/orderTypedData';
import type { PreparedHip4Action } from '@/core/hyperliquid/clients';
import { loadClients } from '@/core/hyperliquid/loadClients';
import type { TypedData } from '@/core/hyperliquid/secure/signerGuard';
import { signPurchaseAgentOrder } from './agent/purchaseAgent';
import type { PurchaseSigners } from './executePurchase';

const loadPolymarket = async () =>
  (await import('@/core/chains/venue/securePolymarketService')).securePolymarketService;
const loadHyperliquid = async () =>
  (await import('@/core/hyperliquid/secure/secureHyperliquidService')).secureHyperliquidService;

/** The person's wallet signs, and for a HIP-4 order their agent. Each signer refuses what it cannot read. */
export const purchaseSigners = (bootstrapHip4Agent: boolean): PurchaseSigners => ({
  signPolymarketSource: async (typedData, owner) =>
    (await loadPolymarket()).signDepositWalletTypedData(typedData as DepositWalletTypedData, owner),
  signHip4Source: async (typedData, owner) =>
    (await loadHyperliquid()).signHyperliquidTypedData(typedData as TypedData, owner),
  signPolymarketTarget: async (order) =>
    (await loadPolymarket()).signPolymarketOrder(order as unknown as PolymarketOrderToSign),
  async signHip4Target(action, owner) {
    const prepared = action as unknown as PreparedHip4Action;
    if (bootstrapHip4Agent) return signPurchaseAgentOrder(owner, prepared);
    return (await loadClients()).signPreparedHip4Action(owner, prepared);
  },
});
