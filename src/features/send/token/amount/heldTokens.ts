import { normalizeAddress } from '@/core/assets/identity/assetKey';
import type { AssetQuantity, PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import type { PortfolioGateway } from '@/core/assets/portfolio/usePortfolioGateway';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { isNativeGasToken } from '@/core/chains/nativeTokens';
import { isWalletOnlyNativeToken } from '@/core/chains/walletOnlyChains';
import { readKept } from '@/features/transfers/cashOut/keptUsdc';
import { decimalAmountToRawOrNull, isPlainInteger, legacyNumberToDecimal } from '../../sendAmounts';

/**
 * How much there is of a token now, without what a cash-out needs of it: the flow's own record may be as old as the
 * flow.
 */
export function readHeldQuantity(
  { getTokenQuantity }: Pick<PortfolioGateway, 'getTokenQuantity'>,
  token: PortfolioToken | null,
  kept = token ? readKept(token) : 0n,
): AssetQuantity | null {
  const held =
    token && getTokenQuantity({ ...token, extensions: { ...token.extensions, quantityV2: undefined } });
  if (!held || kept === 0n) return held;
  const left = BigInt(held.raw) - kept;
  const raw = String(left > 0n ? left : 0n);
  return { ...held, raw, formatted: formatRawAmount(raw, held.decimals) };
}

/** The same out of a list of held tokens, for those whose exact amount no source gives. */
export function getLegacyQuantity(
  token: PortfolioToken | null | undefined,
  heldTokens: readonly PortfolioToken[],
): AssetQuantity | null {
  if (!token) return null;
  const { chainID: chain, address } = token;
  const held = heldTokens.find(
    (one) =>
      one.chainID === chain && normalizeAddress(chain, one.address) === normalizeAddress(chain, address),
  );
  if (!held) return null;
  const { balance, decimals, uiAmount } = held;
  if (isPlainInteger(balance))
    return { raw: balance, decimals, formatted: formatRawAmount(balance, decimals) };
  const formatted = legacyNumberToDecimal(uiAmount, decimals);
  const raw = decimalAmountToRawOrNull(formatted, decimals);
  return raw === null ? null : { raw: String(raw), decimals, formatted };
}

/** Whether it is what the network takes its fees in. */
export const isChainCoin = (token: PortfolioToken): boolean =>
  isNativeGasToken(token) || isWalletOnlyNativeToken(token);
