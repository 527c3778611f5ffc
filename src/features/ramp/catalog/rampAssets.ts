import { EVM_NATIVE_TOKEN_ADDRESS, NATIVE_TOKEN_META } from '@/core/chains/nativeTokens';
import { APP_CHAIN, type AppChain } from '@/core/sdk/chains';
import type { ListedToken } from '@/core/sdk/listedTokens';
import type { RampCryptoCurrency, RampProviderId, RampToken, RampTokenRequest } from './rampTypes';

/** How the providers' currencies and the app's tokens find each other. */

type MaybeText = string | null | undefined;

const RAMP_CHAINS = [APP_CHAIN.SOLANA, APP_CHAIN.BSC, APP_CHAIN.BASE, APP_CHAIN.POLYGON] as const;

/** What providers call the networks, beside the chain keys themselves. */
const CHAIN_OF_NETWORK = new Map<string, AppChain>([
  ...RAMP_CHAINS.map((chain) => [chain, chain] as const),
  ...['sol', 'spl', 'solana_mainnet'].map((alias) => [alias, APP_CHAIN.SOLANA] as const),
  ...[
    'bnb',
    'bnb_chain',
    'bnb_smart_chain',
    'binance_smart_chain',
    'binancesmartchain',
    'bep20',
    'bsc_mainnet',
  ].map((alias) => [alias, APP_CHAIN.BSC] as const),
  ...['base_mainnet', 'base_network'].map((alias) => [alias, APP_CHAIN.BASE] as const),
  ...['matic', 'matic20', 'polygon_pos', 'polygon_mainnet', 'matic_network'].map(
    (alias) => [alias, APP_CHAIN.POLYGON] as const,
  ),
]);

const chainOfRampNetwork = (network: MaybeText): AppChain | undefined =>
  CHAIN_OF_NETWORK.get(normalizeRampNetwork(network) ?? '');

/** One lower-case word for a network, whatever its provider calls it. */
export function normalizeRampNetwork(name: MaybeText): string | undefined {
  const word = name?.trim().toLowerCase().replace(/\s+/g, '_');
  return word ? (CHAIN_OF_NETWORK.get(word) ?? word) : undefined;
}

export const rampNetworkForChain = (chain: MaybeText): string | undefined => normalizeRampNetwork(chain);

/** Letter case carries meaning on Solana only. `chain` may also be a network's name. */
export function normalizeRampAssetAddress(address: MaybeText, chain: MaybeText): string | undefined {
  const trimmed = address?.trim();
  if (!trimmed) return undefined;
  return normalizeRampNetwork(chain) === APP_CHAIN.SOLANA ? trimmed : trimmed.toLowerCase();
}

/** What these questions read of a token, or of a provider's currency. */
export interface RampAsset {
  chainID?: string | null;
  network?: string;
  address?: string | null;
  symbol?: string | null;
  is_native?: boolean | null;
}

export const getRampAssetNetwork = ({ chainID, network }: RampAsset): string | undefined =>
  rampNetworkForChain(chainID) ?? normalizeRampNetwork(network);

const NATIVE_SYMBOLS = new Map([
  ['solana', ['SOL']],
  ['base', ['ETH']],
  ['bsc', ['BNB']],
  ['polygon', ['POL', 'MATIC']],
]);

/** Addresses that stand for a coin without a contract, in lower case. The Solana ones share their beginning. */
const EVM_PLACEHOLDERS = [EVM_NATIVE_TOKEN_ADDRESS, NATIVE_TOKEN_META.base.address.toLowerCase()];
const SOLANA_PLACEHOLDER = '1'.repeat(32);
const SOLANA_PLACEHOLDER_START = NATIVE_TOKEN_META.solana.address.slice(0, -1).toLowerCase();

const isNativePlaceholder = (address: string, network: string) =>
  network === APP_CHAIN.SOLANA
    ? address === SOLANA_PLACEHOLDER || address.startsWith(SOLANA_PLACEHOLDER_START)
    : EVM_PLACEHOLDERS.includes(address);

const isNativeSymbol = (symbol: MaybeText, network: string) =>
  NATIVE_SYMBOLS.get(network)?.includes(symbol?.trim().toUpperCase() ?? '') ?? false;

export function isKnownNativeRampAsset(asset: RampAsset): boolean {
  const address = asset.address?.trim().toLowerCase();
  if (asset.is_native || !address) return true;
  const network = getRampAssetNetwork(asset) ?? '';
  return isNativeSymbol(asset.symbol, network) && isNativePlaceholder(address, network);
}

/**
 * The app's tokens that can be bought, each with the first provider's currency for it: the order of the currencies
 * decides between providers.
 */
export function matchRampTokens(
  currencies: readonly RampCryptoCurrency[],
  listedTokens: readonly ListedToken[],
): RampToken[] {
  const listed = indexTokens(listedTokens);
  const matches = new Map<string, RampToken>();
  for (const currency of currencies) {
    const chainID = chainOfRampNetwork(currency.network);
    if (!chainID) continue;
    const symbol = currency.symbol.trim().toUpperCase();
    const address = normalizeRampAssetAddress(currency.address, chainID);
    const isNative = isKnownNativeRampAsset({ ...currency, chainID });
    const token =
      (address && listed.get(`${chainID}:${address}`)) ||
      (isNative && listed.get(`${chainID}:native:${symbol}`)) ||
      (isNative && isNativeSymbol(symbol, chainID) && buildNativeToken(currency, chainID, symbol));
    if (!token) continue;
    const key = `${chainID}:${normalizeRampAssetAddress(token.address, chainID) ?? 'native'}:${symbol}`;
    if (!matches.has(key)) {
      matches.set(key, {
        ...token,
        chainID,
        // The app's list may not name one.
        symbol: token.symbol ?? symbol,
        rampCurrency: { ...currency, network: chainID },
      });
    }
  }
  return [...matches.values()];
}

/** Under "chain:address", and native coins also under "chain:native:SYMBOL". The first of equal tokens stays. */
function indexTokens(tokens: readonly ListedToken[]): Map<string, ListedToken> {
  const index = new Map<string, ListedToken>();
  const add = (key: string, token: ListedToken) => {
    if (!index.has(key)) index.set(key, token);
  };
  for (const token of tokens) {
    const address = normalizeRampAssetAddress(token.address, token.chainID);
    if (address) add(`${token.chainID}:${address}`, token);
    if (token.is_native || !address) add(`${token.chainID}:native:${token.symbol?.toUpperCase()}`, token);
  }
  return index;
}

/** A provider may sell a chain's own coin that the list of tokens lacks. */
const buildNativeToken = (currency: RampCryptoCurrency, chainID: AppChain, symbol: string): ListedToken => ({
  address: currency.address ?? '',
  decimals: currency.decimals ?? NATIVE_TOKEN_META[chainID].decimals,
  chainID,
  name: currency.name?.trim() || symbol,
  symbol,
  logoURI: currency.iconUrl,
  is_native: true,
  verified: true,
});

/** The name and symbol to show: SOL that is held as a token is called SOL all the same. */
export function getRampDisplayTokenMeta(token: RampToken | null | undefined): {
  name?: string;
  symbol?: string;
} {
  if (!token) return {};
  const { name, symbol, rampCurrency } = token;
  const lowerName = name?.toLowerCase() ?? '';
  const isWrappedSol =
    symbol?.toLowerCase() === 'wsol' ||
    ['wrapped solana', 'wrapped sol'].includes(lowerName) ||
    (symbol?.toLowerCase() === 'sol' && lowerName.includes('wrapped')) ||
    (rampCurrency.symbol.toLowerCase() === 'sol' &&
      (rampCurrency.name?.toLowerCase().includes('wrapped') ?? false));
  return isWrappedSol ? { name: 'Solana', symbol: 'SOL' } : { name, symbol };
}

export function matchesRampTokenRequest(
  token: RampToken,
  request: RampTokenRequest,
  { requireExactAddress = false } = {},
): boolean {
  if (request.chain && request.chain !== token.chainID) return false;
  const asked = normalizeRampAssetAddress(request.address, token.chainID);
  const isSameAddress =
    asked !== undefined && asked === normalizeRampAssetAddress(token.address, token.chainID);
  if (isSameAddress || (requireExactAddress && asked)) return isSameAddress;
  const symbol = request.symbol?.trim().toUpperCase();
  return Boolean(symbol) && token.symbol?.toUpperCase() === symbol;
}

/** What a provider calls the token, if it sells it. */
export function findRampCurrencyForProvider(
  currencies: readonly RampCryptoCurrency[],
  token: RampAsset,
  provider?: RampProviderId,
): RampCryptoCurrency | undefined {
  const { chainID } = token;
  if (!chainID) return undefined;
  const address = normalizeRampAssetAddress(token.address, chainID);
  const symbol = token.symbol?.toUpperCase();
  const isNative = isKnownNativeRampAsset(token);
  return currencies.find((currency) => {
    if (provider && currency.provider !== provider) return false;
    if (chainOfRampNetwork(currency.network) !== chainID) return false;
    const itsAddress = normalizeRampAssetAddress(currency.address, chainID);
    if (address && address === itsAddress) return true;
    // Everybody has another address for a coin that has none.
    const hasNoContract = !address || !itsAddress || (isNative && isKnownNativeRampAsset(currency));
    return hasNoContract && currency.symbol.toUpperCase() === symbol;
  });
}
