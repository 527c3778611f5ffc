import { useAuthStore } from '@/core/auth/authStore';
import { buildPusdTransfer } from '@/core/chains/venue/walletCalls';
import { cashPayment, type ReviewedCalls, reviewBatch } from '@/core/chains/venue/walletReviews';
import { noteOwner } from '@/core/session/owner';
import { findWalletToPay, type KnownAccount, knowAccount } from '../knownAccounts';
import type { LinkedPredictionAccount, PredictionTransferPreparation } from '../linkedAccountRecords';
import { MANAGED_ACCOUNT_ID, useLinkedPredictionAccountStore } from '../linkedAccountStore';
import type { TransferRequest } from '../linkedPredictionAccountsApi';
import { reviewHash } from '../linkedReviews';
import { linkedPredictionAccountSigner } from '../signer/linkedPredictionAccountSigner';
import { transferRoutesOf } from './transferRoutes';

type SigningPayload = PredictionTransferPreparation['signingPayload'];

/** Who signs a transfer out of this account, and which routes carry it. Null is the managed account. */
export function transferSourceOf(userId: string, account: LinkedPredictionAccount | null) {
  const routes = transferRoutesOf(account?.accountId ?? MANAGED_ACCOUNT_ID);
  if (!account) {
    return {
      ...routes,
      sign: (payload: SigningPayload, request: TransferRequest) => signAsManaged(userId, payload, request),
    };
  }
  const { signerAddress } = account;
  return {
    ...routes,
    async sign(payload: SigningPayload, request: TransferRequest) {
      if (!signerAddress) return undefined;
      const source = await knowAccount(userId, account);
      const reviewed = await reviewMove(userId, request, source.wallet);
      return signAsLinked({ userId, signerAddress }, source, payload, reviewed);
    },
  };
}

/** The cash may only go where the person wants it: into another account of theirs. */
async function reviewMove(
  userId: string,
  { destinationAccountId, amountRaw }: TransferRequest,
  wallet: string | undefined,
): Promise<ReviewedCalls> {
  const own = await findWallet(userId, destinationAccountId);
  const payment = cashPayment({
    subject: 'move between accounts',
    wallet,
    recipient: own || 'nobody',
    most: BigInt(amountRaw),
  });
  return { ...payment, known: own ? [[await buildPusdTransfer(own, amountRaw)]] : [] };
}

const managedWallet = () => useAuthStore.getState().user?.polymarketProxyAddress;

async function findWallet(userId: string, id: string): Promise<string | undefined> {
  if (id === MANAGED_ACCOUNT_ID) return managedWallet();
  const { accounts } = useLinkedPredictionAccountStore.getState();
  const account = accounts.find(({ accountId }) => accountId === id);
  return account && findWalletToPay(userId, account);
}

async function signAsManaged(
  userId: string,
  payload: SigningPayload,
  request: TransferRequest,
): Promise<string | undefined> {
  const reviewed = await noteOwner().settle(reviewMove(userId, request, managedWallet()));
  const { securePolymarketService } = await noteOwner().settle(
    import('@/core/chains/venue/securePolymarketService'),
  );
  return securePolymarketService.signPredictionAccountTransfer(payload, reviewed);
}

async function signAsLinked(
  signer: { userId: string; signerAddress: string },
  source: KnownAccount,
  { signatureMode, typedData, hashToSign, ...told }: SigningPayload,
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
    const review = await reviewHash(source, reviewed, told);
    return linkedPredictionAccountSigner.signTransferMessage({ ...signer, hashToSign, review });
  }
  return undefined;
}
