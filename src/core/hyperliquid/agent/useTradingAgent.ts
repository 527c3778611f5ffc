import { useAuth } from '@/core/auth/AuthProvider';
import { selectHasMPCWallet, useMPCStore } from '@/core/wallet/mpcStore';
import { getAgentExchangeClient } from '../agentSlot';
import { useHyperliquidAgent } from './useHyperliquidAgent';
import { useMPCHyperliquidAgent } from './useMPCHyperliquidAgent';

export type TradingAgent = ReturnType<typeof useMPCHyperliquidAgent>;

/** The signed-in person's agent in one shape, whichever kind of wallet they have. */
export function useTradingAgent(): TradingAgent {
  const isMPC = useMPCStore(selectHasMPCWallet);
  const { walletInfo } = useAuth();
  const mpcAgent = useMPCHyperliquidAgent();
  const { status, agentAddress, isReady, isLoading, error, capabilities, ...operations } =
    useHyperliquidAgent();
  if (isMPC) return mpcAgent;

  const hasAgent = agentAddress !== null;
  return {
    ...operations,
    hasAgent,
    agentAddress: agentAddress ?? undefined,
    needsUnlock: hasAgent && !isReady,
    isAgentReady: isReady,
    needsDexAbstraction: isReady && !capabilities.hip3Enabled,
    isSettingUp: status === 'setting_up',
    isUnlocking: isLoading && hasAgent,
    isEnablingDexAbstraction: false,
    error: error ?? undefined,
    getAgentExchangeClient: async (owner) => getAgentExchangeClient(owner ?? walletInfo?.bnbAddress),
  };
}
