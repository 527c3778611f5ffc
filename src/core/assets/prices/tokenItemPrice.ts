import { normalizePriceIdentity, priceAssetIdsForToken } from '../identity/priceIdentity';
import type { TokenRecord } from '../identity/tokenIdentity';
import { type PriceEntries, usePriceStore } from './priceStore';

/** A token with the figures that its source sent along, as numbers or as texts. */
interface PricedToken extends TokenRecord {
  price?: unknown;
  priceUsd?: unknown;
  priceChange24hPercent?: unknown;
  priceChange24h?: unknown;
}

export const getTokenItemPriceAssetIds: (token: TokenRecord) => string[] = priceAssetIdsForToken;

const entriesOf = (prices: PriceEntries, ids: readonly string[]) =>
  ids.map((id) => prices[normalizePriceIdentity(id)]);

/** The price that a token's row shows: the live one, else the token's own, else 0. */
export function resolveTokenItemPrice(
  token: PricedToken,
  prices: PriceEntries,
  ids: readonly string[] = getTokenItemPriceAssetIds(token),
): number {
  const candidates = [...entriesOf(prices, ids).map((entry) => entry?.value), token.price, token.priceUsd];
  return candidates.map(Number).find((price) => Number.isFinite(price) && price > 0) ?? 0;
}

/** Its change over a day, in percent. A change that was sent as null counts as 0. */
export function resolveTokenItemPriceChange(
  token: PricedToken,
  prices: PriceEntries,
  ids: readonly string[] = getTokenItemPriceAssetIds(token),
): number | undefined {
  const live = entriesOf(prices, ids).map((entry) => entry?.priceChange24h);
  return [...live, token.priceChange24hPercent, token.priceChange24h].map(Number).find(Number.isFinite);
}

/** Both, for a row that is redrawn only when its own figures move. It subscribes to nothing: the list does. */
export function useTokenItemPrice(token: PricedToken): { price: number; change: number | undefined } {
  const ids = getTokenItemPriceAssetIds(token);
  const price = usePriceStore(({ prices }) => resolveTokenItemPrice(token, prices, ids));
  const change = usePriceStore(({ prices }) => resolveTokenItemPriceChange(token, prices, ids));
  return { price, change };
}
