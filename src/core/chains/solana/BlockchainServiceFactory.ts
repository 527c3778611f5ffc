import { APP_CHAIN, type AppChain } from '@/core/sdk/chains';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { defaultNodes } from '../endpoints';
import { type ConnectionInfo, SolanaSigningService } from './SolanaSigningService';

export const DEFAULT_CONNECTIONS: Readonly<Record<AppChain, ConnectionInfo>> = {
  [APP_CHAIN.SOLANA]: { endpoint: defaultNodes.solana, network: 'mainnet-beta' },
  [APP_CHAIN.BSC]: { endpoint: defaultNodes.bsc, network: 'mainnet' },
  [APP_CHAIN.BASE]: { endpoint: defaultNodes.base, network: 'mainnet' },
  [APP_CHAIN.POLYGON]: { endpoint: defaultNodes.polygon, network: 'mainnet' },
  [APP_CHAIN.ROBINHOOD]: { endpoint: defaultNodes.robinhood, network: 'mainnet' },
};

const solanaInstances = new Map<string, SolanaSigningService>();

/** Hands out the signing service of a node: the same one to everybody. */
export const BlockchainServiceFactory = {
  getSolanaService(connection: ConnectionInfo, sdk?: NuvraSDK): SolanaSigningService {
    const known = solanaInstances.get(connection.endpoint);
    if (known) {
      if (sdk) known.setSDK(sdk);
      return known;
    }
    const made = new SolanaSigningService(connection, sdk);
    solanaInstances.set(connection.endpoint, made);
    return made;
  },

  getService(chain: string, connection: ConnectionInfo, sdk?: NuvraSDK): SolanaSigningService {
    if (!this.isSupported(chain)) throw new Error(`Unsupported blockchain type: ${chain}`);
    return this.getSolanaService(connection, sdk);
  },

  clearInstances(): void {
    solanaInstances.clear();
  },

  getSupportedBlockchains: (): string[] => [APP_CHAIN.SOLANA],

  isSupported: (chain: string): boolean => chain === APP_CHAIN.SOLANA,
};
