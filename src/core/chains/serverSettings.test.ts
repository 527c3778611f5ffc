import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { CachedGasService } from './gasService';
import type * as RpcConfigModule from './rpcConfig';

describe('the nodes that the backend names', () => {
  /** The app just started: nothing is loaded. */
  const start = () => {
    let module: typeof RpcConfigModule | undefined;
    jest.isolateModules(() => {
      module = jest.requireActual('./rpcConfig');
    });
    if (!module) throw new Error('Not loaded');
    return module;
  };
  const sdkWith = (answer: unknown) => {
    const getRpcEndpoints = jest.fn(async () => answer);
    return { sdk: { app: { getRpcEndpoints } } as unknown as NuvraSDK, getRpcEndpoints };
  };

  test('reach every chain that has some, whether its service is there before or after them', async () => {
    const { followRpcEndpoints, initializeRpcConfig, loadRpcConfig } = start();
    const taken: unknown[] = [];
    const follow = (chain: 'bsc' | 'base' | 'polygon' | 'solana') =>
      followRpcEndpoints(chain, (urls) => taken.push([chain, urls]));
    follow('bsc');
    follow('base');
    const { sdk, getRpcEndpoints } = sdkWith({
      bsc: [' ', ''],
      base: [' https://a ', 7, 'https://a', 'https://b'],
      solana: ['https://s'],
      mars: ['https://m'],
    });
    const [config] = await Promise.all([
      initializeRpcConfig(sdk),
      loadRpcConfig(sdk),
      initializeRpcConfig(sdk),
    ]);
    follow('solana');
    follow('polygon');
    expect(taken).toEqual([
      ['base', ['https://a', 'https://b']],
      ['solana', ['https://s']],
    ]);
    expect(config).toEqual({
      bsc: [],
      base: ['https://a', 'https://b'],
      solana: ['https://s'],
      mars: ['https://m'],
    });
    await initializeRpcConfig(sdk);
    expect(getRpcEndpoints).toHaveBeenCalledTimes(1);
  });

  test('are asked for again only when reading them broke', async () => {
    const { getRpcConfig, loadRpcConfig } = start();
    const { sdk, getRpcEndpoints } = sdkWith({});
    expect(await loadRpcConfig(null)).toBeNull();
    getRpcEndpoints.mockRejectedValueOnce(new Error('Broken'));
    expect(await loadRpcConfig(sdk)).toBeNull();
    expect(await loadRpcConfig(sdk)).toEqual({ bsc: [], solana: [] });
    expect(getRpcConfig()).toEqual({ bsc: [], solana: [] });
  });
});

test('gas data lasts five seconds, and longer while there is none better', async () => {
  let now = 1_000_000;
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  const service = new CachedGasService();
  expect(await service.getChainGas('base')).toBeNull();
  const base = { gasPrice: 1, priorityMedium: 1, recommendedReserve: 0.1 };
  const getAllGas = jest.fn<Promise<unknown>, []>().mockRejectedValueOnce(new Error('Away'));
  const getChainGas = jest.fn(async (chain: string) => (chain === 'Base' ? base : {}));
  service.initialize({ gas: { getAllGas, getChainGas } as unknown as NuvraSDK['gas'] });
  expect(await service.getChainGas('Base')).toBe(base);
  getAllGas.mockResolvedValue({});
  expect(await service.getChainGas('bsc')).toBeNull();

  getAllGas.mockResolvedValue({ base, bsc: { ...base, gasPrice: 3 } });
  expect(await service.getChainGas('BNB')).toMatchObject({ gasPrice: 3 });
  const asked = getAllGas.mock.calls.length;
  now += 4999;
  expect(await service.getChainGas('polygon')).toBeNull();
  expect(getAllGas).toHaveBeenCalledTimes(asked);
  now += 1;
  getAllGas.mockResolvedValue({ mars: base });
  expect(await service.getChainGas('Base')).toBe(base);
  expect(getAllGas).toHaveBeenCalledTimes(asked + 1);
  jest.restoreAllMocks();
});
