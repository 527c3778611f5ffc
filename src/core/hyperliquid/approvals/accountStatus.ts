import { serverNow } from '@/core/serverClock';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { loadInfoClient } from '../loadClients';
import {
  type BuilderConfig,
  fetchBuilderConfig,
  parseMaxBuilderFeeValue,
  tenthsBpsToDecimal,
} from './builderConfig';

/** An approval that ends this soon is renewed. */
const RENEWAL_THRESHOLD_MS = 24 * 60 * 60 * 1000;

export interface AgentApprovalStatus {
  isApproved: boolean;
  isExpired: boolean;
  isExpiringSoon: boolean;
  needsReapproval: boolean;
  /** Of a listed agent; null when it never expires. */
  validUntil?: number | null;
}

const NOT_FOUND = { isApproved: false, isExpired: false, isExpiringSoon: false };

/**
 * Whether the exchange still lists this agent, and for how long. A list that can't be read says neither that it is approved nor
 * that it isn't.
 */
export async function verifyAgentApproval(owner: string, agentAddress: string): Promise<AgentApprovalStatus> {
  const agents = await readAgents(owner).catch(() => undefined);
  if (!agents) return { ...NOT_FOUND, needsReapproval: false };
  const agent = agents.find(({ address }) => sameEvmAddress(address, agentAddress));
  if (!agent) return { ...NOT_FOUND, needsReapproval: true };
  const { validUntil } = agent;
  const timeLeft = (validUntil ?? Number.POSITIVE_INFINITY) - serverNow();
  const isExpiringSoon = timeLeft <= RENEWAL_THRESHOLD_MS;
  return {
    isApproved: true,
    isExpired: timeLeft <= 0,
    isExpiringSoon,
    needsReapproval: isExpiringSoon,
    validUntil,
  };
}

const readAgents = async (user: string) => (await loadInfoClient()).extraAgents({ user });

interface BuilderFeeStatus {
  /** The approved maximum covers the fee that orders carry. */
  isApproved: boolean;
  /** The approved maximum as a fraction. */
  maxFeeRate: number;
  maxFeePercent: number;
}

export async function fetchBuilderFeeStatus(user: string): Promise<BuilderFeeStatus> {
  const [config, info] = await Promise.all([fetchBuilderConfig(), loadInfoClient()]);
  const approved = await info.maxBuilderFee({ user, builder: config.builderAddress });
  return feeStatusOf(parseMaxBuilderFeeValue(approved), config);
}

/** Once the exchange has accepted the approval of this configuration. */
export const acceptedFeeStatus = (config: BuilderConfig): BuilderFeeStatus =>
  feeStatusOf(Math.round(parseMaxBuilderFeeValue(config.maxBuilderFeeRate) * 1000), config);

const feeStatusOf = (approved: number, { builderFee }: BuilderConfig): BuilderFeeStatus => ({
  isApproved: approved > 0 && approved >= builderFee,
  maxFeeRate: tenthsBpsToDecimal(approved),
  maxFeePercent: approved / 1000,
});

export interface HyperliquidAbstractionCapabilities {
  unifiedAccountEnabled: boolean;
  hip3Enabled: boolean;
  needsUnifiedMigration: boolean;
}

export function getHyperliquidAbstractionCapabilities(
  abstraction: unknown,
  dexAbstraction: unknown,
): HyperliquidAbstractionCapabilities {
  return {
    unifiedAccountEnabled: abstraction === 'unifiedAccount' || abstraction === 'portfolioMargin',
    hip3Enabled: dexAbstraction === true,
    needsUnifiedMigration: abstraction === 'disabled' || abstraction === 'default',
  };
}
