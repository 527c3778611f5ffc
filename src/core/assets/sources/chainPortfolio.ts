import * as v from 'valibot';
import { readNumber } from '@/core/records';
import { tryFormatAssetKey } from '../identity/assetKey';
import { normalizePriceIdentity } from '../identity/priceIdentity';
import { assetQuantity, type BalanceMap, type PortfolioToken } from '../portfolio/portfolioToken';

const text = v.nullish(v.string());
const decimalText = v.nullish(v.union([v.string(), v.number()]));

const holding = v.looseObject({
  asset: v.looseObject({ chain: v.string(), kind: v.picklist(['native', 'token']), address: text }),
  assetKey: text,
  quantity: assetQuantity,
  name: text,
  symbol: text,
  logoUrl: text,
  /** Both are empty for an asset without a price. */
  price: v.looseObject({ priceUsd: decimalText, valueUsd: decimalText }),
  visibility: v.string(),
});

type ChainHolding = v.InferOutput<typeof holding>;

const chainPortfolioV2 = v.looseObject({
  snapshots: v.array(
    v.looseObject({
      chain: v.string(),
      // Anybody can put a token into a wallet: one that cannot be read must not take the others away.
      holdings: v.pipe(
        v.array(v.unknown()),
        v.transform((holdings) => holdings.filter((one) => v.is(holding, one))),
      ),
    }),
  ),
  totals: v.looseObject({ visibleUsd: v.string(), allPricedUsd: v.string() }),
  pnl: v.nullish(v.looseObject({ totalUsd: decimalText, percentage: decimalText })),
});

/** The chain platform's answer: everything that the person's wallets hold on the chains it knows. */
export type ChainPortfolioV2 = v.InferOutput<typeof chainPortfolioV2>;

/** Fails for an answer that is none, so that it never shows as an empty wallet. */
export function readChainPortfolioV2(body: unknown): ChainPortfolioV2 {
  const read = v.safeParse(chainPortfolioV2, body);
  if (!read.success) throw new Error('The portfolio response is invalid.');
  return read.output;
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
  source?: 'v2';
  portfolioV2?: ChainPortfolioV2;
  visibleUsdExact?: string;
  allPricedUsdExact?: string;
  hiddenAssetKeys?: string[];
}

const toNumber = (decimal: string | number | null | undefined) => readNumber(Number(decimal)) ?? 0;

export function chainPortfolioV2ToLegacy(portfolio: ChainPortfolioV2): PortfolioSnapshot {
  const userPortfolio: PortfolioToken[] = [];
  const walletBalances: Record<string, number> = {};
  const hiddenAssetKeys: string[] = [];
  for (const held of portfolio.snapshots.flatMap(({ holdings }) => holdings)) {
    // The backend may write an address with its checksum.
    const assetKey = held.assetKey ? normalizePriceIdentity(held.assetKey) : tryFormatAssetKey(held.asset);
    if (!assetKey) continue;
    const row = toLegacyToken(held, assetKey);
    userPortfolio.push(row);
    walletBalances[assetKey] = row.uiAmount;
    if (held.visibility !== 'visible') hiddenAssetKeys.push(assetKey);
  }
  const { totals, pnl } = portfolio;
  return {
    userPortfolio,
    walletBalances,
    userBalance: toNumber(totals.visibleUsd),
    userPNL: { totalPnL: toNumber(pnl?.totalUsd), percentageChange: toNumber(pnl?.percentage) },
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
  return {
    address,
    decimals: quantity.decimals,
    balance: quantity.raw,
    uiAmount: toNumber(quantity.formatted),
    chainID: asset.chain,
    name: held.name || held.symbol || address,
    symbol: held.symbol || 'UNKNOWN',
    logoURI: held.logoUrl ?? '',
    holders: 0,
    categories: [],
    priceUsd: toNumber(price.priceUsd),
    valueUsd: toNumber(price.valueUsd),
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
