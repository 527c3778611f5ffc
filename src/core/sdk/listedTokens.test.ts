/*
 * Checks how token lists are read, merged, loaded by a hook and searched for verified addresses.
 * The hooks share one `queryClient`, so what one test leaves in the cache is visible to the next.
 */
import { LISTED_TOKENS } from '@sandbox/world/tokens/catalogue.ts';
import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react';
import { createElement, type PropsWithChildren } from 'react';
import { getTokenSelectorIdentityKey } from '@/core/assets/selector/selectorToken';
import { queryClient } from '@/core/query';
import { findCosts } from '../../../jest/altered';
import { connectSandbox } from '../../../jest/sandbox';
import {
  getVerifiedTokenAddressSet,
  mergeListedTokens,
  readListedTokens,
  tokenKeys,
  useListedTokens,
  useTokenVerified,
} from './listedTokens';
import { NuvraSDKProvider } from './NuvraSDKProvider';

const token = (chainID: string, address: string, more = {}) => ({ chainID, address, ...more });

test('lists merge into one entry for each token: later content, first place', () => {
  // On Base, 0xAB and 0xab are the same token, so the later entry replaces the earlier one in its
  // place. Solana addresses depend on letter case, so Abc and aBc stay two tokens. A list that is
  // undefined adds nothing.
  const catalogue = [token('base', '0xAB', { name: 'old' }), token('solana', 'Abc'), token('solana', 'aBc')];
  const merged = mergeListedTokens(catalogue, [token('base', '0xab', { name: 'new' })], undefined);
  expect(merged).toEqual([
    token('base', '0xab', { name: 'new' }),
    token('solana', 'Abc'),
    token('solana', 'aBc'),
  ]);
});

test('a listed token needs only its chain and address', async () => {
  // Uses a token as a reader of the list would: the key comes from the required fields, while
  // symbol and categories may be missing.
  const draw = (tokens: ReturnType<typeof readListedTokens>) =>
    tokens.map((one) => [
      getTokenSelectorIdentityKey(one),
      one.symbol?.toUpperCase(),
      one.categories?.join(),
    ]);
  const costs = await findCosts(LISTED_TOKENS.slice(0, 2), readListedTokens, draw);
  expect(costs).toEqual({ all: [''], record: ['[0].chainID', '[0].address'] });
  // An absent list is an empty one, but a list whose sole entry has neither chain nor address
  // throws instead of passing for empty.
  expect(readListedTokens(null)).toEqual([]);
  expect(() => readListedTokens([{ symbol: 'USDC' }])).toThrow();
});

test('the catalogue is there even when the list of the Robinhood chain fails', async () => {
  const sandbox = connectSandbox();
  const robinhood = jest.fn(() => new Response('{}', { status: 500 }));
  const toSandbox = globalThis.fetch;
  // Only the request for the Robinhood chain gets the 500; all others go on to the fetch that was
  // in place before.
  globalThis.fetch = async (input, init) =>
    new Request(input, init).url.endsWith('?chain=robinhood') ? robinhood() : toSandbox(input, init);
  const wrapper = ({ children }: PropsWithChildren) =>
    createElement(
      QueryClientProvider,
      { client: queryClient },
      createElement(NuvraSDKProvider, null, children),
    );

  const resting = renderHook(() => useListedTokens({ enabled: false }), { wrapper });
  expect(resting.result.current).toMatchObject({ data: [], isFetching: false });
  const { result } = renderHook(() => useListedTokens(), { wrapper });
  expect(result.current.data).toEqual([]);
  await waitFor(() => expect(result.current.isFetching).toBe(true));
  await waitFor(() => expect(result.current.isFetching).toBe(false));
  expect(result.current).toMatchObject({ isSuccess: true, data: readListedTokens(LISTED_TOKENS) });
  // One call in all: the failure is not retried, and the disabled hook asked for nothing.
  expect(robinhood).toHaveBeenCalledTimes(1);
  // The next test expects no verified token at first, so the cached catalogue has to go.
  queryClient.clear();
  sandbox.disconnect();
});

test('a token is verified on every chain and in any letter case, as soon as a catalogue is there', () => {
  const verified = (address?: string) => renderHook(() => useTokenVerified(address));

  const early = verified('0xAB');
  expect(early.result.current).toBe(false);
  const listed = [token('base', '0xab', { verified: true }), token('base', '0xcd', { verified: false })];
  queryClient.setQueryData(tokenKeys.robinhoodListed, listed);
  early.rerender();
  expect(early.result.current).toBe(false);
  // Found by address alone, although the list spells it 0xab. The address 0xcd is listed too, but
  // its flag is false.
  expect(verified('0xAb').result.current).toBe(true);
  expect(verified('0xcd').result.current).toBe(false);
  expect(verified(undefined).result.current).toBe(false);
  // `toBe` asks for the very same set, so one list must not have its set built anew at each call.
  expect(getVerifiedTokenAddressSet(listed)).toBe(getVerifiedTokenAddressSet(listed));
});
