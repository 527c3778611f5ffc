import { utf8ToBytes } from '@noble/hashes/utils.js';
import { base64, base64urlnopad } from '@scure/base';
import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { vaultError } from './vaultErrors';

/** How an encrypted key is stored. Keys that are on people's phones depend on every name and order in here. */

export const KEY_BYTES = 32;
export const IV_BYTES = 12;
export const TAG_BYTES = 16;

const Metadata = v.object({
  schemaVersion: v.literal(1),
  algorithm: v.literal('aes-256-gcm'),
  userId: v.string(),
  signerId: v.string(),
  walletAccountId: v.string(),
  namespace: v.literal('eip155'),
  signerAddress: v.pipe(v.string(), v.regex(/^0x[0-9a-fA-F]{40}$/)),
  importMethod: v.picklist(['private_key_import', 'seed_phrase_import', 'magic_export']),
  createdAt: v.pipe(v.number(), v.finite()),
});
export type EnvelopeMetadata = v.InferOutput<typeof Metadata>;

const bytes = (length: number) =>
  v.pipe(
    v.string(),
    v.transform(decodeBase64),
    v.check((decoded) => decoded.length === length),
  );

const StoredEnvelope = v.object({
  ...Metadata.entries,
  iv: bytes(IV_BYTES),
  ciphertext: bytes(KEY_BYTES),
  authenticationTag: bytes(TAG_BYTES),
});
export type Envelope = v.InferOutput<typeof StoredEnvelope>;

/** What is not base64 has no bytes. */
export function decodeBase64(text: string): Uint8Array {
  try {
    return base64.decode(text);
  } catch {
    return new Uint8Array();
  }
}

/** As an id stands in the names of what is stored here. */
export const encodeId = (id: string): string => base64urlnopad.encode(utf8ToBytes(id));

/** Names both stored items of one signer. */
export const entryKeyOf = (userId: string, signerId: string): string =>
  `nuvra.identity.v2.device-signer.v1.${encodeId(userId)}.${encodeId(signerId)}`;

const inOrder = (metadata: EnvelopeMetadata): EnvelopeMetadata => ({
  schemaVersion: metadata.schemaVersion,
  algorithm: metadata.algorithm,
  userId: metadata.userId,
  signerId: metadata.signerId,
  walletAccountId: metadata.walletAccountId,
  namespace: metadata.namespace,
  signerAddress: metadata.signerAddress,
  importMethod: metadata.importMethod,
  createdAt: metadata.createdAt,
});

/** The cipher checks these bytes, so that an envelope whose metadata was changed doesn't open. */
export const associatedDataOf = (metadata: EnvelopeMetadata): Uint8Array =>
  utf8ToBytes(JSON.stringify(inOrder(metadata)));

export const writeEnvelope = (envelope: Envelope): string =>
  JSON.stringify({
    ...inOrder(envelope),
    iv: base64.encode(envelope.iv),
    ciphertext: base64.encode(envelope.ciphertext),
    authenticationTag: base64.encode(envelope.authenticationTag),
  });

export function readEnvelope(text: string): Envelope {
  const read = v.safeParse(StoredEnvelope, parseJson(text));
  if (!read.success) throw vaultError('corrupted');
  return read.output;
}

/** What anybody may know of a stored signer. */
export function descriptorOf(metadata: EnvelopeMetadata) {
  const { algorithm: _, ...shown } = inOrder(metadata);
  return {
    ...shown,
    protection: 'per_signer_aes_256_gcm_os_protected_key',
    recovery: 'reimport_required',
  } as const;
}
export type DeviceSignerDescriptor = ReturnType<typeof descriptorOf>;
