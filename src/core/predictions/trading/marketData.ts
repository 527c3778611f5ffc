import * as v from 'valibot';
import { predictionsPaths } from '@/core/backendPaths';
import { KnownFigure, maybe, plainObject, validItems, validValues } from '@/core/schemas';
import { readAnswer } from '@/core/sdk/readAnswer';
import type { PredictionsTransport } from '../transport/PredictionsTransport';

export type PriceHistoryInterval = '1d' | '1w' | '1m' | 'max';

const PriceHistory = v.object({
  /** Time `t` in seconds, price `p` from 0 to 1. */
  history: validItems(v.object({ t: KnownFigure, p: KnownFigure })),
});
export type PriceHistory = v.InferOutput<typeof PriceHistory>;

const Balance = plainObject({ balance: maybe(v.string()) });
const Midpoint = plainObject({ mid: maybe(v.union([v.number(), v.string()])) });
const OrderScoring = v.object({ scoring: v.boolean() });

/** Balances, prices over time, and the reads of the person's own venue account. */
export const marketDataOperations = (api: PredictionsTransport) => ({
  /** In base units; anything but a text of digits is no balance. */
  async getBalance(platform: string): Promise<v.InferOutput<typeof Balance>> {
    return readAnswer(Balance, await api.request('GET', predictionsPaths.balance, { query: { platform } }));
  },

  async getPriceHistory(tokenId: string, interval: PriceHistoryInterval): Promise<PriceHistory> {
    const query = { tokenId, interval };
    return readAnswer(PriceHistory, await api.request('GET', predictionsPaths.priceHistory, { query }));
  },

  /** At most 20 tokens for each call. */
  async getBatchPriceHistory(record: {
    tokenIds: readonly string[];
    interval: PriceHistoryInterval;
  }): Promise<Record<string, PriceHistory>> {
    const answer = await api.request('POST', predictionsPaths.batchPriceHistory, { body: record });
    return readAnswer(validValues(PriceHistory), answer);
  },

  async getMidpoint(tokenId: string): Promise<v.InferOutput<typeof Midpoint>> {
    return readAnswer(Midpoint, await api.request('GET', predictionsPaths.midpoint, { query: { tokenId } }));
  },

  getRewards(): Promise<unknown> {
    return api.request('GET', predictionsPaths.rewards);
  },

  async getOrderScoring(platform: string, orderId: string): Promise<v.InferOutput<typeof OrderScoring>> {
    const path = predictionsPaths.orderScoring(orderId);
    return readAnswer(OrderScoring, await api.request('GET', path, { query: { platform } }));
  },

  getCurrentRebates(record: { date: string; makerAddress?: string }): Promise<unknown> {
    const { date, makerAddress } = record;
    return api.request('GET', '/predictions/polymarket/rebates/current', { query: { date, makerAddress } });
  },

  getPolymarketNotifications(): Promise<unknown> {
    return api.request('GET', '/predictions/polymarket/notifications');
  },

  getRelayerTransactions(): Promise<unknown> {
    return api.request('GET', '/predictions/polymarket/relayer/transactions');
  },

  getPolymarketApiKeys(): Promise<unknown> {
    return api.request('GET', '/predictions/polymarket/api-keys');
  },
});
