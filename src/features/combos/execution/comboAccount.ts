import { type UserProfile, useAuthStore } from '@/core/auth/authStore';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import {
  useLinkedAccounts,
  useLinkedPredictionTradingAccount,
} from '@/core/trading/linked/linkedAccountStore';
import {
  MANAGED_WALLET_TYPE,
  type PolymarketWalletType,
  readStoredWallets,
} from '@/core/trading/setup/storedWallets';
import type { Translate } from '@/core/translate';
import { accountLabel } from '@/features/accounts/accountTexts';

/** The Polymarket account that buys or sells a combo, and the key that signs for it. */
export interface ComboAccount {
  /** Null for the account that the app manages. */
  linkedAccountId: string | null;
  signerAddress: string;
  /** Holds the cash and the combos. */
  makerAddress: string;
  signatureType: number | string;
  /** Only of the managed account. */
  walletType?: PolymarketWalletType;
}

const SIGNATURE_TYPES: Record<PolymarketWalletType, number> = { safe: 2, deposit: 3 };

/** Nothing while the account has not been set up. */
function toManagedAccount(user: UserProfile | null): ComboAccount | null {
  const { proxy, walletType = MANAGED_WALLET_TYPE } = readStoredWallets(user);
  if (!user?.bnbWallet || !proxy) return null;
  return {
    linkedAccountId: null,
    signerAddress: user.bnbWallet,
    makerAddress: proxy,
    signatureType: SIGNATURE_TYPES[walletType],
    walletType,
  };
}

/** Nothing for an account that no device can sign for. */
function toLinkedAccount(account: LinkedPredictionAccount | undefined): ComboAccount | null {
  const { accountId = '', signerAddress, funderAddress, signatureType } = account ?? {};
  if (!signerAddress || !funderAddress || signatureType === undefined) return null;
  return { linkedAccountId: accountId, signerAddress, makerAddress: funderAddress, signatureType };
}

/**
 * What somebody with more than one account calls this one; null is the managed one. Nothing for whoever has no other,
 * nor for an account that has been unlinked.
 */
export function nameComboAccount(
  linkedAccountId: string | null,
  accounts: readonly LinkedPredictionAccount[],
  t: Translate,
): string | undefined {
  const account = accounts.find(({ accountId }) => accountId === linkedAccountId) ?? null;
  if (accounts.length === 0 || (linkedAccountId !== null && !account)) return undefined;
  return accountLabel(account, accounts, t);
}

/** The account with this id; null names the managed one. Without an id, the one that new trades use. */
export function useComboAccount(linkedAccountId?: string | null): ComboAccount | null {
  const user = useAuthStore((state) => state.user);
  const { accounts } = useLinkedAccounts();
  const selected = useLinkedPredictionTradingAccount();
  const id = linkedAccountId === undefined ? selected?.accountId : linkedAccountId;
  return id ? toLinkedAccount(accounts.find(({ accountId }) => accountId === id)) : toManagedAccount(user);
}
