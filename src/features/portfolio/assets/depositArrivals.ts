import * as v from 'valibot';
import { CONVERT_MIN_USD } from '@/features/deposit/entry/depositDestinations';
import { type ConvertibleAsset, toKeptKey } from '@/features/transfers/convert/convertibleAssets';

/** What the wallet held on a visit, by asset key. An asset that was left out would read as a new deposit. */
export const assetQuantitySnapshot = v.record(
  v.string(),
  v.object({
    /** In base units. */
    raw: v.string(),
    /** In whole units. */
    uiAmount: v.number(),
  }),
);

export type AssetQuantitySnapshot = v.InferOutput<typeof assetQuantitySnapshot>;

/** More of an asset than on the last visit. */
export interface DepositArrival {
  asset: ConvertibleAsset;
  /** In whole units. */
  arrivedUiAmount: number;
  /** Missing when the asset has no price. */
  arrivedUsd?: number;
}

/** By asset key, in whole units: what transfers have taken and may still give back, less what they have brought. */
type BalanceUnderWay = Readonly<Record<string, number>>;

const toUnderWayKey = (assetKey: string) => `${assetKey}:under-way`;

export const snapshotAssets = (
  assets: readonly ConvertibleAsset[],
  underWay: BalanceUnderWay = {},
): AssetQuantitySnapshot =>
  Object.fromEntries([
    ...assets.map(({ assetKey, quantityRaw, uiAmount }) => [assetKey, { raw: quantityRaw, uiAmount }]),
    ...Object.entries(underWay).map(([key, uiAmount]) => [toUnderWayKey(key), { raw: '', uiAmount }]),
  ]);

/** A dismissal covers one balance: when that changes, the asset can arrive again. */
export const arrivalDismissKey = ({ assetKey, quantityRaw }: ConvertibleAsset): string =>
  `${assetKey}:${quantityRaw}`;

/** Sums of binary fractions are not exact. */
const ROUNDING = 1e-9;

/**
 * What has landed since the last visit, as far as it could become cash. Without an earlier visit nothing has. What a
 * cash-out puts aside, or gives back to the rest, has not landed, nor has what a transfer gives back or the person
 * has withdrawn.
 */
export function detectDepositArrivals(
  lastSeen: AssetQuantitySnapshot | undefined,
  assets: readonly ConvertibleAsset[],
  dismissedKeys: ReadonlySet<string>,
  underWay?: BalanceUnderWay,
): DepositArrival[] {
  if (!lastSeen) return [];
  const held = snapshotAssets(assets, underWay);
  const growthOf = (key: string) => (held[key]?.uiAmount ?? 0) - (lastSeen[key]?.uiAmount ?? 0);
  return assets.flatMap((asset) => {
    const { assetKey, quantityRaw, uiAmount, valueUsd } = asset;
    // Sources may write one amount as numbers that differ in the last digit.
    if (lastSeen[assetKey]?.raw === quantityRaw || dismissedKeys.has(arrivalDismissKey(asset))) return [];
    const growth = growthOf(assetKey);
    const putAside = growthOf(toKeptKey(assetKey)) + growthOf(toUnderWayKey(assetKey));
    const arrivedUiAmount = Math.min(growth, growth + putAside);
    if (!(arrivedUiAmount > uiAmount * ROUNDING)) return [];
    // Only dollars are rounded: two decimals of a coin can be worth hundreds.
    const arrivedUsd =
      valueUsd === undefined ? undefined : Math.round((arrivedUiAmount * valueUsd * 100) / uiAmount) / 100;
    return arrivedUsd === undefined || arrivedUsd >= CONVERT_MIN_USD
      ? [{ asset, arrivedUiAmount, arrivedUsd }]
      : [];
  });
}
