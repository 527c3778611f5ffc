import type { TokenRecord } from '@/core/assets/identity/tokenIdentity';
import type { SelectorToken } from '@/core/assets/selector/selectorToken';
import { createPersonStore } from '@/core/stores/createStore';
import type { ChainPresentation } from './selectorChains';

/** What a flow asks of the token selector. */
export interface TokenSelectorOptions {
  title: string;
  /** "modal": the flow draws `TokenSelectorContent` on its own screen, in place of the shared sheet. */
  presentation?: 'modal' | 'sheet';
  /** The chains to offer, in order. */
  chainPresentation?: readonly ChainPresentation[];
  allowedChains?: readonly string[];
  /** The chip to start with: a chain key or "ALL". */
  preferredChain?: string;
  /** Shown as selected. Neither this nor the disabled token can be picked. */
  currentToken?: TokenRecord | null;
  disabledToken?: TokenRecord | null;
  sortByValue?: boolean;
  excludeStockTokens?: boolean;
  tokenFilter?: (token: SelectorToken) => boolean;
  closeButtonPosition?: 'left' | 'right';
  onSelectToken: (token: SelectorToken) => Promise<void> | void;
  /** Only when the selector closes without a selection. */
  onClose?: () => void;
}

export interface TokenSelectorRequest extends TokenSelectorOptions {
  id: string;
  currentToken: TokenRecord | null;
  disabledToken: TokenRecord | null;
}

interface TokenSelectorModalState {
  request: TokenSelectorRequest | null;
  /** Of the "modal" presentation only. */
  isVisible: boolean;
  setRequest(request: TokenSelectorRequest | null): void;
  setVisible(isVisible: boolean): void;
  clear(): void;
  /** Claims a request: true for exactly one caller, who may then call its callbacks. */
  clearIfRequestId(id: string): boolean;
}

/** The one token selection that is open. */
export const useTokenSelectorModalStore = createPersonStore<TokenSelectorModalState>((set, get) => ({
  request: null,
  isVisible: false,
  setRequest: (request) => set({ request }),
  setVisible: (isVisible) => set({ isVisible }),
  clear: () => set({ request: null, isVisible: false }),
  clearIfRequestId(id) {
    if (get().request?.id !== id) return false;
    get().clear();
    return true;
  },
}));
