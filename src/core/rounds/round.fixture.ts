import type { UpOrDownAssetGroup, UpOrDownMarket, UpOrDownTimeframe } from './round';

/** A running 5-minute round on Bitcoin, from second 1000 on. */
export const roundOf = (slug: string, fields: Partial<UpOrDownMarket> = {}): UpOrDownMarket => ({
  slug,
  asset: 'BTC',
  candleInterval: '5m',
  candleStartTime: 1000,
  candleEndTime: 1300,
  lifecycle: 'OPEN',
  upPrice: 0.6,
  downPrice: 0.4,
  openPrice: 100,
  ...fields,
});

export const seriesOf = (rounds: Partial<UpOrDownTimeframe>): UpOrDownTimeframe => ({
  seriesSlug: 'btc-up-or-down-5m',
  current: null,
  upcoming: [],
  past: [],
  ...rounds,
});

export const groupOf = (asset: string, timeframes: UpOrDownAssetGroup['timeframes']): UpOrDownAssetGroup => ({
  asset,
  assetName: asset.toLowerCase(),
  icon: 'coin.png',
  binancePair: `${asset}USDT`,
  timeframes,
});
