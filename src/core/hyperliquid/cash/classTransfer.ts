import { normalizeOwner } from '../agentSlot';
import { HYPERLIQUID_SIGNATURE_CHAIN_ID } from '../network';
import { secureHyperliquidService } from '../secure/secureHyperliquidService';
import { awaitVerdict } from '../secure/unknownOutcome';

/** A move of USDC between the spot and the perps balance of one account. */
export interface UsdClassTransfer {
  amount: string;
  toPerp: boolean;
}

/** The address whose money is meant, in lower case. */
export function requireHyperliquidEconomicOwner(address: string | null | undefined): string {
  const owner = normalizeOwner(address);
  if (!owner) throw new Error('No Hyperliquid account selected.');
  if (!/^0x[\da-f]{40}$/.test(owner)) throw new Error('Invalid Hyperliquid account.');
  return owner;
}

/** The exchange takes this from the owner's wallet only, never from an agent. */
export async function defaultExecuteUsdClassTransfer({
  user,
  amount,
  toPerp,
}: UsdClassTransfer & { user: string }): Promise<void> {
  await secureHyperliquidService.withHyperliquidExchangeClient(
    (client) => awaitVerdict(client.usdClassTransfer({ amount, toPerp })),
    {
      forceUserWallet: true,
      signatureChainId: HYPERLIQUID_SIGNATURE_CHAIN_ID,
      expectedOwnerAddress: requireHyperliquidEconomicOwner(user),
    },
  );
}
