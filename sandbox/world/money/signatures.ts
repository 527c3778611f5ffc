/*
 * Checks who signed a piece of EIP-712 typed data, and builds such data for a batch of deposit
 * wallet calls. isSignedBy first brings the signature into one hex form, then recovers the signer
 * and compares it with the expected address. It keeps no state, so whether a nonce or deadline
 * still holds is left to the caller.
 */
import { recoverTypedDataAddress, serializeSignature, type TypedDataDomain } from 'viem';

export interface TypedData {
  domain: TypedDataDomain;
  types: Record<string, { name: string; type: string }[]>;
  primaryType: string;
  message: Record<string, unknown>;
}

/** Signatures come as hex, or split into r, s and v as Hyperliquid writes them. */
function asHex(signature: unknown): `0x${string}` | undefined {
  // 130 hex digits are 65 bytes: 32 for r, 32 for s and 1 for v.
  if (typeof signature === 'string')
    return /^0x[0-9a-f]{130}$/i.test(signature) ? (signature as `0x${string}`) : undefined;
  const { r, s, v } = (signature ?? {}) as { r?: `0x${string}`; s?: `0x${string}`; v?: number };
  return r && s && v !== undefined ? serializeSignature({ r, s, v: BigInt(v) }) : undefined;
}

/** Whether this address signed exactly this data. */
export async function isSignedBy(
  address: string,
  typedData: TypedData,
  signature: unknown,
): Promise<boolean> {
  const hex = asHex(signature);
  if (!hex) return false;
  try {
    const signer = await recoverTypedDataAddress({
      ...typedData,
      signature: hex,
    });
    // Altered data usually recovers to another address instead of failing, so this comparison
    // decides. Case is ignored because the recovered address comes with checksum capitals.
    return signer.toLowerCase() === address.toLowerCase();
  } catch {
    return false;
  }
}

/** Calls that the owner of a deposit wallet lets it make. */
export const depositWalletBatch = (
  wallet: string,
  nonce: string,
  deadline: string,
  calls: readonly { target: string; value: string; data: string }[],
): TypedData => ({
  domain: { name: 'DepositWallet', version: '1', chainId: 137, verifyingContract: wallet as `0x${string}` },
  types: {
    Call: [
      { name: 'target', type: 'address' },
      { name: 'value', type: 'uint256' },
      { name: 'data', type: 'bytes' },
    ],
    Batch: [
      { name: 'wallet', type: 'address' },
      { name: 'nonce', type: 'uint256' },
      { name: 'deadline', type: 'uint256' },
      { name: 'calls', type: 'Call[]' },
    ],
  },
  primaryType: 'Batch',
  message: { wallet, nonce, deadline, calls },
});
