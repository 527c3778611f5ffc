/**
 * What this client and the wallet service agree on for approval keys. No imports: the sandbox reads this file
 * as it is.
 */

/** One action that the device's approval key vouches for. `id` and `createdAt` make each approval good for once. */
export type ApprovalMessage = { id: string; createdAt: number; walletId: string } & (
  | { action: 'sign'; messageHash: string }
  | { action: 'rotate'; newApprovalPublicKey: string }
  | { action: 'export' }
);

/** The bytes that are signed: the message's fields in the order of their names. secp256k1 signs their SHA-256. */
export function serializeApprovalMessage(message: ApprovalMessage): Uint8Array<ArrayBuffer> {
  return new TextEncoder().encode(JSON.stringify(message, Object.keys(message).sort()));
}

/** Backups open only under this label: it must stay while there are any. */
export const BACKUP_KEY_LABEL = 'nuvra approval key backup';
export const EXPORT_KEY_LABEL = 'nuvra wallet key export';
