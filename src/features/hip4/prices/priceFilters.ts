import { t } from '@/ui/language';
import {
  type ChoiceOption,
  getHip4AssetGroup,
  getHip4Period,
  getHip4PeriodOptions,
  HIP4_ASSET_GROUPS,
  type Hip4PriceMarket,
  hip4UnderlyingLabel,
} from './priceMarket';

/** What a person narrows the price markets by. "all" leaves everything in. */
export interface PriceFilters {
  period: string;
  /** A group or one underlying. */
  asset: string;
  kind: string;
}

export const NO_PRICE_FILTERS: PriceFilters = { period: 'all', asset: 'all', kind: 'all' };

/** The groups and the underlyings that there are markets of. */
export function getAssetOptions(markets: readonly Hip4PriceMarket[]): ChoiceOption[] {
  const underlyings = [...new Set(markets.map(({ underlying }) => underlying))];
  const groups = underlyings.map(getHip4AssetGroup);
  return [
    { value: 'all', label: t('hip4.prices.allAssets', 'All assets') },
    ...HIP4_ASSET_GROUPS.filter(({ id }) => groups.includes(id)).map(({ id, label }) => ({
      value: id,
      label,
    })),
    ...underlyings.map((value) => ({ value, label: hip4UnderlyingLabel(value) })),
  ];
}

export const getKindOptions = (): ChoiceOption[] => [
  { value: 'all', label: t('hip4.prices.allTypes', 'All types') },
  { value: 'at-expiry', label: t('hip4.prices.atExpiry', 'At expiry') },
  { value: 'touch', label: t('hip4.prices.touches', 'Touch targets') },
  { value: 'range', label: t('hip4.prices.ranges', 'Price ranges') },
];

/** The chosen period, or all of them once its last market has gone. */
export function getEffectivePeriod(markets: readonly Hip4PriceMarket[], period: string): string {
  return getHip4PeriodOptions(markets).some(({ value }) => value === period) ? period : 'all';
}

export function filterPriceMarkets(
  markets: readonly Hip4PriceMarket[],
  { period, asset, kind }: PriceFilters,
): Hip4PriceMarket[] {
  const effectivePeriod = getEffectivePeriod(markets, period);
  return markets.filter(
    (market) =>
      ['all', market.underlying, getHip4AssetGroup(market.underlying)].includes(asset) &&
      ['all', market.kind].includes(kind) &&
      ['all', getHip4Period(market.event)].includes(effectivePeriod),
  );
}
