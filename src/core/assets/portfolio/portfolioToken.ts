import * as v from 'valibot';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { BaseUnits, KnownFigure } from '@/core/schemas';
import type { AssetKey } from '../identity/assetKey';

export const assetQuantity = v.pipe(
  v.object({
    /** In base units. */
    raw: BaseUnits,
    decimals: v.pipe(KnownFigure, v.integer(), v.minValue(0), v.maxValue(255)),
  }),
  v.transform(({ raw, decimals }) => ({
    raw,
    decimals,
    /** In whole units. */
    formatted: formatRawAmount(raw, decimals),
  })),
);

/** An exact amount. */
export type AssetQuantity = v.InferOutput<typeof assetQuantity>;

export type AssetVisibility = 'visible' | 'hidden' | 'suspected_spam';

/** The `chainID` of what is held on Hyperliquid, in capitals unlike the chain keys. */
export const HL_SPOT_PORTFOLIO_CHAIN_ID = 'HYPERLIQUID';

/** What a row keeps of the chain platform's holding. */
interface PortfolioTokenExtensions {
  assetKeyV2?: AssetKey;
  quantityV2?: AssetQuantity;
  /** An `AssetVisibility`; anything else counts as visible. */
  visibility?: string;
  visibilityReason?: unknown;
  priceV2?: Record<string, unknown>;
  tokenProgram?: unknown;
  tokenCapabilities?: unknown;
}

/** One thing that the person holds, whichever source told of it. Its numbers are for display and sums only. */
export interface PortfolioToken {
  /** A native coin from the chain platform has its asset key here: "solana:native". */
  address: string;
  decimals: number;
  /** In base units; on Hyperliquid rows in whole units. `getTokenQuantity` reads both. */
  balance: string;
  uiAmount: number;
  chainID: string;
  name: string;
  symbol: string;
  logoURI?: string;
  holders: number;
  categories: string[];
  /** 0 when it has no price. */
  priceUsd: number;
  valueUsd: number;
  is_native?: boolean;
  verified?: boolean;
  extensions?: PortfolioTokenExtensions;
  /** On a chain that the wallet only holds and sends on. */
  walletOnly?: boolean;
  /** "prediction-cash" for what lies in the person's wallet on the venue. */
  balanceSource?: string;
  priceAssetId?: string;
  priceChange24hPercent?: number;
  hip4Encoding?: number;
  hip4OutcomeId?: number;
  hip4OutcomeSide?: 'YES' | 'NO';
  hip4EventId?: string;
  hip4Coin?: string;
  hip4TokenName?: string;
  hip4EntryPrice?: number;
  hip4EntryValue?: number;
}

/** Amounts in whole units, by asset key or lower-case address. */
export type BalanceMap = Readonly<Record<string, number | undefined>>;

export const NO_TOKENS: readonly PortfolioToken[] = [];
