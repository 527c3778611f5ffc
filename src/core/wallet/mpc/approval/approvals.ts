import { base64 } from '@scure/base';
import { serverNow } from '@/core/serverClock';
import type { SignedApproval } from '../HTTPClient';
import { type ApprovalMessage, serializeApprovalMessage } from './agreement';
import { type ApprovalKeypair, arithmeticOf } from './approvalKeys';
import { cryptoFor } from './cryptoProvider';

export const createSigningApproval = (walletId: string, messageHash: string, keypair: ApprovalKeypair) =>
  signApprovalMessage({ ...newMessage(walletId), action: 'sign', messageHash }, keypair);

export const createRotationApproval = (
  walletId: string,
  newPublicKey: Uint8Array,
  keypair: ApprovalKeypair,
) =>
  signApprovalMessage(
    { ...newMessage(walletId), action: 'rotate', newApprovalPublicKey: base64.encode(newPublicKey) },
    keypair,
  );

export const createExportApproval = (walletId: string, keypair: ApprovalKeypair) =>
  signApprovalMessage({ ...newMessage(walletId), action: 'export' }, keypair);

export function signApprovalMessage(
  message: ApprovalMessage,
  { privateKey, publicKey, curve }: ApprovalKeypair,
): SignedApproval {
  const signature = arithmeticOf(curve).sign(serializeApprovalMessage(message), privateKey);
  return { message, signature: base64.encode(signature), publicKey: base64.encode(publicKey) };
}

const newMessage = (walletId: string) => ({
  id: cryptoFor('Secure randomness').randomUUID(),
  createdAt: serverNow(),
  walletId,
});
