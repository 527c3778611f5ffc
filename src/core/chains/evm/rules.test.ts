/*
 * Tests the rules that the EVM chain services share: gas prices, fee estimates, approval data, the
 * choice of node, lookup by key, address checksums and accounts from a phrase. Gas tests replace
 * getFeeData on a service's provider and then compare what the service makes of it. Most tests use
 * the imported service instances, so the spies have to be taken back after each one.
 */
import { isEvmAddress } from './address';
import { baseChainService } from './BaseChainService';
import { BnbService, bnbService } from './BnbService';
import type { EvmChainService } from './EvmChainService';
import {
  getOptionalWalletOnlyEvmService,
  getWalletOnlyEvmService,
  robinhoodService,
} from './EvmWalletOnlyService';
import type { FeeData, RequestedFees } from './gasStrategy';
import { polygonService } from './PolygonService';

/**
 * Rounding comes first because a product such as 1.15 * 1e9 may not be a whole number in floating
 * point, and BigInt throws on fractions.
 */
const gwei = (amount: number) => BigInt(Math.round(amount * 1e9));
/**
 * Amounts are in gwei. One that is left out becomes null, which stands for a network that does not
 * say it.
 */
const fees = (gasPrice?: number, max?: number, priority?: number): FeeData => ({
  gasPrice: gasPrice === undefined ? null : gwei(gasPrice),
  maxFeePerGas: max === undefined ? null : gwei(max),
  maxPriorityFeePerGas: priority === undefined ? null : gwei(priority),
});

afterEach(() => jest.restoreAllMocks());

const networkSays = (service: EvmChainService, data: FeeData | Error) =>
  jest.spyOn(service.getProvider(), 'getFeeData').mockImplementation(async () => {
    // Thrown inside the async function, the error arrives as a rejected promise, like a failed
    // request.
    if (data instanceof Error) throw data;
    return data;
  });

// Worked through: 3 gwei and 15 % are 3.45. 50 would become 57.5 but stops at 50 + 5. On Base, a
// cap of 0.01 ends below the priority fee, which its floor lifts to 0.15, so the cap follows to
// 0.15. The requested 0x77359400 is 2 gwei, which gives 2.3 in place of the network's 3.45.
test.each<[string, EvmChainService, FeeData, RequestedFees, gasPrice: number, priority?: number]>([
  ['raises a price by 15 %', bnbService, fees(3), {}, 3.45],
  ['never goes below the floor', bnbService, fees(0.1), {}, 1],
  ['adds 5 gwei at most', bnbService, fees(50), {}, 55],
  ['prices with caps where there are some', bnbService, fees(3, 3, 1), {}, 3.45, 1.15],
  ['lifts the cap to the priority fee', baseChainService, fees(0.01, 0.01, 0.001), {}, 0.15, 0.15],
  ['adds 1 gwei at most on Base', baseChainService, fees(10, 10, 2), {}, 11, 2.3],
  ['falls back on the floor', bnbService, fees(), {}, 1],
  ['prefers the fees that are asked for', bnbService, fees(3), { gasPrice: '0x77359400' }, 2.3],
])('the gas strategy %s', async (...row) => {
  const [, service, network, request, price, priority] = row;
  networkSays(service, network);
  const strategy = await service.buildAdaptiveGasStrategy(request);
  expect(strategy.effectiveGasPrice).toBe(gwei(price));
  // The overrides hold either gasPrice alone or both caps, never a mix; a row without a priority
  // fee expects the first form.
  expect(strategy.overrides).toEqual(
    priority === undefined
      ? { gasPrice: gwei(price) }
      : { maxFeePerGas: gwei(price), maxPriorityFeePerGas: gwei(priority) },
  );
});

test.each([
  ['BNB Smart Chain', bnbService],
  ['Base', baseChainService],
  ['Polygon', polygonService],
  ['Robinhood Chain', robinhoodService],
  ['Arbitrum', getWalletOnlyEvmService('arbitrum')],
])('no price is guessed on %s: the app’s own node knows it, or nothing is signed', async (_, service) => {
  networkSays(service, new Error('Away'));
  // A failed request is not the same as an answer full of nulls: that one ends at the floor price
  // in the table above, while this one has to reject.
  await expect(service.buildAdaptiveGasStrategy()).rejects.toThrow('Away');
  // The url has to differ from that of the node in use, since askOwnNode gives no answer where the
  // two are equal.
  const own = Object.assign(service.getOwnNode(), { url: 'https://own', getFeeData: async () => fees(600) });
  jest.spyOn(service, 'getOwnNode').mockReturnValue(own);
  // Each chain adds its own margin, so only the lower bound is common to all.
  expect((await service.buildAdaptiveGasStrategy()).effectiveGasPrice).toBeGreaterThanOrEqual(gwei(600));
});

test('fee estimates keep a reserve', async () => {
  networkSays(robinhoodService, fees(0.001));
  // At such a low price the cost stays under the chain's minGasReserve, and the reserve is what
  // comes back.
  expect(await robinhoodService.estimateTransactionFee()).toBe(0.0002);
  networkSays(robinhoodService, fees(10));
  // 10 gwei rise by 0.2 at most on this chain; 10.2 gwei times 120,000 units of gas are 0.001224
  // ETH.
  expect(await robinhoodService.estimateTransactionFee()).toBeCloseTo(0.001224, 9);
  expect(await bnbService.estimateTransactionFee('', '', 1n)).toBe(0.001);
  await expect(baseChainService.estimateTransactionFee()).rejects.toThrow(
    'Failed to fetch gas data for Base',
  );
});

test('an approval names whom it is for and exactly how much', async () => {
  const token = '0x55d398326f99059ff775485246999027b3197955';
  const spender = `0x${'ab'.repeat(20)}`;
  // Builds one 32-byte argument by hand, so that the expected data does not depend on the encoder:
  // ff becomes 62 zeros and ff.
  const word = (text: string) => text.replace('0x', '').toLowerCase().padStart(64, '0');
  const approve = (who: string, amount: string) => `0x095ea7b3${word(who)}${word(amount)}`;
  const usual = '0x10ED43C718714eb63d5aA57B78B54704E256024E';
  expect(await bnbService.getApproveData(token, '0', spender)).toEqual({
    to: token,
    data: approve(spender, '0'),
    value: '0x0',
  });
  // Without a spender the service fills in its chain's usual one. The number 255 has to appear as
  // hex ff.
  expect((await bnbService.getApproveData(token, 255)).data).toBe(approve(usual, 'ff'));
  const wrapper = '0x93070a847efEf7F70739046A929D47a521F5B8ee';
  expect((await polygonService.getApproveData(token, 1n)).data).toBe(approve(wrapper, '1'));
  // Refused are a fraction as text or as a number, a spender that is no address, a missing amount
  // and a negative one.
  for (const [amount, who] of [['1.5'], [1.5], ['1', 'friend'], [null], [-1n]] as const) {
    await expect(bnbService.getApproveData(token, amount, who)).rejects.toThrow(
      'Failed to prepare approve data',
    );
  }
  // One wrong letter in a checksum is somebody else, and no amount is not 0.
  const wrong = [[1n, 'friend'], [1n, '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1Beaed'], [null]] as const;
  for (const [amount, who] of wrong) {
    await expect(robinhoodService.getApproveData(token, amount, who)).rejects.toThrow(
      'Failed to prepare approve data',
    );
  }
  // This service also puts the chain id into the result, and without a spender the expected data
  // names the token's own address.
  expect(await robinhoodService.getApproveData(token, 1n)).toMatchObject({
    data: approve(token, '1'),
    chainId: 4663,
  });
});

test('a service goes to the first usable node of its list', () => {
  // A separate instance, so that changing the nodes does not touch the shared bnbService. Blank
  // entries are skipped and spaces trimmed.
  const service = new BnbService(['', ' https://a ', 'https://a']);
  expect(service.getCurrentRpcUrl()).toBe('https://a');
  // A list without a usable node, or none at all, leaves the current node in place.
  service.setRpcEndpoints([' ']);
  service.setRpcEndpoints(null);
  expect(service.getProvider().url).toBe('https://a');
  service.setRpcEndpoints(['https://b', 'https://c']);
  expect(service.getProvider().url).toBe('https://b');
});

test('wallet-only chains are found by their key', () => {
  expect(getWalletOnlyEvmService('arbitrum')).toBe(getOptionalWalletOnlyEvmService('arbitrum'));
  // Robinhood Chain has its own exported service and is not found by key. The optional lookup
  // answers null, the other one throws.
  expect([getOptionalWalletOnlyEvmService('robinhood'), getOptionalWalletOnlyEvmService('')]).toEqual([
    null,
    null,
  ]);
  expect(() => getWalletOnlyEvmService('robinhood')).toThrow('Unsupported wallet-only EVM chain: robinhood');
});

test('a wrong letter in a checksum is noticed', () => {
  const address = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
  // Only the 40 digits are put in capitals, so the 0x stays as it is.
  const forms = [address, address.toLowerCase(), `0x${address.slice(2).toUpperCase()}`];
  expect(forms.map(isEvmAddress)).toEqual([true, true, true]);
  // Capitalising the first a leaves the letters mixed, so the checksum counts and no longer fits.
  // The others are one digit short, empty, or no text.
  expect([address.replace('aA', 'AA'), address.slice(0, -1), '', null].map(isEvmAddress)).toEqual([
    false,
    false,
    false,
    false,
  ]);
});

test('a phrase gives its account, and nothing else does', async () => {
  const phrase = 'test test test test test test test test test test test junk';
  const { address } = await bnbService.restoreWalletFromPhrase(phrase);
  expect(address).toBe('0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266');
  // This path leads to the first Ethereum account, so the key here belongs to the address above.
  await expect(bnbService.derivePrivateKeyFromPhrase(phrase, "m/44'/60'/0'/0/0")).resolves.toBe(
    '0xac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80',
  );
  await expect(bnbService.restoreWalletFromPhrase('')).rejects.toThrow('Mnemonic phrase cannot be empty.');
  // The anchors demand this exact message, with nothing added about the phrase.
  await expect(bnbService.restoreWalletFromPhrase('test test')).rejects.toThrow(/^Invalid mnemonic phrase$/);
});
