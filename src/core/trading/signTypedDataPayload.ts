import type { TypedDataRecord } from '@/core/predictions/purchases/purchaseRecords';
import { isRecord, type UnknownRecord } from '@/core/records';
import type { Review } from '@/core/wallet/signing/review';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';

/** Signs typed data as the backend sends it: there whole numbers are decimal text, and the signer wants big integers. */
export async function signTypedDataPayload<Signature>(
  account: { signTypedData(data: TypedDataToSign, review: Review<TypedDataToSign>): Promise<Signature> },
  { domain = {}, types, primaryType, message = {} }: TypedDataRecord,
  review: Review<TypedDataToSign>,
): Promise<Signature> {
  const { chainId } = domain;
  const data = {
    domain:
      chainId === undefined || chainId === null ? domain : { ...domain, chainId: BigInt(String(chainId)) },
    types,
    primaryType,
    message: primaryType ? withBigIntegers(message, primaryType, types ?? {}) : message,
  };
  return account.signTypedData(data as TypedDataToSign, review);
}

function withBigIntegers(
  value: unknown,
  type: string,
  types: NonNullable<TypedDataRecord['types']>,
): unknown {
  const elementType = /^(.+)\[\d*\]$/.exec(type)?.[1];
  if (elementType) {
    return Array.isArray(value)
      ? value.map((element) => withBigIntegers(element, elementType, types))
      : value;
  }
  if (/^u?int\d*$/.test(type)) {
    const wholeNumber = type.startsWith('u') ? /^\d+$/ : /^-?\d+$/;
    return typeof value === 'string' && wholeNumber.test(value) ? BigInt(value) : value;
  }
  const fields = types[type];
  if (!Array.isArray(fields) || !isRecord(value)) return value;
  const copy: UnknownRecord = { ...value };
  for (const field of fields) {
    if (field.name in value) copy[field.name] = withBigIntegers(value[field.name], field.type, types);
  }
  return copy;
}
