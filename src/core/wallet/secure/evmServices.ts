import { baseChainService } from '@/core/chains/evm/BaseChainService';
import { bnbService } from '@/core/chains/evm/BnbService';
import { robinhoodService } from '@/core/chains/evm/EvmWalletOnlyService';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { APP_CHAIN } from '@/core/sdk/chains';

/** The chains on which the backend may pay for a transaction. */
const sponsored = {
  [APP_CHAIN.BSC]: bnbService,
  [APP_CHAIN.BASE]: baseChainService,
  [APP_CHAIN.ROBINHOOD]: robinhoodService,
};
const traded = { ...sponsored, [APP_CHAIN.POLYGON]: polygonService };

export type SponsoredEvmService = (typeof sponsored)[keyof typeof sponsored];
type TradedEvmService = (typeof traded)[keyof typeof traded];

export const getSponsoredEvmService = (chain: string): SponsoredEvmService => find(sponsored, chain);
export const findSponsoredEvmService = (chainId?: number): SponsoredEvmService | undefined =>
  Object.values(sponsored).find((service) => service.chainId === chainId);
export const getEvmService = (chain: string): TradedEvmService => find(traded, chain);

function find<Service>(services: Readonly<Record<string, Service>>, chain: string): Service {
  const service = Object.hasOwn(services, chain) ? services[chain] : undefined;
  if (!service) throw new Error(`Unsupported EVM chain: ${chain}`);
  return service;
}
