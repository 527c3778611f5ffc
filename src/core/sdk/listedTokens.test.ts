import { renderHook } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { getVerifiedTokenAddressSet, mergeListedTokens, tokenKeys, useTokenVerified } from './listedTokens';

const token = (chainID: string, address: string, more = {}) => ({ chainID, address, ...more });

test('lists merge into one entry for each token: later content, first place', () => {
  const catalogue = [
    token('base', '0xAB', { name: 'old' }),
    token('solana', 'Abc'),
    token('solana', 'aBc'),
    { address: '0x1' },
    null,
  ];
  const merged = mergeListedTokens(catalogue, [token('base', '0xab', { name: 'new' })], { error: 'no list' });
  expect(merged).toEqual([
    token('base', '0xab', { name: 'new' }),
    token('solana', 'Abc'),
    token('solana', 'aBc'),
  ]);
});

test('a token is verified on every chain and in any letter case, as soon as a catalogue is there', () => {
  const verified = (address?: string) => renderHook(() => useTokenVerified(address));

  const early = verified('0xAB');
  expect(early.result.current).toBe(false);
  const listed = [token('base', '0xab', { verified: true }), token('base', '0xcd', { verified: false })];
  queryClient.setQueryData(tokenKeys.robinhoodListed, listed);
  early.rerender();
  expect(early.result.current).toBe(false);
  expect(verified('0xAb').result.current).toBe(true);
  expect(verified('0xcd').result.current).toBe(false);
  expect(verified(undefined).result.current).toBe(false);
  expect(getVerifiedTokenAddressSet(listed)).toBe(getVerifiedTokenAddressSet(listed));
});
