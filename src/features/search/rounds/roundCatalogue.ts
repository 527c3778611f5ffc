/** The rounds of each coin, as the search reads them. Times are seconds, prices of outcomes chances from 0 to 1. */

export interface SearchRound {
  slug: string;
  asset: string;
  assetFullName?: string | null;
  candleStartTime: number;
  candleEndTime: number;
  isResolved?: boolean;
  upPrice?: number;
  downPrice?: number;
  openPrice?: number | null;
  currentPrice?: number | null;
  volume24h?: number;
  liquidity?: number;
  icon?: string;
  image?: string;
}

export interface RoundGroup {
  asset: string;
  assetName: string;
  icon?: string;
  timeframes: Readonly<Record<string, { current?: SearchRound | null; upcoming: readonly SearchRound[] }>>;
}

/**
 * The rounds that run and those that come next. The up-or-down screens will bring their catalogue here; until then
 * the search knows only the rounds that the backend answers with.
 */
export function useRoundCatalogue(_enabled: boolean): readonly RoundGroup[] | undefined {
  return undefined;
}
