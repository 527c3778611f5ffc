import { useAuthStore } from '@/core/auth/authStore';
import { buildPusdTransfer } from '@/core/chains/venue/walletCalls';
import { cashPayment, type ReviewedCalls, reviewBatch } from '@/core/chains/venue/walletReviews';
import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import type { LinkedPredictionAccount, PredictionTransferPreparation } from '../linkedAccountRecords';
import { MANAGED_ACCOUNT_ID, useLinkedPredictionAccountStore } from '../linkedAccountStore';
import {
  createLinkedPredictionAccountsApi,
  type SignedPreparation,
  type TransferRequest,
} from '../linkedPredictionAccountsApi';
import { reviewHash, walletOf } from '../linkedReviews';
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
    sign: async (payload: SigningPayload, request: TransferRequest) =>
      signerAddress
        ? signAsLinked({ userId, signerAddress }, account, payload, await reviewMove(request, account))
        : undefined,
    submit: (signed: SignedPreparation, key: string) => api.submitTransfer(accountId, signed, key),
    read: (transferId: string) => api.reconcileTransfer(accountId, transferId),
  };
}

/** The cash may only go where the person wants it: into another account of theirs. */
async function reviewMove(
  { destinationAccountId, amountRaw }: TransferRequest,
  source: LinkedPredictionAccount | null,
): Promise<ReviewedCalls> {
  const { polymarketProxyAddress: managed } = useAuthStore.getState().user ?? {};
  const { accounts } = useLinkedPredictionAccountStore.getState();
  const destination = accounts.find(({ accountId }) => accountId === destinationAccountId);
  const own = destinationAccountId === MANAGED_ACCOUNT_ID ? managed : destination && walletOf(destination);
  const recipient = own || 'nobody';
  const wallet = source ? walletOf(source) : managed;
  const payment = cashPayment({
    subject: 'move between accounts',
    wallet,
    recipient,
    most: BigInt(amountRaw),
  });
  return { ...payment, known: own ? [[await buildPusdTransfer(own, amountRaw)]] : [] };
}

async function signAsManaged(payload: SigningPayload, request: TransferRequest): Promise<string | undefined> {
  const reviewed = await noteOwner().settle(reviewMove(request, null));
  const { securePolymarketService } = await noteOwner().settle(
    import('@/core/chains/venue/securePolymarketService'),
  );
  return securePolymarketService.signPredictionAccountTransfer(payload, reviewed);
}

async function signAsLinked(
  signer: { userId: string; signerAddress: string },
  account: LinkedPredictionAccount,
  { signatureMode, typedData, hashToSign, safeTransaction }: SigningPayload,
  reviewed: ReviewedCalls,
): Promise<string | undefined> {
  if (signatureMode === 'typed_data' && typedData) {
    return linkedPredictionAccountSigner.signTypedData({
      ...signer,
      typedData,
      reason: 'transaction_signature',
      review: reviewBatch(reviewed),
    });
  }
  if (signatureMode === 'message' && hashToSign) {
    const review = await reviewHash(account, reviewed, safeTransaction);
    return linkedPredictionAccountSigner.signTransferMessage({ ...signer, hashToSign, review });
  }
  return undefined;
}
