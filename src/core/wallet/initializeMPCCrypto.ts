import { decryptAesGcm, encryptAesGcm, pbkdf2Sha256, randomBytes, randomUUID } from '@/platform/crypto';
import { setCryptoProvider } from './mpc/approval/cryptoProvider';

let isInstalled = false;

/** Lends the wallet client the platform's cryptography. Only the first call does anything. */
export function initializeMPCCrypto(): void {
  if (isInstalled) return;
  setCryptoProvider({ randomBytes, randomUUID, pbkdf2Sha256, encryptAesGcm, decryptAesGcm });
  isInstalled = true;
}

export const isMPCCryptoInitialized = (): boolean => isInstalled;
