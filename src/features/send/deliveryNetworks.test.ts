import {
  getAddressHint,
  getCashMinimumUsd,
  getDefaultDeliveryNetwork,
  getDeliveryNetwork,
  getReachableDeliveryNetworks,
  SEND_DELIVERY_NETWORKS,
} from './deliveryNetworks';

test('cash arrives as USDC in the decimals of its network', () => {
  expect(SEND_DELIVERY_NETWORKS.map(({ key, tokenDecimals }) => [key, tokenDecimals])).toEqual([
    ['base', 6],
    ['arbitrum', 6],
    ['polygon', 6],
    ['bsc', 18],
    ['ethereum', 6],
    ['solana', 6],
  ]);
});

test('only Ethereum asks for more than the least', () => {
  expect([undefined, 'base', 'ethereum'].map((key) => getCashMinimumUsd(getDeliveryNetwork(key)))).toEqual([
    2, 2, 20,
  ]);
});

test('people receive only where they have an address', () => {
  const keysFor = (...families: ('eip155' | 'solana')[]) =>
    getReachableDeliveryNetworks(Object.fromEntries(families.map((family) => [family, 'address']))).map(
      ({ key }) => key,
    );
  expect(keysFor('solana')).toEqual(['solana']);
  expect(keysFor('eip155')).toEqual(['base', 'arbitrum', 'polygon', 'bsc', 'ethereum']);
  expect(keysFor('eip155', 'solana')).toHaveLength(6);
  expect(getDeliveryNetwork('robinhood')).toBeUndefined();
  expect(getDefaultDeliveryNetwork('anything').key).toBe('base');
});

test('the hints name the networks', () => {
  expect(getAddressHint('eip155')).toBe(
    'EVM address · works on Base, Arbitrum, Polygon, BNB Chain, Ethereum',
  );
  expect(getAddressHint('solana')).toBe('Solana address · they get USDC on Solana');
});
