import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { aToken } from '@/features/assets/token.fixture';
import { useSendFlowStore } from './sendFlowStore';
import {
  getFundingAssetBalance,
  resolveSendWalletAddress,
  SEND_TOKEN_SELECTOR_CHAINS,
  useSendFlow,
} from './useSendFlow';

const USDC_ON_BASE = '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913';
const PUSD = '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB';

test.each([
  ['no token', {}, { source: 'cash', token: null, chain: null, senderAddress: null }],
  ['a token without its chain', { tokenAddress: USDC_ON_BASE }, { source: 'cash', token: null }],
  ['a chain without a token', { chain: 'base' }, { source: 'cash', chain: null }],
  [
    'a token that is held',
    { tokenAddress: USDC_ON_BASE.toUpperCase().replace('0X', '0x'), chain: 'base' },
    { source: 'token', chain: 'base', step: 'recipient', token: { symbol: 'USDC', chainID: 'base' } },
  ],
  [
    'a token that is not held',
    { tokenAddress: USDC_ON_BASE, chain: 'solana', enableTokenSelection: false },
    { source: 'token', chain: 'solana', step: 'asset', token: null, enableTokenSelection: false },
  ],
  ['prediction cash', { tokenAddress: PUSD, chain: 'polygon' }, { source: 'token', token: null }],
])('a route with %s starts its session once the wallet’s tokens are known', async (_, route, session) => {
  const { result, firstResult } = await renderAppHook(() => useSendFlow(route));
  expect(firstResult.isStarted).toBe(false);
  await waitFor(() => expect(result.current.isStarted).toBe(true));
  expect(useSendFlowStore.getState()).toMatchObject(session);
});

test('a session starts without its token when the portfolio cannot be read', async () => {
  const { sandbox } = await startTestApp();
  const times = Number.POSITIVE_INFINITY;
  sandbox.faults.add({ kind: 'error', path: /portfolio/, status: 400, times });
  const { result } = await renderAppHook(() => useSendFlow({ tokenAddress: USDC_ON_BASE, chain: 'base' }));
  await waitFor(() => expect(result.current.isStarted).toBe(true));
  expect(useSendFlowStore.getState()).toMatchObject({ source: 'token', token: null, step: 'asset' });
});

test('the person sends from the wallet that is on the chain', () => {
  const wallets = { solanaAddress: 'sol', bnbAddress: '0xevm' };
  const addressOn = (chain: string) => resolveSendWalletAddress(chain, wallets);
  expect(['bsc', 'base', 'polygon', 'robinhood', 'arbitrum'].map(addressOn)).toEqual(Array(5).fill('0xevm'));
  expect(['solana', 'ethereum', ''].map(addressOn)).toEqual(['sol', null, null]);
  expect(resolveSendWalletAddress('base', null)).toBeNull();
});

test('the chains whose tokens can be sent', () => {
  expect(
    SEND_TOKEN_SELECTOR_CHAINS.map(({ key, shortLabel, iconFallback }) => [key, shortLabel, iconFallback]),
  ).toEqual([
    ['solana', 'Solana', 'SOL'],
    ['bsc', 'BNB Chain', 'BNB'],
    ['base', 'Base', 'BASE'],
    ['polygon', 'Polygon', 'POL'],
    ['robinhood', 'Robinhood', 'RHC'],
    ['arbitrum', 'Arbitrum', 'ETH'],
  ]);
});

test('only what can be spent funds a send', () => {
  const balanceOf = (token: Parameters<typeof aToken>[1], formatted?: string) =>
    getFundingAssetBalance(
      {
        getTokenQuantity: () => (formatted === undefined ? null : { raw: '1', decimals: 0, formatted }),
        getTokenBalance: (_address, _chain, kind) => (kind === 'native' ? 2 : 3),
      },
      aToken('AERO', token),
    );
  expect(balanceOf({}, '1.5')).toBe(1.5);
  expect(balanceOf({}, 'unreadable')).toBe(0);
  expect(balanceOf({})).toBe(3);
  expect(balanceOf({ address: '', is_native: true })).toBe(2);
  expect(balanceOf({ address: ' ' }, '1')).toBe(0);
  expect(balanceOf({ chainID: '' }, '1')).toBe(0);
});
