import { recoverTypedDataAddress, serializeSignature } from 'viem';
import type { Json } from '../../backend/api.ts';
import type { TypedData } from '../../backend/predictions/venueSigning.ts';

/** Signatures come as hex, or split into r, s and v as Hyperliquid writes them. */
function asHex(signature: unknown): `0x${string}` | undefined {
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
    return signer.toLowerCase() === address.toLowerCase();
  } catch {
    return false;
  }
}

const ZERO_ADDRESS = '0x0000000000000000000000000000000000000000';

/** What a Hyperliquid agent signs for an action with this hash. */
export const agentTypedData = (actionHash: string): TypedData => ({
  domain: { name: 'Exchange', version: '1', chainId: 1337, verifyingContract: ZERO_ADDRESS },
  types: {
    Agent: [
      { name: 'source', type: 'string' },
      { name: 'connectionId', type: 'bytes32' },
    ],
  },
  primaryType: 'Agent',
  message: { source: 'a', connectionId: actionHash },
});

/** What an owner signs for an action of their Hyperliquid account. */
export function userActionTypedData(name: string, fields: readonly string[], message: Json): TypedData {
  const primaryType = `HyperliquidTransaction:${name}`;
  return {
    domain: {
      name: 'HyperliquidSignTransaction',
      version: '1',
      chainId: 421614,
      verifyingContract: ZERO_ADDRESS,
    },
    types: {
      [primaryType]: fields.map((field) => {
        const [type = '', label = ''] = field.split(' ');
        return { name: label, type };
      }),
    },
    primaryType,
    message: { hyperliquidChain: 'Mainnet', ...message },
  };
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
