import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import type { ChainGasData, GasData } from '@/core/sdk/tokens/GasService';

export type { ChainGasData, GasData };

/** What network fees cost at the moment, for estimates and reserves. Never fails; without knowledge it says null. */
export class CachedGasService {
  private static instance: CachedGasService | undefined;
  private readonly CACHE_TTL = 5000;
  private sdk: Partial<Pick<NuvraSDK, 'gas'>> | null = null;
  private cache: GasData | null = null;
  private lastFetch = 0;

  static getInstance(): CachedGasService {
    CachedGasService.instance ??= new CachedGasService();
    return CachedGasService.instance;
  }

  initialize(sdk: Partial<Pick<NuvraSDK, 'gas'>>): void {
    this.sdk = sdk;
  }

  async getGasData(): Promise<GasData | null> {
    const now = Date.now();
    if (this.cache && now - this.lastFetch < this.CACHE_TTL) return this.cache;
    if (!this.sdk?.gas) return this.cache;
    try {
      const answer = await this.sdk.gas.getAllGas();
      if (answer.base || answer.bsc || answer.solana) {
        this.cache = answer;
        this.lastFetch = now;
      }
    } catch {
      // The last known data goes on counting.
    }
    return this.cache;
  }

  async getChainGas(chain: string): Promise<ChainGasData | null> {
    const all = await this.getGasData();
    if (all) {
      const key = chain.toLowerCase();
      return all[key === 'bnb' ? 'bsc' : key] ?? null;
    }
    try {
      const answer = await this.sdk?.gas?.getChainGas(chain);
      return answer?.gasPrice === undefined ? null : answer;
    } catch {
      return null;
    }
  }
}

export const gasService = CachedGasService.getInstance();
