import * as v from 'valibot';
import type { TypedDataRecord } from '@/core/predictions/purchases/purchaseRecords';
import { anyRecord, FilledText } from '@/core/schemas';
import { signTypedDataPayload } from '@/core/trading/signTypedDataPayload';
import type { EvmAccount } from '@/core/wallet/signing/evmAccount';

/** A field that does not fit counts as missing, so that the error can name it. */
const field = <Value>(schema: v.GenericSchema<unknown, Value>) => v.fallback(v.optional(schema), undefined);

const WholeText = v.pipe(v.union([v.string(), v.number()]), v.transform(String), v.regex(/^\d+$/));

const RedemptionPreparation = v.object({
  walletType: field(v.string()),
  signatureMode: field(v.string()),
  deadline: field(v.pipe(WholeText, v.notValue('0'))),
  nonce: field(WholeText),
  typedData: field(anyRecord<TypedDataRecord>()),
  hashToSign: field(v.pipe(v.string(), v.regex(/^0x[0-9a-f]{64}$/i))),
  safeTransaction: field(v.object({ nonce: WholeText })),
  proxyAddress: field(FilledText),
  fee: field(v.object({ amount: v.union([v.string(), v.number()]) })),
});

interface RedemptionToSign {
  /** What the execute request repeats of the preparation. */
  terms: { proxyAddress?: string; nonce: string; deadline?: string; walletType?: 'deposit' };
  feeShares?: string | number;
  sign(account: EvmAccount): Promise<string>;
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
      sign: (account) => signTypedDataPayload(account, typedData),
    };
  }
  if (!hashToSign) throw new Error('Redemption request missing hash to sign');
  if (!safeTransaction) throw new Error('Redemption request missing nonce');
  return {
    terms: { proxyAddress, nonce: safeTransaction.nonce },
    feeShares,
    sign: (account) => account.signMessage({ message: { raw: hashToSign as `0x${string}` } }),
  };
}
