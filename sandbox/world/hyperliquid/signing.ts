import { type Hex, hashTypedData, keccak256, pad } from 'viem';
import type { Json } from '../../api.ts';
import { recoverSigner } from '../chains/evm/signatures.ts';
import type { TypedData } from '../money/signatures.ts';
import { bigEndian, pack } from './messagePack.ts';

/** What is signed for an action. Nothing here comes from the app's library, so no mistake is made on both sides. */

export type Network = 'Mainnet' | 'Testnet';

const NO_CONTRACT = '0x0000000000000000000000000000000000000000';

/** The hash of a trading action. The order of its fields counts. */
export function actionHash(action: object, nonce: number, expiresAfter?: number): Hex {
  const noVault = 0;
  const expiry = expiresAfter === undefined ? [] : [0, ...bigEndian(expiresAfter, 8)];
  return keccak256(Uint8Array.from([...pack(action), ...bigEndian(nonce, 8), noVault, ...expiry]));
}

/** What an agent signs for the action with this hash. */
export const agentTypedData = (hash: string, network: Network = 'Mainnet'): TypedData => ({
  domain: { name: 'Exchange', version: '1', chainId: 1337, verifyingContract: NO_CONTRACT },
  types: {
    Agent: [
      { name: 'source', type: 'string' },
      { name: 'connectionId', type: 'bytes32' },
    ],
  },
  primaryType: 'Agent',
  message: { source: network === 'Mainnet' ? 'a' : 'b', connectionId: hash },
});

/** The actions that only an owner can sign, with the fields that follow the network's name. */
const OWNER_FIELDS = {
  approveAgent: { agentAddress: 'address', agentName: 'string', nonce: 'uint64' },
  approveBuilderFee: { maxFeeRate: 'string', builder: 'address', nonce: 'uint64' },
  userDexAbstraction: { user: 'address', enabled: 'bool', nonce: 'uint64' },
  userSetAbstraction: { user: 'address', abstraction: 'string', nonce: 'uint64' },
  usdClassTransfer: { amount: 'string', toPerp: 'bool', nonce: 'uint64' },
  usdSend: { destination: 'string', amount: 'string', time: 'uint64' },
  sendAsset: {
    destination: 'string',
    sourceDex: 'string',
    destinationDex: 'string',
    token: 'string',
    amount: 'string',
    fromSubAccount: 'string',
    nonce: 'uint64',
  },
} as const;

type OwnerActionType = keyof typeof OWNER_FIELDS;

/** What an owner signs for an action of their account; for mainnet, unless the fields say otherwise. */
export function ownerTypedData(type: OwnerActionType, fields: Json, chainId = 421_614): TypedData {
  const primaryType = `HyperliquidTransaction:${type.charAt(0).toUpperCase()}${type.slice(1)}`;
  const table = Object.entries({ hyperliquidChain: 'string', ...OWNER_FIELDS[type] });
  return {
    domain: { name: 'HyperliquidSignTransaction', version: '1', chainId, verifyingContract: NO_CONTRACT },
    types: { [primaryType]: table.map(([name, fieldType]) => ({ name, type: fieldType })) },
    primaryType,
    message: { hyperliquidChain: 'Mainnet', ...fields },
  };
}

/** Who signed, in lower case. Over changed data, a good signature yields some address that nobody has. */
export function signerOf(
  typedData: TypedData,
  { r, s, v }: { r: string; s: string; v: number },
): string | undefined {
  const signature = { r: pad(r as Hex), s: pad(s as Hex), yParity: v - 27 };
  return recoverSigner(hashTypedData(typedData), signature)?.toLowerCase();
}
