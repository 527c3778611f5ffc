import { assetPrice } from '../tokens/assets.ts';
import type { Odds } from './catalogue/worldModel.ts';

export type RoundOdds = Extract<Odds, { kind: 'round' }>;

const SAMPLE_SECONDS = 5;

/** The price that a round goes by: the coin's own, or its mean over some seconds up to then. */
export function roundPrice({ asset, averagedOver = 0 }: RoundOdds, at: number): number {
  if (averagedOver === 0) return assetPrice(asset, at);
  const samples = Array.from({ length: averagedOver / SAMPLE_SECONDS + 1 }, (_, index) =>
    assetPrice(asset, at - index * SAMPLE_SECONDS * 1000),
  );
  return Number((samples.reduce((sum, price) => sum + price, 0) / samples.length).toFixed(8));
}
