import { getTokenAddressKey } from '@/core/assets/identity/tokenIdentity';
import type { UnknownRecord } from '@/core/records';
import { createPersonStore } from '@/core/stores/createStore';
import type { OfferedToken } from './ownedTokenOptions';

interface TokenState {
  selectedToken: OfferedToken | null;
  tokenSecurityData: UnknownRecord | null;
  isLoadingToken: boolean;
  isLoadingTokenSecurity: boolean;
  tokenError: string | null;
  /** Newest first. */
  recents: readonly OfferedToken[];
  setSelectedToken(token: OfferedToken | null): void;
  setTokenSecurityData(data: UnknownRecord | null): void;
  setIsLoadingToken(isLoading: boolean): void;
  setIsLoadingTokenSecurity(isLoading: boolean): void;
  setTokenError(error: string | null): void;
  clearToken(): void;
  addRecent(token: OfferedToken): void;
  clearRecents(): void;
}

const MOST_RECENTS = 12;

const recentKeyOf = (token: OfferedToken) => `${token.chainID.toLowerCase()}:${getTokenAddressKey(token)}`;

/** The token that the person is looking at, and those they picked last. In memory only. */
export const useTokenStore = createPersonStore<TokenState>((set) => ({
  selectedToken: null,
  tokenSecurityData: null,
  isLoadingToken: false,
  isLoadingTokenSecurity: false,
  tokenError: null,
  recents: [],
  setSelectedToken: (selectedToken) => set({ selectedToken }),
  setTokenSecurityData: (tokenSecurityData) => set({ tokenSecurityData }),
  setIsLoadingToken: (isLoadingToken) => set({ isLoadingToken }),
  setIsLoadingTokenSecurity: (isLoadingTokenSecurity) => set({ isLoadingTokenSecurity }),
  setTokenError: (tokenError) => set({ tokenError }),
  clearToken: () => set({ selectedToken: null, tokenSecurityData: null, tokenError: null }),
  addRecent: (token) =>
    set(({ recents }) => {
      const others = recents.filter((recent) => recentKeyOf(recent) !== recentKeyOf(token));
      return { recents: [token, ...others].slice(0, MOST_RECENTS) };
    }),
  clearRecents: () => set({ recents: [] }),
}));

export const selectRecents = (state: TokenState) => state.recents;
export const selectSelectedToken = (state: TokenState) => state.selectedToken;
