import { translate } from '@/core/translate';
import { clearAgentExchangeClient, peekAgentSlot } from '../agentSlot';

/**
 * The exchange no longer lists the agent: it has run out, or enabling trading on another device has put that one's in
 * its place. Nothing was done, so the same may be sent again.
 */
export class AgentEndedError extends Error {
  override name = 'AgentEndedError';
  constructor(cause: unknown) {
    super(translate('hyperliquid.agent.ended', 'Your trading session had ended. Please try again.'), {
      cause,
    });
  }
}

/** Locks the agent if a refusal says that it has ended: unlocking it again has it approved anew. */
export function lockIfEnded(refusal: unknown): AgentEndedError | undefined {
  const words = refusal instanceof Error ? refusal.message.toLowerCase() : '';
  const agentAddress = peekAgentSlot()?.agentAddress;
  if (!agentAddress || !words.includes(`${agentAddress} does not exist`)) return undefined;
  clearAgentExchangeClient();
  return new AgentEndedError(refusal);
}
