import * as v from 'valibot';
import { parseNumeric } from '@/core/records';
import { AnyText, Figure, FilledText, maybe, partialItems, plainObject } from '@/core/schemas';
import { readAnswer } from '@/core/sdk/readAnswer';
import { formatAssetKey, tryFormatAssetKey } from '../identity/assetKey';
import { nameAsset } from '../identity/knownTokens';
import { normalizePriceIdentity } from '../identity/priceIdentity';
import {
  type AssetVisibility,
  assetQuantity,
  type BalanceMap,
  type PortfolioToken,
} from '../portfolio/portfolioToken';

const text = maybe(FilledText);
const HIDDEN = ['hidden', 'suspected_spam'] as const satisfies AssetVisibility[];
const isHidden = (visibility: unknown) => HIDDEN.some((hidden) => hidden === visibility);

const holding = v.pipe(
  v.object({
    asset: v.object({ chain: FilledText, kind: v.picklist(['native', 'token']), address: text }),
    assetKey: text,
    quantity: assetQuantity,
    name: text,
    symbol: text,
    logoUrl: text,
    /** Both figures are missing for an asset without a price. */
    price: v.fallback(v.looseObject({ priceUsd: Figure, valueUsd: Figure }), {}),
    visibility: AnyText,
    visibilityReason: v.optional(v.unknown()),
    tokenProgram: v.optional(v.unknown()),
    capabilities: v.optional(v.unknown()),
  }),
  v.check(({ asset, assetKey }) => assetKey !== undefined || tryFormatAssetKey(asset) !== undefined),
);

type ChainHolding = v.InferOutput<typeof holding>;

/** Anybody can put a token into a wallet: when one that is not shown anyway cannot be read, nothing is missing. */
const unreadableSpam = v.pipe(
  v.object({ visibility: v.picklist(HIDDEN) }),
  v.transform(() => undefined),
);

const snapshot = v.pipe(
  v.object({ chain: FilledText, holdings: partialItems(v.union([holding, unreadableSpam])) }),
  v.transform(({ chain, holdings: { items, isPartial } }) => ({
    chain,
    holdings: items.filter((one) => one !== undefined),
    isPartial,
  })),
);

const chainPortfolioV2 = v.object({
  snapshots: partialItems(snapshot),
  totals: v.fallback(plainObject({ visibleUsd: text, allPricedUsd: text }), {}),
  pnl: maybe(plainObject({ totalUsd: Figure, percentage: Figure })),
});

/** The chain platform's answer: everything that the person's wallets hold on the chains it knows. */
export interface ChainPortfolioV2 extends Omit<v.InferOutput<typeof chainPortfolioV2>, 'snapshots'> {
  snapshots: v.InferOutput<typeof snapshot>[];
  /** Something that is held could not be read, and is missing. */
  isPartial: boolean;
}

/** Fails for an answer that is none, so that it never shows as an empty wallet. */
export function readChainPortfolioV2(body: unknown): ChainPortfolioV2 {
  const { snapshots, ...others } = readAnswer(chainPortfolioV2, body, 'The portfolio response is invalid.');
  return {
    ...others,
    snapshots: snapshots.items,
    isPartial: snapshots.isPartial || snapshots.items.some(({ isPartial }) => isPartial),
  };
}

export interface PortfolioPnL {
  totalPnL: number;
  percentageChange: number;
}

/** The backend's portfolio as the app holds it. The optional fields are there when it comes from the chain platform. */
export interface PortfolioSnapshot {
  /** Hidden holdings and suspected spam included. */
  userPortfolio: PortfolioToken[];
  /** By asset key from the chain platform, by lower-case address from the legacy source. */
  walletBalances: BalanceMap;
  /** What the visible holdings are worth, in dollars. */
  userBalance: number;
  userPNL: PortfolioPnL;
  /** Something that is held could not be read, and is missing. */
  isPartial: boolean;
  source?: 'v2';
  portfolioV2?: ChainPortfolioV2;
  visibleUsdExact?: string;
  allPricedUsdExact?: string;
  hiddenAssetKeys?: string[];
}

/** What the visible rows are worth, for an answer without a sum of its own. */
export const sumVisible = (rows: readonly PortfolioToken[]): number =>
  rows.reduce((sum, row) => sum + (isHidden(row.extensions?.visibility) ? 0 : row.valueUsd), 0);

export function chainPortfolioV2ToLegacy(portfolio: ChainPortfolioV2): PortfolioSnapshot {
  const userPortfolio: PortfolioToken[] = [];
  const walletBalances: Record<string, number> = {};
  const hiddenAssetKeys: string[] = [];
  for (const held of portfolio.snapshots.flatMap(({ holdings }) => holdings)) {
    // The backend may write an address with its checksum.
    const assetKey = held.assetKey ? normalizePriceIdentity(held.assetKey) : formatAssetKey(held.asset);
    const row = toLegacyToken(held, assetKey);
    userPortfolio.push(row);
    walletBalances[assetKey] = row.uiAmount;
    if (isHidden(held.visibility)) hiddenAssetKeys.push(assetKey);
  }
  const { totals, pnl, isPartial } = portfolio;
  return {
    userPortfolio,
    walletBalances,
    userBalance: parseNumeric(totals.visibleUsd) ?? sumVisible(userPortfolio),
    userPNL: { totalPnL: pnl?.totalUsd ?? 0, percentageChange: pnl?.percentage ?? 0 },
    isPartial,
    source: 'v2',
    portfolioV2: portfolio,
    visibleUsdExact: totals.visibleUsd,
    allPricedUsdExact: totals.allPricedUsd,
    hiddenAssetKeys,
  };
}

function toLegacyToken(held: ChainHolding, assetKey: string): PortfolioToken {
  const { asset, quantity, price, visibility } = held;
  const address = asset.address || assetKey;
  const uiAmount = Number(quantity.formatted);
  const { priceUsd = 0 } = price;
  const names = { name: held.name || held.symbol || address, symbol: held.symbol || 'UNKNOWN' };
  return {
    ...nameAsset(asset, { ...names, logoURI: held.logoUrl ?? '' }),
    address,
    decimals: quantity.decimals,
    balance: quantity.raw,
    uiAmount,
    chainID: asset.chain,
    holders: 0,
    categories: [],
    priceUsd,
    valueUsd: price.valueUsd ?? uiAmount * priceUsd,
    is_native: asset.kind === 'native',
    verified: visibility === 'visible',
    extensions: {
      assetKeyV2: asset,
      quantityV2: quantity,
      visibility,
      visibilityReason: held.visibilityReason,
      priceV2: price,
      tokenProgram: held.tokenProgram,
      tokenCapabilities: held.capabilities,
    },
  };
}
