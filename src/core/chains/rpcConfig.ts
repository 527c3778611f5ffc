import type { NuvraSDK } from '@/core/sdk/NuvraSDK';

/** The nodes that the backend names for each chain. Keys that nobody here knows are carried along. */
export type RpcConfig = Record<string, string[]> & { bsc: string[]; solana: string[] };

type Sdk = Pick<NuvraSDK, 'app'> | null | undefined;

const CHAINS = ['bsc', 'base', 'solana', 'polygon', 'robinhood'] as const;
type ConfiguredChain = (typeof CHAINS)[number];

let loaded: RpcConfig | null = null;
let loading: Promise<RpcConfig | null> | null = null;
let isInitialized = false;
const followers = new Map<ConfiguredChain, (urls: string[]) => void>();

/**
 * A chain's service takes its nodes here: at once when they are known, else when they arrive. So start-up need not
 * load the chain libraries, and a service that is loaded later still gets its nodes.
 */
export function followRpcEndpoints(chain: ConfiguredChain, setRpcEndpoints: (urls: string[]) => void): void {
  followers.set(chain, setRpcEndpoints);
  if (loaded) applyEndpoints(loaded, chain);
}

export const getRpcConfig = (): RpcConfig | null => loaded;

/** Asks the backend until it has answered once; until then every service keeps its built-in node. */
export async function loadRpcConfig(sdk: Sdk): Promise<RpcConfig | null> {
  if (!sdk || loaded) return loaded;
  loading ??= load(sdk).finally(() => {
    loading = null;
  });
  return loading;
}

export async function initializeRpcConfig(sdk: Sdk): Promise<RpcConfig | null> {
  if (!sdk || (isInitialized && loaded)) return loaded;
  isInitialized = true;
  return loadRpcConfig(sdk);
}

async function load({ app }: NonNullable<Sdk>): Promise<RpcConfig | null> {
  try {
    const answer = await app.getRpcEndpoints();
    const config: RpcConfig = { ...answer, bsc: cleanUrls(answer.bsc), solana: cleanUrls(answer.solana) };
    for (const chain of CHAINS) {
      const urls = cleanUrls(answer[chain]);
      if (urls.length > 0) config[chain] = urls;
    }
    loaded = config;
    for (const chain of CHAINS) applyEndpoints(config, chain);
  } catch {
    // What is loaded by now counts; without it, a later call asks again.
  }
  return loaded;
}

function applyEndpoints(config: RpcConfig, chain: ConfiguredChain): void {
  const urls = cleanUrls(config[chain]);
  if (urls.length > 0) followers.get(chain)?.(urls);
}

/** The usable addresses of a list, each once, in their order. */
export function cleanUrls(list: unknown): string[] {
  if (!Array.isArray(list)) return [];
  const texts = list.map((item: unknown) => (typeof item === 'string' ? item.trim() : ''));
  return [...new Set(texts.filter((text) => text !== ''))];
}
