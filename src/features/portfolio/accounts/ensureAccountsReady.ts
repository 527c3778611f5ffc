import { useAuthStore } from '@/core/auth/authStore';
import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import {
  ensureLinkedPredictionAccountsReady,
  type ReadinessSigner,
} from '@/core/trading/linked/linkedAccountReadiness';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { createLinkedPredictionAccountsApi } from '@/core/trading/linked/linkedPredictionAccountsApi';
import { refreshLinkedAccounts } from '@/core/trading/linked/loadLinkedAccounts';
import { t } from '@/ui/language';
import { WalletImportError } from './failures';

/**
 * For a key that was just typed: authenticates its accounts with the venue and completes their approvals, then lists all of
 * the person's anew.
 */
export async function ensureAccountsReady(
  accounts: readonly LinkedPredictionAccount[],
  signer: ReadinessSigner,
): Promise<LinkedPredictionAccount[]> {
  const { user } = useAuthStore.getState();
  if (!user)
    throw new WalletImportError(
      t('connectedAccounts.failure.signedOut', 'Sign in again to connect this account.'),
    );
  const userId = String(user.id);
  const api = createLinkedPredictionAccountsApi(getAccessToken);
  const request = { userId, accounts, api, signer, isImport: true };
  await noteOwner().settle(ensureLinkedPredictionAccountsReady(request));
  return refreshLinkedAccounts(userId, api);
}
