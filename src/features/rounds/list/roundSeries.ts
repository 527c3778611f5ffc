import { ROUND_TIMEFRAMES } from '@/core/rounds/groupedCatalog';
import type { UpOrDownAssetGroup, UpOrDownMarket } from '@/core/rounds/round';
import { hasMarketStarted, isMarketLive } from '../orders/roundOrder';

/** One coin's rounds of one length, which a card of the list shows one after the other. */
export interface RoundSeries {
  id: string;
  asset: string;
  assetName: string;
  icon?: string;
  timeframe: string;
  /** In time order, and never empty. */
  rounds: readonly UpOrDownMarket[];
}

export const listRoundSeries = (groups: readonly UpOrDownAssetGroup[]): RoundSeries[] =>
  groups.flatMap(({ asset, assetName, icon, timeframes }) =>
    Object.entries(timeframes).flatMap(([timeframe, { current, upcoming }]) => {
      const rounds = current ? [current, ...upcoming] : upcoming;
      const series = { id: `${asset}:${timeframe}`, asset, assetName, icon, timeframe, rounds };
      return rounds.length > 0 ? [series] : [];
    }),
  );

/** What runs now; else what comes next; else what ran last. */
export const getShownRound = (rounds: readonly UpOrDownMarket[], now: number): UpOrDownMarket | undefined =>
  rounds.find((round) => isMarketLive(round, now) && hasMarketStarted(round, now)) ??
  rounds.find((round) => isMarketLive(round, now)) ??
  rounds.at(-1);

/** The list shows one timeframe of every coin, every timeframe of one coin, or what somebody has saved. */
export const SAVED_ROUNDS = 'saved';

export const isTimeframe = (view: string): boolean =>
  ROUND_TIMEFRAMES.some((timeframe) => timeframe === view);

export const selectSeries = (
  all: readonly RoundSeries[],
  view: string,
  isSaved: (series: RoundSeries) => boolean,
): RoundSeries[] =>
  all.filter((series) =>
    view === SAVED_ROUNDS ? isSaved(series) : series.timeframe === view || series.asset === view,
  );
