import type { TypedData, TypedDataDomain } from 'viem';
import { noteOwner } from '@/core/session/owner';
import { MPCWalletConnector } from '../MPCWalletConnector';
import { ensureMPCReadyForAction, withMPCAuthRetry } from '../readiness';
import type { WalletChain } from '../walletChain';
import { getCurrentWalletType } from '../walletType';
import { base64ToHex, hexToBase64, hexToBytes, normalizeEvmSignature } from './evmSignature';

export type EvmSignature = `0x${string}`;

export type TypedDataTypes = Record<string, readonly { name: string; type: string }[]>;

interface TypedDataInput {
  domain: TypedDataDomain;
  types: TypedDataTypes;
  /** Not looked at: the types themselves say which one is the outermost. */
  primaryType?: string;
  message: Record<string, unknown>;
}

/** Somebody else who signs, for people without a wallet on the service. */
interface LocalSigner {
  signTypedData(
    domain: TypedDataDomain,
    types: TypedDataTypes,
    message: Record<string, unknown>,
  ): Promise<string>;
  signMessage(message: string | Uint8Array): Promise<string>;
}

export const isUsingMPCWallet = (_chain?: WalletChain): boolean => getCurrentWalletType() === 'mpc';

export async function signHashWithMPC(digest: string, chain: WalletChain = 'evm'): Promise<EvmSignature> {
  return signReady(chain, (connector) => connector.signHash(chain, hexToBase64(digest)));
}

export async function signTypedDataWithMPC({
  domain,
  types,
  message,
  chain = 'evm',
}: TypedDataInput & { chain?: WalletChain }): Promise<EvmSignature> {
  const { hashTypedData } = await noteOwner().settle(import('viem/utils'));
  const ownTypes = withoutDomain(types);
  const primaryType = outermostType(ownTypes);
  const digest = hashTypedData({ domain, types: ownTypes as TypedData, primaryType, message });
  return signHashWithMPC(digest, chain);
}

/** Has the wallet sign a message in its own way: no prefix is put before it here. */
export async function signPersonalMessageWithMPC(
  message: string | Uint8Array,
  chain: WalletChain = 'evm',
): Promise<EvmSignature> {
  return signReady(chain, (connector) => connector.signMessage(chain, message));
}

/** Signs a Safe's transaction hash as a personal message, one of the forms that a Safe accepts. */
export async function signSafeTxHashWithMPC(hash: string): Promise<EvmSignature> {
  const { hashMessage } = await noteOwner().settle(import('viem/utils'));
  return signHashWithMPC(hashMessage({ raw: hexToBytes(hash) }));
}

export async function signTypedDataUnified(data: TypedDataInput, signer?: LocalSigner): Promise<string> {
  if (isUsingMPCWallet()) return signTypedDataWithMPC(data);
  return requireSigner(signer).signTypedData(data.domain, withoutDomain(data.types), data.message);
}

export async function signHashUnified(digest: string, signer?: LocalSigner): Promise<string> {
  if (isUsingMPCWallet()) return signHashWithMPC(digest);
  return requireSigner(signer).signMessage(hexToBytes(digest));
}

export async function signSafeTxHashUnified(hash: string, signer?: LocalSigner): Promise<string> {
  if (isUsingMPCWallet()) return signSafeTxHashWithMPC(hash);
  return requireSigner(signer).signMessage(hexToBytes(hash));
}

export async function signMessageUnified(
  message: string | Uint8Array,
  signer?: LocalSigner,
): Promise<string> {
  if (isUsingMPCWallet()) return signPersonalMessageWithMPC(message);
  return requireSigner(signer).signMessage(message);
}

async function signReady(
  chain: WalletChain,
  sign: (connector: MPCWalletConnector) => Promise<string>,
): Promise<EvmSignature> {
  const signature = await withMPCAuthRetry(async () => {
    await ensureMPCReadyForAction({ chain });
    return sign(MPCWalletConnector.getInstance());
  });
  return normalizeEvmSignature(base64ToHex(signature));
}

function requireSigner(signer: LocalSigner | undefined): LocalSigner {
  if (!signer) throw new Error('EOA signer required for non-MPC wallet');
  return signer;
}

function withoutDomain({ EIP712Domain: _, ...types }: TypedDataTypes): TypedDataTypes {
  return types;
}

/** The one type that no other refers to. */
export function outermostType(types: TypedDataTypes): string {
  const used = new Set(
    Object.values(types).flatMap((fields) => fields.map(({ type }) => type.replace(/(\[\d*\])+$/, ''))),
  );
  const [outermost, ...others] = Object.keys(types).filter((name) => !used.has(name));
  if (outermost === undefined) throw new Error('Typed data has no outermost type');
  if (others.length > 0) {
    throw new Error(`Typed data has more than one outermost type: ${[outermost, ...others].join(', ')}`);
  }
  return outermost;
}
