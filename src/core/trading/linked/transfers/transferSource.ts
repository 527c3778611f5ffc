import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import type { LinkedPredictionAccount, PredictionTransferPreparation } from '../linkedAccountRecords';
import {
  createLinkedPredictionAccountsApi,
  type SignedPreparation,
  type TransferRequest,
} from '../linkedPredictionAccountsApi';
import { linkedPredictionAccountSigner } from '../signer/linkedPredictionAccountSigner';

type SigningPayload = PredictionTransferPreparation['signingPayload'];

/** Who signs a transfer out of this account, and which routes carry it. Null is the managed account. */
export function transferSourceOf(userId: string, account: LinkedPredictionAccount | null) {
  const api = createLinkedPredictionAccountsApi(getAccessToken);
  if (!account) {
    return {
      keyPrefix: 'managed-transfer',
      prepare: api.prepareManagedTransfer,
      sign: signAsManaged,
      submit: api.submitManagedTransfer,
      read: api.reconcileManagedTransfer,
    };
  }
  const { accountId, signerAddress } = account;
  return {
    keyPrefix: 'linked-transfer',
    prepare: (request: TransferRequest) => api.prepareTransfer(accountId, request),
    sign: async (payload: SigningPayload) =>
      signerAddress ? signAsLinked({ userId, signerAddress }, payload) : undefined,
    submit: (signed: SignedPreparation, key: string) => api.submitTransfer(accountId, signed, key),
    read: (transferId: string) => api.reconcileTransfer(accountId, transferId),
  };
}

async function signAsManaged(payload: SigningPayload): Promise<string | undefined> {
  const { securePolymarketService } = await noteOwner().settle(
    import('@/core/chains/venue/securePolymarketService'),
  );
  return securePolymarketService.signPredictionAccountTransfer(payload);
}

function signAsLinked(
  signer: { userId: string; signerAddress: string },
  { signatureMode, typedData, hashToSign }: SigningPayload,
): Promise<string> | undefined {
  if (signatureMode === 'typed_data' && typedData) {
    return linkedPredictionAccountSigner.signTypedData({
      ...signer,
      typedData,
      reason: 'transaction_signature',
    });
  }
  if (signatureMode === 'message' && hashToSign) {
    return linkedPredictionAccountSigner.signTransferMessage({ ...signer, hashToSign });
  }
  return undefined;
}
