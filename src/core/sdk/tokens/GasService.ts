import type * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { Figure, plainObject, validValues } from '@/core/schemas';
import { BaseService } from '../BaseService';
import { readAnswer } from '../readAnswer';

const ChainGasData = plainObject({
  gasPrice: Figure,
  priorityMedium: Figure,
  /** Native coins to keep for fees. */
  recommendedReserve: Figure,
});
export type ChainGasData = v.InferOutput<typeof ChainGasData>;

const GasData = validValues(ChainGasData);
/** The gas records of all chains, by chain key. */
export type GasData = Partial<Record<string, ChainGasData>>;

/** What network fees cost at the moment. */
export class GasService extends BaseService {
  async getAllGas(): Promise<GasData> {
    return readAnswer(GasData, await this.get('/gas/all'));
  }

  async getChainGas(chain: string): Promise<ChainGasData> {
    return readAnswer(ChainGasData, await this.get(`/gas/${segment(chain)}`));
  }
}
