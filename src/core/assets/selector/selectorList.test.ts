import { NATIVE_SOL_MINT, WRAPPED_SOL_MINT } from './constants';
import { getSwapTokenBalance } from './selectorBalances';
import { mergeTokenSelectorTokens, rankTokenSelectorTokens } from './selectorList';
import { getTokenSelectorIdentityKey, type SelectorToken } from './selectorToken';

const ZERO = `0x${'0'.repeat(40)}`;
const token = (symbol: string, more: Partial<SelectorToken> = {}): SelectorToken => ({
  chainID: 'base',
  address: `0x${symbol}`,
  symbol,
  ...more,
});
const readerOf = (balances: Record<string, number>) => (address: string) => balances[address] ?? 0;

test.each([
  [{ chainID: 'base', address: ' 0xAbC ' }, 'base:token:0xabc'],
  [
    { chainID: 'base', extensions: { assetKeyV2: { chain: 'base', kind: 'token', address: '0xABC' } } },
    'base:token:0xabc',
  ],
  [{ chainID: 'bsc', address: ZERO }, 'bsc:native'],
  [{ chainID: 'solana', address: NATIVE_SOL_MINT }, 'solana:native'],
  [{ chainID: 'solana', address: WRAPPED_SOL_MINT }, `solana:token:${WRAPPED_SOL_MINT}`],
  [{ chainID: 'base', symbol: 'abc' }, 'base:symbol:ABC'],
  [{ address: '0xabc' }, 'unknown'],
] as const)('the identity of %j is %s', (record, key) => {
  expect(getTokenSelectorIdentityKey(record)).toBe(key);
});

test('a native coin is read under its own address and its marker, and no balance is below 0', () => {
  const coin = { address: 'bsc:native', isNative: true };
  const reader = jest.fn(readerOf({ 'bsc:native': 1, [ZERO]: 3 }));
  expect(getSwapTokenBalance(coin, reader, 'bsc')).toBe(3);
  expect(reader).toHaveBeenCalledWith(ZERO, 'bsc', 'native');
  expect(getSwapTokenBalance(coin, reader)).toBe(0);
  for (const odd of [Number.NaN, -2]) expect(getSwapTokenBalance(token('A'), () => odd)).toBe(0);
});

test('a visible holding replaces its catalogue entry; a hidden, spam or empty one leaves it', () => {
  const catalogTokens = ['A', 'B', 'C', 'D'].map((symbol) =>
    token(symbol, { address: `0x${symbol.toLowerCase()}` }),
  );
  const held = token('D');
  const merged = mergeTokenSelectorTokens({
    catalogTokens,
    portfolioTokens: [
      token('A', { extensions: { visibility: 'hidden' } }),
      token('B', { extensions: { visibility: 'suspected_spam' } }),
      token('C'),
      held,
    ],
    getTokenBalance: readerOf({ '0xA': 1, '0xB': 1, '0xD': 1 }),
  });
  expect(merged).toEqual([held, ...catalogTokens.slice(0, 3)]);
  expect(merged[0]).toBe(held);
});

test('tokens rank by their own value, else the live price, else their own price; the rest by symbol', () => {
  const ranked = rankTokenSelectorTokens({
    tokens: [
      token('Z'),
      token('b', { name: 'first' }),
      token('OWN', { priceUsd: 2 }),
      token('b', { name: 'second' }),
      token('LIVE', { priceUsd: 1 }),
      token('VALUE', { valueUsd: 12, priceUsd: 100 }),
    ],
    getTokenBalance: readerOf({ '0xOWN': 5, '0xLIVE': 5, '0xVALUE': 5 }),
    getTokenPrice: (id) => (id === 'base:token:0xlive' ? 4 : 0),
  });
  expect(ranked.map(({ symbol, name }) => name ?? symbol)).toEqual([
    'LIVE',
    'VALUE',
    'OWN',
    'first',
    'second',
    'Z',
  ]);
});
