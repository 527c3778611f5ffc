import { useEffect } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useTradingAgent } from '@/core/hyperliquid/agent/useTradingAgent';
import { secureHyperliquidService } from '@/core/hyperliquid/secure/secureHyperliquidService';

/** While the agent is ready, it signs the exchange's actions in place of the person's wallet. */
export function HyperliquidAgentHost(): null {
  const { isAuthenticated } = useAuth();
  const { hasAgent, isAgentReady, getAgentExchangeClient } = useTradingAgent();
  const canSign = isAuthenticated && hasAgent && isAgentReady;

  useEffect(() => {
    if (!canSign) return;
    secureHyperliquidService.setAgentClientResolver(getAgentExchangeClient);
    return () => secureHyperliquidService.clearAgentClient();
  }, [canSign, getAgentExchangeClient]);

  return null;
}
