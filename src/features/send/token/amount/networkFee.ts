import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { SOL_DECIMALS } from '@/core/chains/nativeSol';
import { APP_CHAIN } from '@/core/sdk/chains';
import { findEvmService } from '@/features/transfers/evmService';
import { decimalAmountToRawOrNull, legacyNumberToDecimal } from '../../sendAmounts';
import { isChainCoin } from './heldTokens';

/** What the network takes for a transfer, in the chain's own coin. */
interface NetworkFee {
  native: number;
  /** Null when there is none, or none is known. */
  formatted: string | null;
}

export const NO_FEE: NetworkFee = { native: 0, formatted: null };

const EVM_DECIMALS = 18;

interface PlannedTransfer {
  token: PortfolioToken;
  chain: string;
  senderAddress: string;
  recipientAddress: string;
  amount: string;
}

export async function estimateNetworkFee(transfer: PlannedTransfer): Promise<NetworkFee> {
  const { token, chain, senderAddress, recipientAddress, amount } = transfer;
  if (chain === APP_CHAIN.SOLANA) {
    const { solanaService } = await import('@/core/chains/solana/SolanaService');
    const lamports = await solanaService.calculateTransactionFee(senderAddress, recipientAddress, amount);
    const formatted = formatRawAmount(String(lamports), SOL_DECIMALS);
    return { native: Number(formatted), formatted };
  }
  const service = findEvmService(chain);
  if (!service) return NO_FEE;
  const native = await service.estimateTransactionFee(
    senderAddress,
    recipientAddress,
    decimalAmountToRawOrNull(amount, token.decimals ?? EVM_DECIMALS) ?? 0n,
    isChainCoin(token) ? undefined : token.address,
    token.decimals,
  );
  return { native, formatted: native > 0 ? legacyNumberToDecimal(native, EVM_DECIMALS) : null };
}
