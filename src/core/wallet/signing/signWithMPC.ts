/*
 * Gets EVM signatures for hashes, typed data and messages from the MPC wallet, or from a given
 * local signer when the current wallet is of another type. A request first passes the caller's
 * review, and what comes out of it is what gets hashed or signed. On the MPC side, hashes and
 * typed data end as one digest, while personal messages go to the connector as they are. Both ways
 * end in the same step, which makes the wallet ready, signs and brings the answer into its usual
 * hex form.
 */
import type { TypedData, TypedDataDomain } from 'viem';
import { noteOwner } from '@/core/session/owner';
import { MPCWalletConnector } from '../MPCWalletConnector';
import { ensureMPCReadyForAction, withMPCAuthRetry } from '../readiness';
import type { WalletChain } from '../walletChain';
import { getCurrentWalletType } from '../walletType';
import { base64ToHex, hexToBase64, hexToBytes, normalizeEvmSignature } from './evmSignature';
import type { Review, Reviewed } from './review';

export type EvmSignature = `0x${string}`;

export type TypedDataTypes = Record<string, readonly { name: string; type: string }[]>;

export interface TypedDataToSign {
  domain: TypedDataDomain;
  types: TypedDataTypes;
  primaryType: string;
  message: Record<string, unknown>;
}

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

export async function signHashWithMPC(
  digest: string,
  review: Review<string>,
  chain: WalletChain = 'evm',
): Promise<EvmSignature> {
  return signReviewedHash(await review.pass(digest), chain);
}

/**
 * Takes a Reviewed and not a plain string, so a caller needs the result of a review to get here.
 * The digest is hex until this point; the connector is given base64.
 */
const signReviewedHash = (digest: Reviewed<string>, chain: WalletChain): Promise<EvmSignature> =>
  signReady(chain, (connector) => connector.signHash(chain, digest.as(hexToBase64)));

export async function signTypedDataWithMPC(
  { domain, types, message, chain = 'evm' }: TypedDataInput & { chain?: WalletChain },
  review: Review<TypedDataToSign>,
): Promise<EvmSignature> {
  // The owner is noted before the library loads, and settle fails if somebody else has signed in
  // by then. Otherwise the next person's wallet would be asked to sign this data.
  const { hashTypedData } = await noteOwner().settle(import('viem/utils'));
  const ownTypes = withoutDomain(types);
  const data = { domain, types: ownTypes, primaryType: outermostType(ownTypes), message };
  // Hashing happens on the value that came out of the review, so what was reviewed and what is
  // signed are the same data.
  const digest = (await review.pass(data)).as((typed) =>
    hashTypedData({ ...typed, types: typed.types as TypedData }),
  );
  return signReviewedHash(digest, chain);
}

/** Has the wallet sign a message in its own way: no prefix is put before it here. */
export async function signPersonalMessageWithMPC(
  message: string | Uint8Array,
  review: Review<string | Uint8Array>,
  chain: WalletChain = 'evm',
): Promise<EvmSignature> {
  const reviewed = await review.pass(message);
  return signReady(chain, (connector) => connector.signMessage(chain, reviewed));
}

/** Signs a Safe's transaction hash as a personal message, one of the forms that a Safe accepts. */
export async function signSafeTxHashWithMPC(hash: string, review: Review<string>): Promise<EvmSignature> {
  const { hashMessage } = await noteOwner().settle(import('viem/utils'));
  const reviewed = await review.pass(hash);
  // With raw, viem puts the personal-message prefix before the 32 bytes of the hash. Taken as
  // text, it would be a message of 66 characters with another digest.
  return signReviewedHash(
    reviewed.as((raw) => hashMessage({ raw: hexToBytes(raw) })),
    'evm',
  );
}

export async function signTypedDataUnified(
  data: TypedDataInput,
  review: Review<TypedDataToSign>,
  signer?: LocalSigner,
): Promise<string> {
  if (isUsingMPCWallet()) return signTypedDataWithMPC(data, review);
  const types = withoutDomain(data.types);
  // The root is looked for before the review, so types with none or several fail before anybody is
  // asked. The local signer isn't told the primary type; it gets only domain, types and message.
  const { request } = await review.pass({ ...data, types, primaryType: outermostType(types) });
  return requireSigner(signer).signTypedData(request.domain, types, request.message);
}

export async function signHashUnified(
  digest: string,
  review: Review<string>,
  signer?: LocalSigner,
): Promise<string> {
  if (isUsingMPCWallet()) return signHashWithMPC(digest, review);
  return requireSigner(signer).signMessage(hexToBytes((await review.pass(digest)).request));
}

export async function signSafeTxHashUnified(
  hash: string,
  review: Review<string>,
  signer?: LocalSigner,
): Promise<string> {
  if (isUsingMPCWallet()) return signSafeTxHashWithMPC(hash, review);
  return requireSigner(signer).signMessage(hexToBytes((await review.pass(hash)).request));
}

export async function signMessageUnified(
  message: string | Uint8Array,
  review: Review<string | Uint8Array>,
  signer?: LocalSigner,
): Promise<string> {
  if (isUsingMPCWallet()) return signPersonalMessageWithMPC(message, review);
  return requireSigner(signer).signMessage((await review.pass(message)).request);
}

async function signReady(
  chain: WalletChain,
  sign: (connector: MPCWalletConnector) => Promise<string>,
): Promise<EvmSignature> {
  // Readiness lies inside the function that is handed over, so a repeated try makes the wallet
  // ready again before it signs.
  const signature = await withMPCAuthRetry(async () => {
    await ensureMPCReadyForAction({ chain });
    return sign(MPCWalletConnector.getInstance());
  });
  // The connector answers in base64, and s may be in the upper half. What leaves here is r, s and
  // v in hex, with a low s and a v of 1b or 1c.
  return normalizeEvmSignature(base64ToHex(signature));
}

function requireSigner(signer: LocalSigner | undefined): LocalSigner {
  if (!signer) throw new Error('EOA signer required for non-MPC wallet');
  return signer;
}

/**
 * Without this entry, viem works out the domain's type from the fields that the domain has. Left
 * in, it would also count as a second outermost type, since no other type refers to it.
 */
function withoutDomain({ EIP712Domain: _, ...types }: TypedDataTypes): TypedDataTypes {
  return types;
}

/** The one type that no other refers to. */
export function outermostType(types: TypedDataTypes): string {
  // An array refers to its element type, so the brackets go first: Person[] and Person[2][] both
  // count as Person. Basic types such as uint256 get in, too, but make no difference, as only the
  // keys of types are looked up.
  const used = new Set(
    Object.values(types).flatMap((fields) => fields.map(({ type }) => type.replace(/(\[\d*\])+$/, ''))),
  );
  // If Mail has fields of type Person and uint256, and Person has only strings, then Mail alone is
  // left. Types that refer to each other in a circle are all used, so nothing is left and the
  // first error follows.
  const [outermost, ...others] = Object.keys(types).filter((name) => !used.has(name));
  if (outermost === undefined) throw new Error('Typed data has no outermost type');
  if (others.length > 0) {
    throw new Error(`Typed data has more than one outermost type: ${[outermost, ...others].join(', ')}`);
  }
  return outermost;
}
