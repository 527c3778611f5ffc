import { segment } from '@/core/backendPaths';
import { BaseService } from '../BaseService';

export interface ChainGasData {
  gasPrice: number;
  priorityMedium: number;
  /** Native coins to keep for fees. */
  recommendedReserve: number;
}

/** The gas records of all chains, by chain key. */
export type GasData = Partial<Record<string, ChainGasData>>;

/** What network fees cost at the moment. */
export class GasService extends BaseService {
  getAllGas(): Promise<GasData> {
    return this.get('/gas/all');
  }

  getChainGas(chain: string): Promise<ChainGasData> {
    return this.get(`/gas/${segment(chain)}`);
  }
}
