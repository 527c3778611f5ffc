import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { buildPolymarketTradesPageParams } from '@/core/markets/account/historyPages';
import type { ScopedPositionRecord } from '@/core/positions/accountScope';
import { retryOnce } from '@/core/query/queryClient';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { type PolymarketTrade, TradesPage } from './historyRecords';

/** What was paid for an outcome, and what a part of it has brought before the rest lost. */
export interface EarlierSales {
  totalBought: number;
  avgPrice: number;
  /** What came in, less all that was paid. */
  balance: number;
}

/** By the outcome's token. */
export type SalesByToken = ReadonlyMap<string, EarlierSales>;

const NONE: SalesByToken = new Map();
const ROWS_PER_READ = 500;
/** Who has traded more since counts such a bet by what was left of it. */
const MOST_READS = 4;
/** Of what was bought, a fee can have taken a little. */
const MOST_FEE = 0.1;

function isTold({ initialValue, realizedPnl, totalBought }: ScopedPositionRecord): boolean {
  const areSalesTold = realizedPnl === 0 || (realizedPnl !== undefined && totalBought !== undefined);
  return areSalesTold && initialValue !== undefined;
}

/** For those of the lost bets whose records don't tell it. */
export function useEarlierSales(lost: readonly ScopedPositionRecord[]) {
  const { sdk } = useNuvraSDK();
  const untold = lost.filter((record) => record.tokenId && !isTold(record));
  const user = untold[0]?.__predictionAccount.accountAddress ?? '';
  const held = untold.map(({ tokenId = '', size = 0 }) => [tokenId, size] as const).sort();
  const { data, isLoading } = useQuery({
    queryKey: ['prediction-market-activity', 'earlier sales', user, held],
    async queryFn() {
      const trades: (PolymarketTrade | null)[] = [];
      for (let reads = 0; reads < MOST_READS; reads += 1) {
        const page = { ...buildPolymarketTradesPageParams(user, trades.length), limit: ROWS_PER_READ };
        const rows = v.parse(TradesPage, await sdk?.predictionMarkets.getTrades(page));
        trades.push(...rows);
        if (rows.length === 0 || findSales(trades, held).size === held.length) break;
      }
      return findSales(trades, held);
    },
    enabled: sdk !== null && user !== '',
    // What has lost is traded no more. Only trades that were not all there are worth another look.
    staleTime: ({ state }) => (state.data?.size === held.length ? Number.POSITIVE_INFINITY : 120_000),
    retry: retryOnce,
  });
  return { sales: data ?? NONE, isLoading };
}

/** Only where the trades are all there: what they leave must be what is held. */
function findSales(
  trades: readonly (PolymarketTrade | null)[],
  held: readonly (readonly [tokenId: string, size: number])[],
): SalesByToken {
  const sales = new Map<string, EarlierSales>();
  for (const [tokenId, size] of held) {
    const totals = { BUY: { shares: 0, dollars: 0 }, SELL: { shares: 0, dollars: 0 } };
    for (const trade of trades) {
      if (trade?.asset !== tokenId || !trade.side) continue;
      const { size: shares = Number.NaN, price = Number.NaN, value = shares * price } = trade;
      totals[trade.side].shares += shares;
      totals[trade.side].dollars += value;
    }
    const { BUY: bought, SELL: sold } = totals;
    const balance = sold.dollars - bought.dollars;
    const isWhole = Math.abs(bought.shares - sold.shares - size) <= bought.shares * MOST_FEE;
    if (!isWhole || !Number.isFinite(balance)) continue;
    sales.set(tokenId, { totalBought: bought.shares, avgPrice: bought.dollars / bought.shares, balance });
  }
  return sales;
}
