// Loaded with the first screen: keep this file small, and free of the client and the signer.
import * as v from 'valibot';
import { useShallow } from 'zustand/react/shallow';
import { useAuthStore } from '@/core/auth/authStore';
import { createPersonStore } from '@/core/stores/createStore';
import type { LinkedPredictionAccount } from './linkedAccountRecords';

/** The id that stands for the app's own account wherever an account is named. */
export const MANAGED_ACCOUNT_ID = 'mpc';

interface LinkedAccountData {
  /** Whose accounts these are. */
  userId: string | undefined;
  accounts: readonly LinkedPredictionAccount[];
  /** By account id: whether this device holds the account's key. Missing while nobody has looked. */
  signerAvailability: Readonly<Record<string, boolean>>;
  /** What the portfolio shows: "all", "mpc" or the id of a linked account. */
  portfolioSelection: string;
  /** Whose cash orders and transfers spend; null for the managed account. */
  tradingAccount: LinkedPredictionAccount | null;
  /** They had no linked account when the accounts were last listed. All that a restart leaves. */
  hadNone: boolean;
}

interface LinkedAccountActions {
  setAccounts(userId: string, accounts: readonly LinkedPredictionAccount[]): void;
  /** Replaces the whole map. */
  setSignerAvailability(userId: string, availability: Readonly<Record<string, boolean>>): void;
  selectPortfolio(selection: string): void;
  selectTradingAccount(account: LinkedPredictionAccount): void;
  useMpcForTrading(): void;
  reset(): void;
}

export type LinkedAccountState = LinkedAccountData & LinkedAccountActions;

const initial: LinkedAccountData = {
  userId: undefined,
  accounts: [],
  signerAvailability: {},
  portfolioSelection: 'all',
  tradingAccount: null,
  hadNone: false,
};

export const useLinkedPredictionAccountStore = createPersonStore<LinkedAccountState>(
  (set, get) => ({
    ...initial,
    setAccounts(userId, accounts) {
      const before = get();
      const hadNone = accounts.length === 0;
      if (before.userId !== userId) return set({ ...initial, userId, accounts, hadNone });
      const { portfolioSelection, signerAvailability, tradingAccount } = before;
      const staysSelected =
        portfolioSelection === MANAGED_ACCOUNT_ID || findById(accounts, portfolioSelection);
      set({
        accounts,
        hadNone,
        tradingAccount: findById(accounts, tradingAccount?.accountId),
        portfolioSelection: staysSelected ? portfolioSelection : 'all',
        signerAvailability: Object.fromEntries(
          Object.entries(signerAvailability).filter(([id]) => findById(accounts, id)),
        ),
      });
    },
    setSignerAvailability(userId, availability) {
      if (get().userId === userId) set({ signerAvailability: { ...availability } });
    },
    selectPortfolio: (portfolioSelection) => set({ portfolioSelection }),
    selectTradingAccount: (account) =>
      set({ tradingAccount: account, portfolioSelection: account.accountId }),
    useMpcForTrading: () => set({ tradingAccount: null, portfolioSelection: MANAGED_ACCOUNT_ID }),
    reset: () => set(initial),
  }),
  {
    name: 'linked-accounts',
    pick: ({ hadNone }) => ({ hadNone }),
    schema: v.object({ hadNone: v.boolean() }),
  },
);

const findById = (accounts: readonly LinkedPredictionAccount[], id: string | undefined) =>
  accounts.find(({ accountId }) => accountId === id) ?? null;

export const selectedPredictionTradingAccount = (): LinkedPredictionAccount | null =>
  useLinkedPredictionAccountStore.getState().tradingAccount;

/** Reads the store, which counts as empty while it holds somebody else's accounts. */
function useOwn<Value>(select: (data: LinkedAccountData) => Value): Value {
  const userId = useAuthStore(({ user }) => (user ? String(user.id) : null));
  return useLinkedPredictionAccountStore(
    useShallow((state) => select(state.userId === userId ? state : initial)),
  );
}

/** The signed-in person's linked accounts, and which of them this device can sign for. */
export const useLinkedAccounts = () =>
  useOwn(({ userId, accounts, signerAvailability }) => ({ userId, accounts, signerAvailability }));

/** The one linked account that the portfolio shows, if it shows one. */
export const useLinkedPredictionPortfolioAccount = () =>
  useOwn(({ accounts, portfolioSelection }) => findById(accounts, portfolioSelection));

/** The linked account that new trades use; null for the managed one. */
export const useLinkedPredictionTradingAccount = () => useOwn(({ tradingAccount }) => tradingAccount);
