/** A person's USDC is in spot, which pays for outcomes, and in perps. A unified account pools the two. */
import { atLeastZero, usdcNumber, usdcUnits } from './usdc';

export const HYPERLIQUID_FUNDING_ASSET = 'USDC';
export const HIP4_QUOTE_ASSET = 'USDC';
export const HYPERLIQUID_PREDICTION_CASH_ASSETS = [HYPERLIQUID_FUNDING_ASSET] as const;

/** A position no larger than this is what rounding has left of a closed one. */
const DUST_SIZE = 1e-8;

type SpotBalances = readonly { coin: string; total: string; hold: string }[];

interface MarginSummary {
  accountValue: string;
  totalMarginUsed: string;
}

interface CashReadings {
  abstraction?: string | null;
  /** Of the main dex. */
  perpsState?: {
    assetPositions?: readonly { position: { szi: string } }[];
    marginSummary?: MarginSummary;
    crossMarginSummary?: MarginSummary;
    withdrawable?: string;
  };
  spotState?: { balances?: SpotBalances };
}

/** Amounts are in USDC. They are worked out exactly and only then turned into numbers. */
export interface HyperliquidCashState {
  abstraction: string;
  abstractionMode: 'unified' | 'default' | 'custom';
  isUnified: boolean;
  hasOpenPerpsPositions: boolean;
  canAttemptUnifiedMigration: boolean;
  perpsWithdrawableUsdc: number;
  perpsAvailableUsdc: number;
  /** What no resting order holds. */
  spotUsdc: number;
  /** Spot, and perps as long as no position leans on it. */
  safePredictionUsdc: number;
  predictionCash: number;
  perpsCash: number;
}

export const normalizeQuoteAsset = (asset?: string | null, fallback = HIP4_QUOTE_ASSET): string =>
  asset?.trim().toUpperCase() || fallback;

export const isUnifiedAbstraction = (abstraction: string | null | undefined): boolean =>
  abstraction === 'unifiedAccount' || abstraction === 'portfolioMargin';

function availableUnits(balances: SpotBalances | null | undefined, asset: string): bigint {
  const wanted = asset.trim().toUpperCase();
  const balance = wanted ? balances?.find(({ coin }) => coin.toUpperCase() === wanted) : undefined;
  return atLeastZero(usdcUnits(balance?.total) - usdcUnits(balance?.hold));
}

export const getAvailableSpotAssetBalance = (
  balances: SpotBalances | null | undefined,
  asset = HIP4_QUOTE_ASSET,
): number => usdcNumber(availableUnits(balances, asset));

export function deriveHyperliquidCashState({
  abstraction,
  perpsState,
  spotState,
}: CashReadings): HyperliquidCashState {
  const isUnified = isUnifiedAbstraction(abstraction);
  const isDefault = abstraction === 'default' || abstraction === 'disabled';
  const hasOpenPerpsPositions = (perpsState?.assetPositions ?? []).some(
    ({ position }) => Math.abs(Number(position.szi)) > DUST_SIZE,
  );
  const margin = perpsState?.marginSummary ?? perpsState?.crossMarginSummary;
  const withdrawable = atLeastZero(usdcUnits(perpsState?.withdrawable));
  const perpsAvailable = atLeastZero(usdcUnits(margin?.accountValue) - usdcUnits(margin?.totalMarginUsed));
  const spot = availableUnits(spotState?.balances, HYPERLIQUID_FUNDING_ASSET);
  const predictionCash = usdcNumber(hasOpenPerpsPositions ? spot : spot + withdrawable);
  return {
    abstraction: abstraction ?? 'unknown',
    abstractionMode: isUnified ? 'unified' : isDefault ? 'default' : 'custom',
    isUnified,
    hasOpenPerpsPositions,
    canAttemptUnifiedMigration: isDefault && !hasOpenPerpsPositions,
    perpsWithdrawableUsdc: usdcNumber(withdrawable),
    perpsAvailableUsdc: usdcNumber(perpsAvailable),
    spotUsdc: usdcNumber(spot),
    safePredictionUsdc: predictionCash,
    predictionCash,
    perpsCash: usdcNumber(perpsAvailable + spot),
  };
}
