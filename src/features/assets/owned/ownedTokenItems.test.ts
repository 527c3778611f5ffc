import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { getChainLabel } from '../chainLabels';
import { aToken } from '../token.fixture';
import { createBalanceRule, formatTokenBalance } from './ownedTokenBalances';
import {
  buildOwnedTokenSelectorItems,
  isOwnedTokenSelectorSelection,
  type OwnedTokenItemsInput,
} from './ownedTokenItems';
import { useTokenStore } from './tokenStore';

const tokens = [
  ...['ZED', 'SOL', 'usdc', 'HELD', 'OLD', 'ETH', 'ábc'].map((symbol) => aToken(symbol)),
  aToken('CAKE', { chainID: 'bsc' }),
  aToken('COPY', { address: '0xzed' }),
];

function list(more: Partial<OwnedTokenItemsInput<PortfolioToken>>): string {
  const items = buildOwnedTokenSelectorItems({
    tokens,
    selectedTokenAddress: '0xeth',
    selectedTokenChainId: 'BASE',
    sectionLabels: { current: 'current', recent: 'recent', owned: 'owned', popular: 'popular', all: 'all' },
    recentTokens: [aToken('GONE'), aToken('ETH'), aToken('STALE', { address: '0xOLD' })],
    getBalance: ({ symbol }) => (['HELD', 'ETH'].includes(symbol) ? 1 : 0),
    getChainLabel,
    ...more,
  });
  return items.map((item) => (item.kind === 'section' ? `${item.title}:` : item.token.symbol)).join(' ');
}

const LIKELY = 'current: ETH recent: OLD owned: HELD';

test.each([
  [{ searchQuery: '  ' }, `${LIKELY} popular: usdc SOL all: ábc CAKE ZED`],
  [{ includeAllSection: false }, `${LIKELY} popular: usdc SOL`],
  [{ popularSymbols: [] }, `${LIKELY} all: ábc CAKE SOL usdc ZED`],
  [{ popularSymbols: ['sol', 'ZED', 'SOL'], includeAllSection: false }, `${LIKELY} popular: ZED SOL`],
  [{ searchQuery: ' BNB ' }, 'CAKE'],
  [{ searchQuery: 'd coin' }, 'HELD OLD ZED'],
  [{ searchQuery: 'copy' }, ''],
  [
    {
      searchQuery: 'sun',
      getSearchAliases: ({ symbol }: PortfolioToken) => (symbol === 'SOL' ? ['Sun'] : []),
    },
    'SOL',
  ],
])('the list with %j', (more, expected) => {
  expect(list(more)).toBe(expected);
});

test.each([
  ['base', '0xabc', null, true],
  ['base', '0xabc', 'bsc', false],
  ['base', '', null, false],
  ['solana', ' 0xABC ', 'solana', true],
  ['SOLANA', '0xabc', null, false],
])('a token on %s is the choice %p on %p: %p', (chainID, address, chain, isChoice) => {
  expect(isOwnedTokenSelectorSelection(aToken('ABC', { chainID }), address, chain)).toBe(isChoice);
});

test('a balance by address counts only where one token has that address', () => {
  const all = [aToken('A'), aToken('B'), aToken('TWIN'), aToken('TWIN', { chainID: 'bsc' })];
  const balances = { 'base:0xa': 0, '0xa': 1, '0xb': 2, '0xtwin': 3 };
  expect(all.map(createBalanceRule(all, balances, () => 9))).toEqual([0, 2, 9, 9]);
});

test.each([
  [1234567, undefined, '1.23M'],
  [1000, undefined, '1.00K'],
  [999.5, undefined, '999.5000'],
  [0.5, 2, '0.50'],
  [0.5, 18, '0.500000'],
])('%p with %p decimals reads %s', (value, decimals, text) => {
  expect(formatTokenBalance(value, decimals)).toBe(text);
});

test('twelve recents are kept, each once; letter case tells only Solana addresses apart', () => {
  const { addRecent } = useTokenStore.getState();
  for (let number = 1; number <= 10; number += 1) addRecent(aToken(`T${number}`));
  for (const chainID of ['base', 'solana'])
    for (const symbol of ['x', 'X']) addRecent(aToken(symbol, { chainID }));
  const symbols = useTokenStore.getState().recents.map(({ symbol }) => symbol);
  expect(symbols.join(' ')).toBe('X x X T10 T9 T8 T7 T6 T5 T4 T3 T2');
});
