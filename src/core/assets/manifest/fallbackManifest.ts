import { CHAIN_ICONS_URL, explorers } from '@/core/chains/endpoints';
import { APP_CHAIN } from '@/core/sdk/chains';
import type { ChainManifest, ChainMetadataDescriptor } from './chainManifest';

interface BuiltInChain extends Omit<ChainMetadataDescriptor, 'nativeAsset' | 'explorer'> {
  coin: { symbol: string; name: string; decimals: number };
  explorer: { name: string; baseUrl: string; addressPath?: string };
}

function describe({ coin, explorer, ...chain }: BuiltInChain): ChainMetadataDescriptor {
  const { name, baseUrl, addressPath = 'address' } = explorer;
  return {
    ...chain,
    nativeAsset: { kind: 'native', ...coin, icon: { url: chain.icon.url, fallback: coin.symbol } },
    explorer: {
      name,
      baseUrl,
      addressTemplate: `${baseUrl}/${addressPath}/{address}`,
      transactionTemplate: `${baseUrl}/tx/{transaction}`,
      tokenTemplate: `${baseUrl}/token/{token}`,
    },
  };
}

const logo = (folder: string) => `${CHAIN_ICONS_URL}/blockchains/${folder}/info/logo.png`;
const ETHER = { symbol: 'ETH', name: 'Ether', decimals: 18 };

/** What the app works from until the backend's manifest has arrived, and wherever no hook can ask for that one. */
export const FALLBACK_CHAIN_MANIFEST: ChainManifest = {
  schemaVersion: 3,
  chains: [
    describe({
      key: APP_CHAIN.SOLANA,
      family: 'solana',
      networkId: 'mainnet-beta',
      relayNetworkId: 792703809,
      name: 'Solana',
      shortName: 'Solana',
      coin: { symbol: 'SOL', name: 'Solana', decimals: 9 },
      explorer: { name: 'Solscan', baseUrl: explorers.solana, addressPath: 'account' },
      icon: { url: logo('solana'), fallback: 'SOL' },
    }),
    describe({
      key: APP_CHAIN.BSC,
      family: 'eip155',
      networkId: '56',
      name: 'BNB Smart Chain',
      shortName: 'BNB Chain',
      coin: { symbol: 'BNB', name: 'BNB', decimals: 18 },
      explorer: { name: 'BscScan', baseUrl: explorers.bsc },
      icon: { url: logo('binance'), fallback: 'BNB' },
    }),
    describe({
      key: APP_CHAIN.BASE,
      family: 'eip155',
      networkId: '8453',
      name: 'Base',
      shortName: 'Base',
      coin: ETHER,
      explorer: { name: 'BaseScan', baseUrl: explorers.base },
      icon: { url: logo('base'), fallback: 'BASE' },
    }),
    describe({
      key: APP_CHAIN.POLYGON,
      family: 'eip155',
      networkId: '137',
      name: 'Polygon',
      shortName: 'Polygon',
      coin: { symbol: 'POL', name: 'POL', decimals: 18 },
      explorer: { name: 'PolygonScan', baseUrl: explorers.polygon },
      icon: { url: logo('polygon'), fallback: 'POL' },
    }),
    describe({
      key: APP_CHAIN.ROBINHOOD,
      family: 'eip155',
      networkId: '4663',
      name: 'Robinhood Chain',
      shortName: 'Robinhood',
      coin: ETHER,
      explorer: { name: 'Robinhood Chain Blockscout', baseUrl: explorers.robinhood },
      icon: { url: `${explorers.robinhood}/favicon.ico`, fallback: 'RHC' },
    }),
  ],
};
