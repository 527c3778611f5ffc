import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import * as v from 'valibot';
import { queryClient } from '@/core/query';
import { isRecord } from '@/core/records';
import { FilledText, knownItems, maybe, validItems } from '@/core/schemas';
import { APP_CHAIN } from './chains';
import { useNuvraSDK } from './NuvraSDKProvider';
import { readAnswer } from './readAnswer';

/** Where data about tokens stands in the server-state cache. */
export const tokenKeys = {
  all: ['tokens'],
  listed: ['tokens', 'listed', 'catalog-v5'],
  robinhoodListed: ['tokens', 'listed', 'robinhood'],
  metadata: (address: string, chain?: string) => ['tokens', 'metadata', address, chain ?? 'any'] as const,
} as const;

const MaybeFilledText = maybe(FilledText);
const Flag = maybe(v.boolean());

/** A token that the app knows by name. */
const ListedToken = v.object({
  chainID: FilledText,
  address: FilledText,
  symbol: MaybeFilledText,
  name: MaybeFilledText,
  decimals: maybe(v.pipe(v.number(), v.integer(), v.minValue(0))),
  logoURI: MaybeFilledText,
  categories: maybe(validItems(v.string())),
  /** The backend's id of the token's price, where it is not the asset's own. */
  priceAssetId: MaybeFilledText,
  is_native: Flag,
  isNative: Flag,
  verified: Flag,
});
export type ListedToken = v.InferOutput<typeof ListedToken>;

const Catalogue = v.nullish(knownItems(ListedToken), []);

/** No answer at all is an empty catalogue; one that cannot be read is none. */
export const readListedTokens = (answer: unknown): ListedToken[] => readAnswer(Catalogue, answer);

const NO_TOKENS: ListedToken[] = [];

/** Addresses that differ only in letter case are one token, but for Solana. */
export function getCatalogTokenKey({ chainID, address }: Pick<ListedToken, 'chainID' | 'address'>): string {
  return `${chainID}:${chainID === APP_CHAIN.SOLANA ? address : address.toLowerCase()}`;
}

/** One entry for each token. A later entry brings newer content, and keeps the first one's place. */
export function mergeListedTokens(...lists: (readonly ListedToken[] | undefined)[]): ListedToken[] {
  const tokens = new Map<string, ListedToken>();
  for (const token of lists.flatMap((list) => list ?? [])) tokens.set(getCatalogTokenKey(token), token);
  return [...tokens.values()];
}

/** The catalogue of listed tokens, with those of the Robinhood chain. */
export function useListedTokens({ enabled = true }: { enabled?: boolean } = {}) {
  const tokens = useNuvraSDK().sdk?.tokens;
  const shared = {
    enabled: enabled && tokens !== undefined,
    placeholderData: NO_TOKENS,
    staleTime: 300000,
    gcTime: 600000,
  };
  const catalogue = useQuery({
    ...shared,
    queryKey: tokenKeys.listed,
    async queryFn() {
      if (!tokens) throw new Error('SDK tokens not initialized');
      return readListedTokens(await tokens.getListedTokens());
    },
  });
  const robinhood = useQuery({
    ...shared,
    queryKey: tokenKeys.robinhoodListed,
    async queryFn() {
      if (!tokens) throw new Error('SDK tokens not initialized');
      return await tokens
        .getRobinhoodTokens()
        .then(readListedTokens)
        .catch(() => NO_TOKENS);
    },
  });
  return {
    ...catalogue,
    data: mergeListedTokens(catalogue.data, robinhood.data),
    isFetching: catalogue.isFetching || robinhood.isFetching,
  };
}

const verifiedAddresses = new WeakMap<object, Set<string>>();

/** The addresses of a list's verified tokens, in lower case; worked out once for each list. */
export function getVerifiedTokenAddressSet(list: readonly unknown[]): Set<string> {
  let addresses = verifiedAddresses.get(list);
  if (!addresses) {
    addresses = new Set();
    for (const token of list) {
      if (isRecord(token) && token.verified === true && typeof token.address === 'string') {
        addresses.add(token.address.toLowerCase());
      }
    }
    verifiedAddresses.set(list, addresses);
  }
  return addresses;
}

/** Whether a listed token with this address is verified, as far as the catalogue is known. Answers from memory. */
export function isTokenVerified(address: string | undefined): boolean {
  if (!address) return false;
  return [tokenKeys.listed, tokenKeys.robinhoodListed].some((key) => {
    const list = queryClient.getQueryData<unknown>(key);
    return Array.isArray(list) && getVerifiedTokenAddressSet(list).has(address.toLowerCase());
  });
}

export function useTokenVerified(address?: string): boolean {
  // The answer stays for as long as the address does: a catalogue that arrives later moves no mark on the screen.
  return useMemo(() => isTokenVerified(address), [address]);
}
