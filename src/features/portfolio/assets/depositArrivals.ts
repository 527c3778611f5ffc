import * as v from 'valibot';
import { CONVERT_MIN_USD } from '@/features/deposit/entry/depositDestinations';
import type { ConvertibleAsset } from '@/features/transfers/convert/convertibleAssets';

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

export const snapshotAssets = (assets: readonly ConvertibleAsset[]): AssetQuantitySnapshot =>
  Object.fromEntries(
    assets.map(({ assetKey, quantityRaw, uiAmount }) => [assetKey, { raw: quantityRaw, uiAmount }]),
  );

/** A dismissal covers one balance: when that changes, the asset can arrive again. */
export const arrivalDismissKey = ({ assetKey, quantityRaw }: ConvertibleAsset): string =>
  `${assetKey}:${quantityRaw}`;

/** What has landed since the last visit, as far as it could become cash. Without an earlier visit nothing has. */
export function detectDepositArrivals(
  lastSeen: AssetQuantitySnapshot | undefined,
  assets: readonly ConvertibleAsset[],
  dismissedKeys: ReadonlySet<string>,
): DepositArrival[] {
  if (!lastSeen) return [];
  return assets.flatMap((asset) => {
    const { assetKey, quantityRaw, uiAmount, valueUsd } = asset;
    const before = lastSeen[assetKey];
    // Sources may write one amount as numbers that differ in the last digit.
    if (before?.raw === quantityRaw || dismissedKeys.has(arrivalDismissKey(asset))) return [];
    const arrivedUiAmount = uiAmount - (before?.uiAmount ?? 0);
    if (!(arrivedUiAmount > 0)) return [];
    // Only dollars are rounded: two decimals of a coin can be worth hundreds.
    const arrivedUsd =
      valueUsd === undefined ? undefined : Math.round((arrivedUiAmount * valueUsd * 100) / uiAmount) / 100;
    return arrivedUsd === undefined || arrivedUsd >= CONVERT_MIN_USD
      ? [{ asset, arrivedUiAmount, arrivedUsd }]
      : [];
  });
}
