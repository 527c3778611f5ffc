import * as v from 'valibot';
import { reviewSafeHash } from '@/core/chains/venue/safeTransactions';
import { type ReviewedCalls, reviewBatch } from '@/core/chains/venue/walletReviews';
import type { TypedDataRecord } from '@/core/predictions/purchases/purchaseRecords';
import { anyRecord, FilledText, maybe } from '@/core/schemas';
import { signTypedDataPayload } from '@/core/trading/signTypedDataPayload';
import type { EvmAccount } from '@/core/wallet/signing/evmAccount';

const WholeText = v.pipe(v.union([v.string(), v.number()]), v.transform(String), v.regex(/^\d+$/));

/** A field that does not fit is a missing one here, so that the error can name it. */
const RedemptionPreparation = v.object({
  walletType: maybe(v.string()),
  signatureMode: maybe(v.string()),
  deadline: maybe(v.pipe(WholeText, v.notValue('0'))),
  nonce: maybe(WholeText),
  typedData: maybe(anyRecord<TypedDataRecord>()),
  hashToSign: maybe(v.pipe(v.string(), v.regex(/^0x[0-9a-f]{64}$/i))),
  safeTransaction: maybe(v.looseObject({ nonce: WholeText })),
  proxyAddress: maybe(FilledText),
  fee: maybe(v.object({ amount: v.union([v.string(), v.number()]) })),
});

interface RedemptionToSign {
  /** What the execute request repeats of the preparation. */
  terms: { proxyAddress?: string; nonce: string; deadline?: string; walletType?: 'deposit' };
  feeShares?: string | number;
  sign(account: EvmAccount, reviewed: ReviewedCalls): Promise<string>;
}

/** Reads the backend's preparation: typed data for a deposit wallet, a hash for a Safe. */
export function readRedemptionPreparation(answer: unknown): RedemptionToSign {
  const {
    walletType,
    signatureMode,
    typedData,
    nonce,
    deadline,
    hashToSign,
    safeTransaction,
    proxyAddress,
    fee,
  } = v.parse(RedemptionPreparation, answer, { message: 'Invalid redemption request' });
  const feeShares = fee?.amount;

  if (walletType === 'deposit' || signatureMode === 'signTypedData' || deadline) {
    if (!typedData || !nonce || !deadline) {
      throw new Error('Deposit wallet redemption request missing typedData, nonce, or deadline');
    }
    return {
      terms: { proxyAddress, nonce, deadline, walletType: 'deposit' },
      feeShares,
      sign: (account, reviewed) => signTypedDataPayload(account, typedData, reviewBatch(reviewed)),
    };
  }
  if (!hashToSign) throw new Error('Redemption request missing hash to sign');
  if (!safeTransaction) throw new Error('Redemption request missing nonce');
  return {
    terms: { proxyAddress, nonce: safeTransaction.nonce },
    feeShares,
    sign: (account, reviewed) =>
      account.signMessage(
        { message: { raw: hashToSign as `0x${string}` } },
        // Nobody is paid twice for the same shares.
        reviewSafeHash(reviewed, safeTransaction, { mayWait: true }),
      ),
  };
}
