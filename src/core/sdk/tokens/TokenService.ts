import { segment } from '@/core/backendPaths';
import { isRecord } from '@/core/records';
import { BaseService } from '../BaseService';
import { APP_CHAIN } from '../chains';

/** What is known of a token: catalogue, prices over time, safety, holders. */
export class TokenService extends BaseService {
  getTokenInfo(address: string, chain: string): Promise<unknown> {
    return this.get('/token-info', { params: { address, chain } });
  }

  getListedTokens(): Promise<unknown> {
    return this.get('/listedTokens');
  }

  getTokensByChain(chain: string): Promise<unknown> {
    return this.get('/listedTokens', { params: { chain } });
  }

  getSolanaTokens(): Promise<unknown> {
    return this.getTokensByChain(APP_CHAIN.SOLANA);
  }

  getBscTokens(): Promise<unknown> {
    return this.getTokensByChain(APP_CHAIN.BSC);
  }

  getBaseTokens(): Promise<unknown> {
    return this.getTokensByChain(APP_CHAIN.BASE);
  }

  getRobinhoodTokens(): Promise<unknown> {
    return this.getTokensByChain(APP_CHAIN.ROBINHOOD);
  }

  async getListedTokensByCategory(category: string): Promise<unknown[]> {
    const listed = await this.getListedTokens();
    if (!Array.isArray(listed)) return [];
    return listed.filter(
      (token: unknown) =>
        isRecord(token) && Array.isArray(token.categories) && token.categories.includes(category),
    );
  }

  async getTrendingTokens(chain?: string): Promise<unknown[]> {
    const body = await this.get('/trending-tokens', { params: { chain } });
    const tokens = isRecord(body) ? body.trendingTokens : body;
    return Array.isArray(tokens) ? tokens : [];
  }

  getChartData(address: string, chain: string, timeFrame: string): Promise<unknown> {
    return this.get('/history-price', { params: { address, chain, timeFrame } });
  }

  getTokenOhlcv(address: string, chain: string, timeFrame: string): Promise<unknown> {
    return this.get('/price-ohlcv', { params: { address, chain, timeFrame } });
  }

  getTokenSecurity(address: string): Promise<unknown> {
    return this.get('/token-security', { params: { address } });
  }

  searchTokens(
    query?: string,
    chain?: string,
    { limit, offset }: { limit?: number; offset?: number } = {},
  ): Promise<unknown> {
    return this.getData('/birdeye-token-search', { query, chain, limit, offset });
  }

  getTokenMetadata(address: string, chain?: string): Promise<unknown> {
    return this.getData('/token-metadata', { address, chain });
  }

  getTokenHolders(address: string, chain: string): Promise<unknown> {
    return this.get(`/tokens/${segment(address)}/holders`, { params: { chain } });
  }

  getTokenTransfers(address: string, chain: string): Promise<unknown> {
    return this.get(`/tokens/${segment(address)}/transfers`, { params: { chain } });
  }

  private async getData(path: string, params: Record<string, string | number | undefined>): Promise<unknown> {
    const body = await this.get(path, { params });
    return isRecord(body) ? body.data : undefined;
  }
}
