import { predictionsPaths } from '@/core/backendPaths';
import type { PredictionsTransport } from '../transport/PredictionsTransport';
import type { NumberLike } from '../unifiedRecords';

export type PriceHistoryInterval = '1d' | '1w' | '1m' | 'max';

export interface PriceHistory {
  /** Time `t` in seconds, price `p` from 0 to 1. */
  history: { t: number; p: number }[];
}

/** Balances, prices over time, and the reads of the person's own venue account. */
export const marketDataOperations = (api: PredictionsTransport) => ({
  /** In base units; anything but a text of digits is no balance. */
  getBalance(platform: string): Promise<{ balance?: string }> {
    return api.request('GET', predictionsPaths.balance, { query: { platform } });
  },

  getPriceHistory(tokenId: string, interval: PriceHistoryInterval): Promise<PriceHistory> {
    return api.request('GET', predictionsPaths.priceHistory, { query: { tokenId, interval } });
  },

  /** At most 20 tokens for each call. */
  getBatchPriceHistory(record: {
    tokenIds: readonly string[];
    interval: PriceHistoryInterval;
  }): Promise<Record<string, PriceHistory>> {
    return api.request('POST', predictionsPaths.batchPriceHistory, { body: record });
  },

  getMidpoint(tokenId: string): Promise<{ mid?: NumberLike }> {
    return api.request('GET', predictionsPaths.midpoint, { query: { tokenId } });
  },

  getRewards<Answer = unknown>(): Promise<Answer> {
    return api.request('GET', predictionsPaths.rewards);
  },

  getOrderScoring(platform: string, orderId: string): Promise<{ scoring: boolean }> {
    return api.request('GET', predictionsPaths.orderScoring(orderId), { query: { platform } });
  },

  getCurrentRebates<Answer = unknown>(record: { date: string; makerAddress?: string }): Promise<Answer> {
    const { date, makerAddress } = record;
    return api.request('GET', '/predictions/polymarket/rebates/current', { query: { date, makerAddress } });
  },

  getPolymarketNotifications<Answer = unknown>(): Promise<Answer> {
    return api.request('GET', '/predictions/polymarket/notifications');
  },

  getRelayerTransactions<Answer = unknown>(): Promise<Answer> {
    return api.request('GET', '/predictions/polymarket/relayer/transactions');
  },

  getPolymarketApiKeys<Answer = unknown>(): Promise<Answer> {
    return api.request('GET', '/predictions/polymarket/api-keys');
  },
});
