import type { ChainName } from '@sandbox/world/chains/tokens.ts';
import { LISTED_TOKENS } from '@sandbox/world/tokens/catalogue.ts';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { WALLET_ONLY_EVM_CHAINS } from '@/core/chains/walletOnlyChains';
import { type ConvertibleAsset, selectConvertibleAssets, type WalletToken } from './convertibleAssets';

/** As the portfolio lists them. */
const TOKENS: WalletToken[] = [
  // The chain platform has no addresses for coins, and knows nothing of Polygon.
  ...LISTED_TOKENS.map((token) =>
    token.is_native && token.chainID !== 'polygon' ? { ...token, address: `${token.chainID}:native` } : token,
  ),
  ...WALLET_ONLY_EVM_CHAINS.flatMap(({ key, nativeToken, tokens }) => [
    { ...nativeToken, chainID: key, is_native: true },
    ...tokens.map((token) => ({ ...token, chainID: key })),
  ]),
].map((token) => ({ ...token, balance: '0', uiAmount: 0 }));

/** A token of the wallet as the portfolio lists it, however little there is of it. */
export function assetOf(chain: ChainName, symbol: string, balance: bigint): ConvertibleAsset {
  const token = TOKENS.find((one) => one.chainID === chain && one.symbol === symbol);
  if (!token) throw new Error(`There is no ${symbol} on ${chain}`);
  const uiAmount = Number(formatRawAmount(balance, token.decimals));
  const { ready, blocked } = selectConvertibleAssets({
    tokens: [{ ...token, balance: String(balance), uiAmount }],
    unsupportedReasons: {},
    isPredictionCash: () => false,
  });
  const asset = ready[0] ?? blocked[0]?.asset;
  if (!asset) throw new Error(`${symbol} on ${chain} cannot be converted`);
  return asset;
}
