import { NATIVE_SOL_MINT, WRAPPED_SOL_MINT } from '@/core/chains/nativeSol';
import { formatAssetKey } from './assetKey';
import {
  getTokenPriceIdentityKey,
  normalizePriceAssetId,
  normalizePriceIdentity,
  priceAssetIdsForToken,
} from './priceIdentity';
import { areSameTokenIdentity, getTokenIdentityKey, type TokenRecord } from './tokenIdentity';

const EVM = '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913';
const evm = EVM.toLowerCase();
const MINT = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';

const listed: TokenRecord = { chainID: 'base', address: EVM };
const held: TokenRecord = {
  ...listed,
  extensions: { assetKeyV2: { chain: 'base', kind: 'token', address: EVM } },
};

test('an asset key folds the case of EVM addresses only, and needs an address', () => {
  expect(formatAssetKey({ chain: 'base', kind: 'token', address: EVM })).toBe(`base:token:${evm}`);
  expect(formatAssetKey({ chain: 'solana', kind: 'token', address: MINT })).toBe(`solana:token:${MINT}`);
  expect(formatAssetKey({ chain: 'bsc', kind: 'native', address: EVM })).toBe('bsc:native');
  expect(() => formatAssetKey({ chain: 'base', kind: 'token' })).toThrow();
});

test.each<[TokenRecord | undefined, string | undefined, string]>([
  [undefined, 'base', 'null'],
  [{ address: EVM }, undefined, 'unknown'],
  [held, undefined, `base:token:${evm}`],
  [listed, undefined, `base:${evm}`],
  [{ ...listed, extensions: { assetKeyV2: { chain: 'base', kind: 'token' } } }, undefined, `base:${evm}`],
  [{ chainID: 'solana', address: ` ${MINT} ` }, undefined, `solana:${MINT}`],
  [{ address: MINT }, 'solana', `solana:${MINT.toLowerCase()}`],
  [{ chainID: 'base', symbol: ' aero ', name: 'x' }, undefined, 'base:symbol:AERO'],
  [{ chainID: 'base', name: 'Aero' }, undefined, 'base:name:AERO'],
  [{ chainID: 'base' }, undefined, 'base:name:unknown'],
])('the identity of %j under %s is %s', (token, fallbackChain, key) => {
  expect(getTokenIdentityKey(token, fallbackChain)).toBe(key);
});

test('two records are one token on the chain that either names', () => {
  expect(areSameTokenIdentity({ address: evm }, listed)).toBe(true);
  expect(areSameTokenIdentity({ chainID: 'bsc', address: evm }, listed)).toBe(false);
  expect(areSameTokenIdentity(undefined, undefined)).toBe(false);
});

test.each<[Parameters<typeof normalizePriceIdentity>, string]>([
  [[` solana:token:${MINT} `], `solana:token:${MINT}`],
  [[`base:token:${EVM}`], `base:token:${evm}`],
  [[MINT], MINT.toLowerCase()],
  [[`Solana:token:${MINT}`], `solana:token:${MINT.toLowerCase()}`],
  [[MINT, ' Solana '], `solana:token:${MINT}`],
  [[EVM, 'base'], `base:token:${evm}`],
  [['anything', 'BSC', 'native'], 'bsc:native'],
])('the price store holds %j under %s', (asked, key) => {
  expect(normalizePriceIdentity(...asked)).toBe(key);
});

test('of the ids sent to the server only a bare EVM address is folded', () => {
  const kept = [EVM.slice(0, -1), `base:token:${EVM}`, MINT];
  expect([` ${EVM}`, ' ', ...kept].map(normalizePriceAssetId)).toEqual([evm, undefined, ...kept]);
});

test.each<[TokenRecord, string, string[]]>([
  [held, `base:token:${evm}`, [`base:token:${evm}`]],
  [{ ...listed, priceAssetId: EVM }, EVM, [evm, `base:token:${evm}`]],
  [{ chainID: ' BSC ', address: evm, is_native: true }, 'bsc:native', ['bsc:native']],
  [{ chainID: 'solana', address: MINT }, `solana:token:${MINT}`, [`solana:token:${MINT}`]],
  [{ address: WRAPPED_SOL_MINT }, '', [WRAPPED_SOL_MINT, NATIVE_SOL_MINT]],
  [{ address: EVM }, '', [evm]],
  [{ address: EVM, is_native: true }, '', []],
])('the price of %j is looked up by %j and arrives under %j', (token, key, ids) => {
  expect(getTokenPriceIdentityKey(token)).toBe(key);
  expect(priceAssetIdsForToken(token)).toEqual(ids);
});
