import { getAccessToken } from '@/core/session';
import { MANAGED_ACCOUNT_ID } from '../linkedAccountStore';
import {
  createLinkedPredictionAccountsApi,
  type SignedPreparation,
  type TransferRequest,
} from '../linkedPredictionAccountsApi';

/** What carries a transfer out of the account with this id. */
export function transferRoutesOf(accountId: string) {
  const api = createLinkedPredictionAccountsApi(getAccessToken);
  if (accountId === MANAGED_ACCOUNT_ID) {
    return {
      keyPrefix: 'managed-transfer',
      prepare: api.prepareManagedTransfer,
      submit: api.submitManagedTransfer,
      read: api.reconcileManagedTransfer,
    };
  }
  return {
    keyPrefix: 'linked-transfer',
    prepare: (request: TransferRequest) => api.prepareTransfer(accountId, request),
    submit: (signed: SignedPreparation, key: string) => api.submitTransfer(accountId, signed, key),
    read: (transferId: string) => api.reconcileTransfer(accountId, transferId),
  };
}
