import type { AssetQuantity, PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { APP_CHAIN } from '@/core/sdk/chains';
import { findEvmService } from '@/features/transfers/evmService';
import {
  legacyNumberToDecimal,
  percentageOfQuantity,
  type SendQuantity,
  subtractFeeWithBuffer,
} from '../../sendAmounts';
import { getLegacyQuantity, isChainCoin } from './heldTokens';

/** What is taken when nobody knows the fee. */
const FALLBACK_PERCENT = 95;

/** The most that can leave the wallet once the network has its fee, as a text to enter. */
export async function calculateMaxSendable(
  token: PortfolioToken,
  chain: string,
  senderAddress: string | null,
  /** Before there is one, the fee of a transfer to oneself is taken. */
  recipientAddress: string | null,
  heldTokens: readonly PortfolioToken[],
  quantity: AssetQuantity | null,
): Promise<string> {
  if (!senderAddress) return '0';
  const available = quantity ?? getLegacyQuantity(token, heldTokens);
  // Fees are paid in the chain's own coin, so every other token can go as a whole.
  if (!isChainCoin(token)) return available?.formatted ?? '0';
  const coin = heldTokens.find((held) => held.chainID === chain && isChainCoin(held));
  const native = available ?? getLegacyQuantity(coin, heldTokens);
  if (!native) return '0';
  try {
    return await subtractFee(native, chain, senderAddress, recipientAddress || senderAddress);
  } catch {
    return percentageOfQuantity(native, FALLBACK_PERCENT);
  }
}

async function subtractFee(
  native: SendQuantity,
  chain: string,
  sender: string,
  recipient: string,
): Promise<string> {
  if (chain === APP_CHAIN.SOLANA) {
    const { solanaService } = await import('@/core/chains/solana/SolanaService');
    return solanaService.calculateMaxSendableAmount(sender, recipient);
  }
  const service = findEvmService(chain);
  const fee = service ? await service.estimateTransactionFee(sender, recipient, BigInt(native.raw)) : 0;
  return subtractFeeWithBuffer(native, legacyNumberToDecimal(fee, native.decimals));
}
