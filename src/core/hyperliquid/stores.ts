/** Both stores in one place, for screens that read the agent and live prices. */
export { useHyperliquidAgentStore } from './agent/agentStore';
export { useHyperliquidStore } from './marketData/marketStore';
