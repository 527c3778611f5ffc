import type { AssetQuantity, PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { bnbService } from '@/core/chains/evm/BnbService';
import { EVM_NATIVE_TOKEN_ADDRESS } from '@/core/chains/nativeTokens';
import { getLegacyQuantity } from './heldTokens';
import { calculateMaxSendable } from './maxSendable';

afterEach(() => jest.restoreAllMocks());

const heldOnBsc = (fields: Partial<PortfolioToken>): PortfolioToken => ({
  address: EVM_NATIVE_TOKEN_ADDRESS,
  chainID: 'bsc',
  decimals: 18,
  balance: '10000000000000000',
  uiAmount: 0.01,
  symbol: 'BNB',
  name: 'BNB',
  holders: 0,
  categories: [],
  priceUsd: 600,
  valueUsd: 6,
  is_native: true,
  ...fields,
});
const BNB = heldOnBsc({});
const USDT = heldOnBsc({
  address: '0xAb',
  decimals: 6,
  balance: '1000001',
  uiAmount: 1.000001,
  is_native: false,
});

test.each<[string, PortfolioToken, number | Error, string]>([
  ['the fee with a tenth on top stays behind', BNB, 0.001, '0.0089'],
  ['a fee that takes everything leaves nothing', BNB, 0.0095, '0'],
  ['a free network takes nothing', BNB, 0, '0.01'],
  ['without an estimate a twentieth stays behind', BNB, new Error('No answer'), '0.0095'],
  ['other tokens can go as a whole, unasked', USDT, new Error('Nobody should ask'), '1.000001'],
])('%s', async (_, token, fee, expected) => {
  const estimate = jest.spyOn(bnbService, 'estimateTransactionFee').mockImplementation(async () => {
    if (fee instanceof Error) throw fee;
    return fee;
  });
  const most = (quantity: AssetQuantity | null, to: string | null = null) =>
    calculateMaxSendable(token, 'bsc', '0xMe', to, [BNB, USDT], quantity);
  // The exact amount comes from the portfolio, or from the list of what is held.
  expect(await most(getLegacyQuantity(token, [BNB, USDT]))).toBe(expected);
  expect(await most(null)).toBe(expected);
  if (token.is_native) expect(estimate).toHaveBeenCalledWith('0xMe', '0xMe', 10n ** 16n);
  else expect(estimate).not.toHaveBeenCalled();
  expect(await calculateMaxSendable(token, 'bsc', null, null, [BNB], null)).toBe('0');
});

test('balances that are only known as numbers are read to the last digit that counts', () => {
  const quantityOf = (fields: Partial<PortfolioToken>) => getLegacyQuantity(USDT, [{ ...USDT, ...fields }]);
  expect(quantityOf({ address: '0xAB' })).toEqual({ raw: '1000001', decimals: 6, formatted: '1.000001' });
  expect(quantityOf({ balance: '1.5', uiAmount: 1.5 })).toMatchObject({ raw: '1500000', formatted: '1.5' });
  expect(quantityOf({ balance: '', uiAmount: 0 })).toMatchObject({ raw: '0' });
  expect(quantityOf({ chainID: 'base' })).toBeNull();
});
