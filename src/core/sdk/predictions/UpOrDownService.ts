import { segment } from '@/core/backendPaths';
import { BaseService, type RequestOptions } from '../BaseService';

const MARKETS = '/up-or-down/markets';

/** Short rounds on whether a price ends higher or lower. */
export class UpOrDownService extends BaseService {
  listMarkets(query: RequestOptions['params'] = {}): Promise<unknown> {
    return this.get('/up-or-down/live', { params: query });
  }

  listGroupedMarkets(query: RequestOptions['params'] = {}): Promise<unknown> {
    return this.get(MARKETS, { params: query });
  }

  getMarketBySlug(slug: string): Promise<unknown> {
    return this.get(`${MARKETS}/${segment(slug)}`);
  }

  /** The price that the round is about, from its start. */
  getMarketPriceHistory(slug: string, query: RequestOptions['params'] = {}): Promise<unknown> {
    return this.get(`${MARKETS}/${segment(slug)}/underlying-history`, { params: query });
  }

  getSupportedAssets(): Promise<unknown> {
    return this.get('/up-or-down/assets');
  }
}
