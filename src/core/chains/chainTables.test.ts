import { isEvmAddress } from './evm/address';
import { ROBINHOOD_CHAIN } from './evm/robinhoodChain';
import { NATIVE_SOL_MINT, RELAY_NATIVE_SOL, toRelaySolAddress, WRAPPED_SOL_MINT } from './nativeSol';
import { getNativeAddress, getNativeSymbol, isNativeGasToken, type TokenIdentity } from './nativeTokens';
import { POLYMARKET_CONTRACTS } from './venue/polymarket';
import {
  ARBITRUM_NATIVE_ETH_ADDRESS,
  getWalletOnlyRelayTokenAddress,
  isEvmCompatibleChain,
  isWalletOnlyNativeToken,
  WALLET_ONLY_EVM_CHAINS,
} from './walletOnlyChains';

const ZERO = `0x${'0'.repeat(40)}`;
const TOKEN = '0x55d398326f99059ff775485246999027b3197955';

test.each<[TokenIdentity, string | undefined, boolean]>([
  [{ chainID: 'bsc', address: TOKEN, is_native: true }, undefined, true],
  [{ chainID: 'bsc', address: TOKEN }, undefined, false],
  [{ chainID: 'bsc', address: ZERO }, undefined, true],
  [{ chainID: 'bsc' }, undefined, false],
  [{ address: ZERO }, undefined, false],
  [{ address: ZERO }, 'polygon', true],
  [{ chainID: 'polygon', address: '0x0000000000000000000000000000000000001010' }, undefined, true],
  [{ chainID: 'base', address: `0x${'E'.repeat(40)}` }, undefined, true],
  [{ chainID: 'base', address: ZERO }, undefined, false],
  [{ chainID: 'solana', address: NATIVE_SOL_MINT }, undefined, true],
  [{ chainID: 'solana', address: WRAPPED_SOL_MINT }, undefined, false],
  [{ chainID: 'solana' }, undefined, false],
  [{ chainID: 'arbitrum', address: ARBITRUM_NATIVE_ETH_ADDRESS }, undefined, false],
])('%j on %s is a gas coin: %s', (token, chain, isNative) => {
  expect(isNativeGasToken(token, chain)).toBe(isNative);
});

test('the bridge gets its own names of native coins, and every other address as it is', () => {
  const names: [string, string, string][] = [
    ['base', 'BASE:Native', ZERO],
    ['arbitrum', 'arbitrum:native', ZERO],
    ['arbitrum', ARBITRUM_NATIVE_ETH_ADDRESS.toUpperCase().replace('0X', '0x'), ZERO],
    ['arbitrum', TOKEN, TOKEN],
    ['solana', 'solana:native', 'solana:native'],
    ['base', `0x${'e'.repeat(40)}`, `0x${'e'.repeat(40)}`],
  ];
  for (const [chain, address, name] of names) {
    expect(getWalletOnlyRelayTokenAddress(chain, address)).toBe(name);
  }
  expect(toRelaySolAddress(NATIVE_SOL_MINT)).toBe(RELAY_NATIVE_SOL);
  expect(toRelaySolAddress(WRAPPED_SOL_MINT)).toBe(WRAPPED_SOL_MINT);
});

test('no contract of the tables has a wrong checksum, with which nothing could be sent to it', () => {
  const tokens = [...WALLET_ONLY_EVM_CHAINS, ROBINHOOD_CHAIN].flatMap((chain) => chain.tokens);
  const contracts = [...tokens.map(({ address }) => address), ...Object.values(POLYMARKET_CONTRACTS)];
  expect(contracts.filter((address) => !isEvmAddress(address))).toEqual([]);
});

test('chains are told apart', () => {
  expect(['polygon', 'arbitrum', 'solana', undefined].map(isEvmCompatibleChain)).toEqual([
    true,
    true,
    false,
    false,
  ]);
  expect(isWalletOnlyNativeToken({ chainID: 'arbitrum', address: ARBITRUM_NATIVE_ETH_ADDRESS })).toBe(true);
  expect(isWalletOnlyNativeToken({ chainID: 'base', address: ARBITRUM_NATIVE_ETH_ADDRESS })).toBe(false);
  expect([getNativeSymbol('polygon'), getNativeAddress('bsc')]).toEqual(['POL', ZERO]);
  expect(() => getNativeSymbol('arbitrum')).toThrow('Unsupported chain: arbitrum');
});
