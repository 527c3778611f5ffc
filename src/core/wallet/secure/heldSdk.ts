import { initializeRpcConfig } from '@/core/chains/rpcConfig';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';

let held: NuvraSDK | null = null;

/**
 * Keeps the SDK for the services that sign and send, which load with their first screen. The nodes' addresses arrive
 * when they do; until then each chain uses its built-in node.
 */
export function holdSdk(sdk: NuvraSDK): void {
  held = sdk;
  void initializeRpcConfig(sdk);
}

export const getHeldSdk = (): NuvraSDK | null => held;
