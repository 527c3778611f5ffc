import { queryClient } from '@/core/query/queryClient';
import { createListeners } from '@/platform/listeners';
import { hyperliquidHosts } from './endpoints';
import { hyperliquidKeys } from './queryKeys';

/** The chain id under which an owner's wallet signs for the exchange, on both networks. */
export const HYPERLIQUID_SIGNATURE_CHAIN_ID = '0x66eee';

let isTestnet = false;
const switches = createListeners();

export const isHLTestnet = (): boolean => isTestnet;

/** The word that ends the cache keys of spot and outcome data. */
export const hyperliquidNetwork = () => (isTestnet ? 'testnet' : 'mainnet');

export const hyperliquidHost = (testnet = isTestnet): string =>
  testnet ? hyperliquidHosts.testnet : hyperliquidHosts.mainnet;

/** Calls the listener after every switch of network. Returns what unsubscribes it. */
export const onNetworkSwitch = switches.subscribe;

/** Switches network. Clients, the unlocked agent and all that was read from the other network are dropped. */
export function setHLTestnet(testnet: boolean): void {
  if (testnet === isTestnet) return;
  isTestnet = testnet;
  switches.emit();
  // Most keys do not name the network.
  queryClient.removeQueries({ queryKey: hyperliquidKeys.all, type: 'inactive' });
  void queryClient.resetQueries({ queryKey: hyperliquidKeys.all });
}
