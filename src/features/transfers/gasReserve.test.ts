import { gasService } from '@/core/chains/gasService';
import { NATIVE_SOL_MINT } from '@/core/chains/nativeSol';
import { BASE_NATIVE_ETH_ADDRESS, EVM_NATIVE_TOKEN_ADDRESS } from '@/core/chains/nativeTokens';
import { ARBITRUM_NATIVE_ETH_ADDRESS } from '@/core/chains/walletOnlyChains';
import * as walletType from '@/core/wallet/walletType';
import { computeGasReserve } from './gasReserve';

const sol = { chainID: 'solana', address: NATIVE_SOL_MINT };
const eth = { chainID: 'base', address: BASE_NATIVE_ETH_ADDRESS };
const bnb = { chainID: 'bsc', address: EVM_NATIVE_TOKEN_ADDRESS };

const startWith = (wallet: walletType.WalletType, gas: object | null) => {
  jest.spyOn(walletType, 'getCurrentWalletType').mockReturnValue(wallet);
  jest.spyOn(gasService, 'getChainGas').mockResolvedValue(gas as never);
};

afterEach(() => jest.restoreAllMocks());

test.each([
  ['SOL, whose fees somebody else pays', sol, 0.001],
  ['ETH on Base, where nobody pays any', eth, 0],
  ['a token', { chainID: 'solana', address: 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v' }, 0],
  ['POL', { chainID: 'polygon', address: EVM_NATIVE_TOKEN_ADDRESS }, 0.2],
  ['ETH on Arbitrum', { chainID: 'arbitrum', address: ARBITRUM_NATIVE_ETH_ADDRESS }, 0.0002],
  ['what is on no chain', { address: NATIVE_SOL_MINT }, 0],
])('of %s a wallet of the service keeps back what it needs', async (_, token, reserve) => {
  startWith('mpc', { gasPrice: 1e15, priorityMedium: 1e15 });
  expect(await computeGasReserve(token)).toBe(reserve);
});

test.each([
  ['for a bridge', sol, { gasPrice: 6000, priorityMedium: 0.01 }, 0.001 + (800 + 12_000) * 1.3e-9],
  ['without a base fee', sol, { gasPrice: 0 }, 0.001 + 10_000 * 1.3e-9],
  ['without any data', sol, null, 0.001],
  ['on an EVM chain', bnb, { gasPrice: 1e9 }, 0.000156],
  ['on one without any data', bnb, null, 0],
])('whoever pays their own fees keeps them back %s', async (_, token, gas, reserve) => {
  startWith('eoa', gas);
  expect(await computeGasReserve(token)).toBeCloseTo(reserve, 12);
});
