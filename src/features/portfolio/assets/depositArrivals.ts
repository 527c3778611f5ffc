import * as v from 'valibot';
import { CONVERT_MIN_USD } from '@/features/deposit/entry/depositDestinations';
import { type ConvertibleAsset, toKeptKey } from '@/features/transfers/convert/convertibleAssets';
import type { AssetsUnderWay } from '@/features/transfers/relay/useAssetsUnderWay';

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

/** What the person's own transfers change, by asset key. */
type OwnTransfers = Pick<AssetsUnderWay, 'underWay' | 'brought'>;

const NO_TRANSFERS: OwnTransfers = { underWay: {}, brought: {} };

const toUnderWayKey = (assetKey: string) => `${assetKey}:under-way`;
const toBroughtKey = (assetKey: string) => `${assetKey}:brought`;

export const snapshotAssets = (
  assets: readonly ConvertibleAsset[],
  { underWay, brought } = NO_TRANSFERS,
): AssetQuantitySnapshot =>
  Object.fromEntries([
    ...assets.map(({ assetKey, quantityRaw, uiAmount }) => [assetKey, { raw: quantityRaw, uiAmount }]),
    ...Object.entries(underWay).map(([key, uiAmount]) => [toUnderWayKey(key), { raw: '', uiAmount }]),
    ...Object.entries(brought).map(([key, uiAmount]) => [toBroughtKey(key), { raw: '', uiAmount }]),
  ]);

/** A dismissal covers one balance: when that changes, the asset can arrive again. */
export const arrivalDismissKey = ({ assetKey, quantityRaw }: ConvertibleAsset): string =>
  `${assetKey}:${quantityRaw}`;

/** Sums of binary fractions are not exact. */
const ROUNDING = 1e-9;

/**
 * What has landed since the last visit, as far as it could become cash. Without an earlier visit nothing has. What a
 * cash-out puts aside, or gives back to the rest, has not landed, nor has what a transfer gives back or the person
 * has withdrawn. `isCashOutSold`: what was put aside has left for the bank, and gives nothing back.
 */
export function detectDepositArrivals(
  lastSeen: AssetQuantitySnapshot | undefined,
  assets: readonly ConvertibleAsset[],
  dismissedKeys: ReadonlySet<string>,
  { isCashOutSold = false, ...transfers }: OwnTransfers & { isCashOutSold?: boolean } = NO_TRANSFERS,
): DepositArrival[] {
  if (!lastSeen) return [];
  const held = snapshotAssets(assets, transfers);
  const growthOf = (key: string) => (held[key]?.uiAmount ?? 0) - (lastSeen[key]?.uiAmount ?? 0);
  return assets.flatMap((asset) => {
    const { assetKey, quantityRaw, uiAmount, valueUsd } = asset;
    // Sources may write one amount as numbers that differ in the last digit.
    if (lastSeen[assetKey]?.raw === quantityRaw || dismissedKeys.has(arrivalDismissKey(asset))) return [];
    // What is put aside may come from elsewhere, and what is under way may not have left yet: only their return counts.
    const returned =
      (isCashOutSold ? 0 : Math.max(0, -growthOf(toKeptKey(assetKey)))) +
      Math.max(0, -growthOf(toUnderWayKey(assetKey)));
    const arrivedUiAmount = growthOf(assetKey) - growthOf(toBroughtKey(assetKey)) - returned;
    if (!(arrivedUiAmount > uiAmount * ROUNDING)) return [];
    // Only dollars are rounded: two decimals of a coin can be worth hundreds.
    const arrivedUsd =
      valueUsd === undefined ? undefined : Math.round((arrivedUiAmount * valueUsd * 100) / uiAmount) / 100;
    return arrivedUsd === undefined || arrivedUsd >= CONVERT_MIN_USD
      ? [{ asset, arrivedUiAmount, arrivedUsd }]
      : [];
  });
}
