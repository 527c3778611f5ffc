import { LISTED_TOKENS } from '@sandbox/world/tokens/catalogue.ts';
import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react';
import { createElement, type PropsWithChildren } from 'react';
import { queryClient } from '@/core/query';
import { connectSandbox } from '../../../jest/sandbox';
import {
  getVerifiedTokenAddressSet,
  mergeListedTokens,
  tokenKeys,
  useListedTokens,
  useTokenVerified,
} from './listedTokens';
import { NuvraSDKProvider } from './NuvraSDKProvider';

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

test('the catalogue is there even when the list of the Robinhood chain fails', async () => {
  const sandbox = connectSandbox();
  const robinhood = jest.fn(() => new Response('{}', { status: 500 }));
  const toSandbox = globalThis.fetch;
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
  expect(result.current).toMatchObject({ isSuccess: true, data: LISTED_TOKENS });
  expect(robinhood).toHaveBeenCalledTimes(1);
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
  expect(verified('0xAb').result.current).toBe(true);
  expect(verified('0xcd').result.current).toBe(false);
  expect(verified(undefined).result.current).toBe(false);
  expect(getVerifiedTokenAddressSet(listed)).toBe(getVerifiedTokenAddressSet(listed));
});
