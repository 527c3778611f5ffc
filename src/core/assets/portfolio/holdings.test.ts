import { findCosts } from '@test/altered';
import * as v from 'valibot';
import { POLYGON_PUSD_ADDRESS } from '@/core/chains/polygonTokens';
import { chainPortfolioV2ToLegacy, readChainPortfolioV2 } from '../sources/chainPortfolio';
import { LegacyPortfolio } from '../sources/legacyPortfolio';
import { composeHoldings, findTokenBalance, findTokenQuantity } from './holdings';
import type { PortfolioToken } from './portfolioToken';
import { getPredictionCashTokenUsdValue, isPredictionCashToken } from './predictionCash';

const EVM = '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913';
const TOTAL = '12.3456789012345678901234';

const holding = (asset: object, formatted: string, more: object = {}) => ({
  asset,
  quantity: { raw: `${formatted}00`, decimals: 2, formatted },
  price: { priceUsd: '1', valueUsd: formatted },
  visibility: 'visible',
  ...more,
});
const token = (chain: string, address?: string) => ({ chain, kind: 'token', address });

function snapshotOf(chains: Record<string, unknown[]>) {
  const snapshots = Object.entries(chains).map(([chain, holdings]) => ({ chain, holdings }));
  return chainPortfolioV2ToLegacy(
    readChainPortfolioV2({ snapshots, totals: { visibleUsd: TOTAL, allPricedUsd: '99' } }),
  );
}

const row = (fields: Partial<PortfolioToken>): PortfolioToken => ({
  address: EVM,
  chainID: 'polygon',
  decimals: 0,
  balance: '7',
  uiAmount: 7,
  name: '',
  symbol: '',
  holders: 0,
  categories: [],
  priceUsd: 1,
  valueUsd: 7,
  ...fields,
});

test("the platform's holdings become rows, whatever one of them lacks", () => {
  const snapshot = snapshotOf({
    solana: [
      holding({ chain: 'solana', kind: 'native' }, '2', { symbol: 'SOL' }),
      holding(token('solana'), '1'),
      null,
    ],
    base: [
      holding(token('base', EVM), '3', {
        assetKey: `base:token:${EVM}`,
        visibility: 'suspected_spam',
        price: { priceUsd: '', valueUsd: 'much', source: 'none' },
      }),
    ],
  });
  const spamKey = `base:token:${EVM.toLowerCase()}`;
  expect(snapshot).toMatchObject({
    userPortfolio: [
      { address: 'solana:native', name: 'SOL', is_native: true, verified: true, balance: '200' },
      {
        address: EVM,
        name: 'USDC',
        symbol: 'USDC',
        priceUsd: 0,
        valueUsd: 0,
        verified: false,
        extensions: { priceV2: { source: 'none' } },
      },
    ],
    walletBalances: { 'solana:native': 2, [spamKey]: 3 },
    hiddenAssetKeys: [spamKey],
    visibleUsdExact: TOTAL,
    userPNL: { totalPnL: 0, percentageChange: 0 },
  });
  expect(snapshot.isPartial).toBe(true);
  expect(() => readChainPortfolioV2({ totals: {} })).toThrow('invalid');
});

test('what the app knows by its address keeps its name, whatever somebody calls it', () => {
  const aero = { symbol: 'AERO', name: 'Aerodrome', logoUrl: 'https://pictures.test/aero.svg' };
  const { userPortfolio } = snapshotOf({
    base: [
      holding(token('base', EVM), '50', aero),
      holding({ chain: 'base', kind: 'native' }, '1', aero),
      holding(token('base', `0x${'1'.repeat(40)}`), '1', aero),
    ],
    solana: [holding(token('solana', 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v'), '1', aero)],
  });
  const legacy = { address: EVM, chainID: 'base', balance: '1', decimals: 6, logoURI: aero.logoUrl, ...aero };
  const { userPortfolio: older } = v.parse(LegacyPortfolio, { userPortfolio: [legacy] });
  const names = [...userPortfolio, ...older].map(({ name, symbol }) => `${name} ${symbol}`);
  expect(names).toEqual(['USDC USDC', 'ETH ETH', 'Aerodrome AERO', 'USDC USDC', 'USDC USDC']);
  expect(JSON.stringify([userPortfolio[0], older]).includes('aero.svg')).toBe(false);
});

test('a holding needs its asset and its exact amount; without a sum of its own, the answer is added up', async () => {
  const answer = {
    snapshots: [{ chain: 'base', holdings: [holding(token('base', EVM), '3', { symbol: 'USDC' })] }],
    totals: { visibleUsd: '3', allPricedUsd: '3' },
    pnl: { totalUsd: '1', percentage: '2' },
  };
  const read = (body: unknown) => composeHoldings(chainPortfolioV2ToLegacy(readChainPortfolioV2(body)), []);
  const draw = ({ portfolio, totalBalance }: ReturnType<typeof read>) =>
    portfolio.map((one) => [one.symbol.toUpperCase(), String(one.uiAmount), String(totalBalance)]);
  const { all } = await findCosts(answer, read, draw);
  expect(all).toEqual(['snapshots']);
  expect(read({ ...answer, totals: null }).totalBalance).toBe(3);
  const damaged = { ...answer, snapshots: [{ chain: 'base', holdings: [{ visibility: 'visible' }] }] };
  expect(readChainPortfolioV2(damaged).isPartial).toBe(true);
  const spam = { ...answer, snapshots: [{ chain: 'base', holdings: [{ visibility: 'suspected_spam' }] }] };
  expect(readChainPortfolioV2(spam).isPartial).toBe(false);
});

test('an address alone finds a balance only where one chain holds it; legacy data knows no chains', () => {
  const onBase = { base: [holding(token('base', EVM), '3')] };
  const once = composeHoldings(snapshotOf(onBase), []);
  const twice = composeHoldings(snapshotOf({ ...onBase, bsc: [holding(token('bsc', EVM), '4')] }), []);
  expect(findTokenBalance(once, EVM.toLowerCase())).toBe(3);
  expect(findTokenBalance(twice, EVM)).toBe(0);
  expect(findTokenBalance(twice, EVM, 'bsc')).toBe(4);
  expect(findTokenBalance(twice, '', 'bsc')).toBe(0);
  expect(findTokenQuantity(twice, { chainID: 'bsc', address: EVM.toLowerCase() })?.raw).toBe('400');

  const legacy = { ...snapshotOf({}), source: undefined, walletBalances: { [EVM.toLowerCase()]: 5 } };
  expect(findTokenBalance(composeHoldings(legacy, []), EVM, 'bsc', 'native')).toBe(5);
});

test('what the backend reports and the app also reads counts once', () => {
  const cash = { address: POLYGON_PUSD_ADDRESS, symbol: 'pUSD', name: 'Polymarket USD' };
  const snapshot = snapshotOf({
    polygon: [holding(token('polygon', EVM), '7'), holding(token('polygon', cash.address), '5', cash)],
  });
  const holdings = composeHoldings(snapshot, [row({}), row({ ...cash, balanceSource: 'prediction-cash' })]);
  expect(holdings.portfolio).toHaveLength(2);
  expect(holdings.totalBalance).toBe(Number(TOTAL));
});

test.each([
  ['polygon', '25', 1, { raw: '25', formatted: '2.5' }],
  ['polygon', '5', 3, { raw: '5', formatted: '0.005' }],
  ['polygon', '100', 2, { raw: '100', formatted: '1' }],
  ['polygon', '07', 0, null],
  ['polygon', '-7', 0, null],
  ['polygon', '7.0', 0, null],
  ['HYPERLIQUID', '100', 8, { raw: '10000000000', formatted: '100' }],
  ['HYPERLIQUID', '0.129', 2, { raw: '12', formatted: '0.12' }],
  ['HYPERLIQUID', '30.0', 0, { raw: '30', formatted: '30' }],
  ['HYPERLIQUID', '-1', 0, null],
])('on %s the balance %p with %p decimals is %j', (chainID, balance, decimals, quantity) => {
  const holdings = composeHoldings(undefined, [row({ chainID, balance, decimals })]);
  expect(findTokenQuantity(holdings, { chainID, address: EVM })).toEqual(
    quantity && { ...quantity, decimals },
  );
});

test.each([
  [{ balanceSource: 'prediction-cash', chainID: 'base', valueUsd: 3 }, true, 3],
  [{ chainID: ' POLYGON', symbol: 'PUSD ', name: 'Polymarket USD', priceUsd: 1, uiAmount: 25 }, true, 25],
  [{ balanceSource: 'prediction-cash', uiAmount: 25 }, true, 0],
  [{ chainID: 'polygon', symbol: 'pUSD', name: 'pUSD', valueUsd: 3 }, false, 0],
])('%j: prediction cash %p, worth %p as such', (candidate, isCash, value) => {
  expect(isPredictionCashToken(candidate)).toBe(isCash);
  expect(getPredictionCashTokenUsdValue(candidate)).toBe(value);
});
