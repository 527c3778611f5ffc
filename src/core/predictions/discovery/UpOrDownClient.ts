import { segment } from '@/core/backendPaths';
import type { Query } from '../transport/address';
import { parsePredictionsApiError, readJson } from '../transport/errors';
import { type ReadOptions, sendCheckedRead } from './reads';

/** Reads the short rounds in which a coin ends up or down against its opening price. */
export class UpOrDownClient {
  readonly #baseUrl: string;

  constructor(baseUrl: string) {
    this.#baseUrl = baseUrl.replace(/\/$/, '');
  }

  /** The current and the next round of each series, by asset. */
  listMarkets(options: { asset?: string } & ReadOptions = {}): Promise<unknown> {
    return this.request('/up-or-down/live', { asset: options.asset }, options);
  }

  listGroupedMarkets(
    options: {
      asset?: string;
      category?: string;
      timeframe?: string;
      includeOrderbook?: boolean;
    } & ReadOptions = {},
  ): Promise<unknown> {
    const { asset, category, timeframe, includeOrderbook } = options;
    return this.request('/up-or-down/markets', { asset, category, timeframe, includeOrderbook }, options);
  }

  getMarketBySlug(slug: string, options: ReadOptions = {}): Promise<unknown> {
    return this.request(`/up-or-down/markets/${segment(slug)}`, {}, options);
  }

  getMarketPriceHistory(slug: string, options: { maxPoints?: number } & ReadOptions = {}): Promise<unknown> {
    const path = `/up-or-down/markets/${segment(slug)}/underlying-history`;
    return this.request(path, { maxPoints: options.maxPoints }, options);
  }

  getSupportedAssets(options: ReadOptions = {}): Promise<unknown> {
    return this.request('/up-or-down/assets', {}, options);
  }

  async request(path: string, query: Query, options: ReadOptions = {}): Promise<unknown> {
    const lost = `${path} failed before a response was received.`;
    const response = await sendCheckedRead(`${this.#baseUrl}/api${path}`, query, options, lost);
    if (!response.ok) throw await parsePredictionsApiError(response);
    return readJson(response);
  }
}

let upOrDown: UpOrDownClient | undefined;

/** The one up-or-down client of the process; only the first call needs the address. */
export function getUpOrDown(baseUrl?: string): UpOrDownClient {
  if (!upOrDown) {
    if (!baseUrl) throw new Error('getUpOrDown(): baseUrl is required on first call');
    upOrDown = new UpOrDownClient(baseUrl);
  }
  return upOrDown;
}
