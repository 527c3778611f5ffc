/*
 * Turns a spot account into portfolio rows, balances by address, quote balances and a dollar
 * total. Each balance is read into numbers, and its coin name decides its way: settled outcome
 * shares are set apart, live shares and ordinary tokens become rows. Both kinds of row share one
 * valuation, which takes a fixed price, a market price or the cost, in that order. The total is
 * summed from the finished rows, so settled shares are not in it.
 */
import { type Hip4OutcomeIdentity, parseHip4SpotBalanceCoin } from '@/core/hyperliquid/outcomes/codec';
import { getHip4OutcomeDisplay } from '@/core/hyperliquid/outcomes/display';
import {
  type SpotBalanceEntry,
  type SpotClearinghouseState,
  toSpotBalance,
  toSpotBalanceEntry,
} from '@/core/hyperliquid/userState/spotState';
import {
  type BalanceMap,
  HL_SPOT_PORTFOLIO_CHAIN_ID,
  NO_TOKENS,
  type PortfolioToken,
} from '../portfolio/portfolioToken';
import { getHyperliquidSpotCoinLogoURL } from './coinLogos';
import {
  indexSpotMarkets,
  isQuoteAsset,
  type SpotMarketContext,
  type SpotMarketIndex,
  type SpotMarkets,
} from './spotMarketIndex';

type OutcomeMeta = Parameters<typeof getHip4OutcomeDisplay>[0];
type Amounts = Pick<SpotBalanceEntry, 'total' | 'hold' | 'available'>;

/** A spot account as the portfolio shows it. */
export interface HyperliquidSpotBalances {
  /** Tokens and live outcome shares, what open orders hold included. */
  hyperliquidSpotTokens: readonly PortfolioToken[];
  /** By lower-case row address. */
  hyperliquidSpotBalances: BalanceMap;
  /** Dollar coins by symbol. Their value is what is free to spend. */
  hyperliquidQuoteBalances: Record<string, Amounts & { symbol: string; valueUsd: number }>;
  /**
   * Sums the full worth of the rows, so it can exceed what the quote balances say is free.
   */
  hyperliquidSpotUsdValue: number;
  /** By outcome id. They make no rows. */
  hyperliquidSettledOutcomeBalances: Record<
    string,
    Amounts & { outcomeId: number; coin: string; entryNtl: number }
  >;
}

/**
 * One shared object for every unreadable input, so a caller must not change it.
 */
const NOTHING: HyperliquidSpotBalances = {
  hyperliquidSpotTokens: NO_TOKENS,
  hyperliquidSpotBalances: {},
  hyperliquidQuoteBalances: {},
  hyperliquidSpotUsdValue: 0,
  hyperliquidSettledOutcomeBalances: {},
};

/** A balance with its total as the exchange wrote it. */
type Holding = SpotBalanceEntry & { exactTotal: string };

/** Without outcome metadata, shares get default names. */
export function deriveHyperliquidSpotBalances(
  spotState: SpotClearinghouseState | null | undefined,
  spotMarkets: SpotMarkets | null | undefined,
  outcomeMeta?: OutcomeMeta,
): HyperliquidSpotBalances {
  // Both halves are needed, the market list and the prices. Without them even readable balances
  // give no rows.
  if (!spotState || !Array.isArray(spotMarkets) || !spotMarkets[0] || !spotMarkets[1]) return NOTHING;
  const markets = indexSpotMarkets(spotMarkets);
  const rows: PortfolioToken[] = [];
  const quotes: HyperliquidSpotBalances['hyperliquidQuoteBalances'] = {};
  const settled: HyperliquidSpotBalances['hyperliquidSettledOutcomeBalances'] = {};

  for (const balance of spotState.balances ?? []) {
    // The original text is kept beside the number, because "30.0" would become 30.
    const holding = { ...toSpotBalanceEntry(toSpotBalance(balance)), exactTotal: balance.total };
    // Later steps divide the cost by the total, so a zero must not get past here.
    if (holding.total <= 0) continue;
    // Orders can hold more than the total: 1 with 2 on hold gives 0 available, not -1.
    const amounts = { total: holding.total, hold: holding.hold, available: Math.max(0, holding.available) };
    const share = parseHip4SpotBalanceCoin(holding.coin);
    // Must be asked before the general case, since a settled share also parses as a share and
    // would become a row.
    if (share?.kind === 'settled') {
      const { outcomeId, coin } = share;
      settled[outcomeId] = { outcomeId, coin, ...amounts, entryNtl: holding.entryNtl };
    } else if (share) {
      rows.push(rowOfOutcome(holding, share.outcome, markets, outcomeMeta));
    } else {
      const symbol = holding.coin.toUpperCase();
      rows.push(rowOfToken(holding, symbol, markets));
      // A dollar coin is entered twice with different worth: its row counts the whole total, this
      // entry only what is free. With 100 held and 30 on hold, that is 100 and 70.
      if (isQuoteAsset(symbol)) quotes[symbol] = { symbol, ...amounts, valueUsd: amounts.available };
    }
  }

  return {
    hyperliquidSpotTokens: rows,
    hyperliquidSpotBalances: Object.fromEntries(rows.map((row) => [row.address.toLowerCase(), row.uiAmount])),
    hyperliquidQuoteBalances: quotes,
    hyperliquidSpotUsdValue: rows.reduce((sum, row) => sum + row.valueUsd, 0),
    hyperliquidSettledOutcomeBalances: settled,
  };
}

/**
 * These win over the full name in the market list.
 */
const OWN_NAMES = new Map([
  ['USDC', 'Hyperliquid USDC'],
  ['HYPE', 'HYPE'],
]);

function rowOfToken(holding: Holding, symbol: string, markets: SpotMarketIndex): PortfolioToken {
  const token = markets.findToken(symbol, holding.token);
  const pair = token && markets.findPair(token.index);
  return {
    ...valueHolding(holding, pair?.context, isQuoteAsset(symbol) ? 1 : undefined),
    address: pair ? `@${pair.index}` : `hl:${symbol}`,
    decimals: token?.weiDecimals ?? token?.szDecimals ?? 0,
    name: OWN_NAMES.get(symbol) ?? (token?.fullName || token?.name || symbol),
    symbol,
    logoURI: getHyperliquidSpotCoinLogoURL(symbol),
    categories: ['hyperliquid'],
    verified: token?.isCanonical ?? false,
  };
}

/**
 * The entry price divides by the total without a check, relying on the caller to have skipped
 * empty balances.
 */
function rowOfOutcome(
  holding: Holding,
  outcome: Hip4OutcomeIdentity,
  markets: SpotMarketIndex,
  outcomeMeta: OutcomeMeta,
): PortfolioToken {
  const { name, symbol, eventId } = getHip4OutcomeDisplay(outcomeMeta, outcome);
  return {
    ...valueHolding(holding, markets.findContext(outcome.coin)),
    address: outcome.portfolioAddress,
    decimals: 0,
    name,
    symbol,
    categories: ['hyperliquid', 'hip4', 'prediction'],
    verified: false,
    hip4Encoding: outcome.encoding,
    hip4OutcomeId: outcome.outcomeId,
    hip4OutcomeSide: outcome.side,
    hip4EventId: eventId,
    hip4Coin: outcome.coin,
    hip4TokenName: outcome.tokenName,
    hip4EntryPrice: holding.entryNtl / holding.total,
    hip4EntryValue: holding.entryNtl,
  };
}

/** What has no market price is worth what was paid for it. */
function valueHolding(
  { total, exactTotal, entryNtl }: Holding,
  context?: SpotMarketContext,
  fixedPrice?: number,
) {
  // The middle price steps in only when the mark is absent. With neither, this is NaN, which fails
  // the comparison below just as 0 does.
  const mark = Number(context?.markPx ?? context?.midPx);
  // 30 shares that cost 12 and have no market price count as 0.4 each, so their worth is again 12.
  const priceUsd = fixedPrice ?? (mark > 0 ? mark : entryNtl / total);
  // A missing or zero price gives a change of 0 instead of a division by zero. From 16 to 20 is 4
  // / 16, or 25%.
  const dayAgo = Number(context?.prevDayPx);
  return {
    chainID: HL_SPOT_PORTFOLIO_CHAIN_ID,
    balance: exactTotal,
    uiAmount: total,
    holders: 0,
    priceUsd,
    valueUsd: total * priceUsd,
    priceChange24hPercent: dayAgo > 0 && priceUsd > 0 ? ((priceUsd - dayAgo) / dayAgo) * 100 : 0,
  };
}
