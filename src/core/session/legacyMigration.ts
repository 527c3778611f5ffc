import { isRecord, parseJson } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { asyncStorage } from '@/platform/asyncStorage';
import { secrets } from '@/platform/secrets';
import { decodeMpcToken } from './record';
import { walletItemQueue } from './walletItemQueue';

const CREDENTIAL_KEY = 'nuvra_mpc_auth_credentials';
const REGISTRY_KEY = 'nuvra_mpc_keys_registry';
const SECRET_KEYS = [
  CREDENTIAL_KEY,
  'tarn_secure_storage',
  'tarn_encryption_key',
  'mpc_biometric_pin',
  'nuvra_mpc_wallet_ids',
];

/** The sign-in of earlier versions of the app, whose token could not be renewed for ever. */
export interface LegacyMpcCredential {
  subject: string;
  access: string;
  refresh: string | null;
  refreshRequestId: string | null;
  expiresAt: number | null;
}

/** Fails only when secure storage itself fails. */
export async function readLegacyMpcCredential(): Promise<LegacyMpcCredential | null> {
  const text = await secrets.get(CREDENTIAL_KEY);
  const stored = text ? parseJson(text) : undefined;
  if (!isRecord(stored)) return null;
  const { subject, token, refreshToken, requestId, expiresAt } = stored;
  if (typeof subject !== 'string' || typeof token !== 'string') return null;
  return {
    subject,
    access: token,
    refresh: typeof refreshToken === 'string' ? refreshToken : null,
    refreshRequestId: typeof requestId === 'string' ? requestId : null,
    expiresAt: typeof expiresAt === 'number' ? expiresAt : null,
  };
}

/** True when the credential has run out and holds nothing to renew it with. */
export function isBeyondRenewal({ access, refresh, expiresAt }: LegacyMpcCredential): boolean {
  if (refresh) return false;
  const now = serverNow();
  if (expiresAt !== null && expiresAt <= now) return true;
  const exp = decodeMpcToken(access)?.exp;
  return refresh === null && (typeof exp === 'number' ? exp : 0) * 1000 <= now;
}

/** Deletes everything that earlier versions kept for a signed-in person. Never fails. */
export function deleteLegacyAuthMaterial(): Promise<void> {
  return walletItemQueue.run(async () => {
    const keys = [...SECRET_KEYS, ...(await registeredKeys())];
    await Promise.allSettled(keys.map((key) => secrets.remove(key)));
    await asyncStorage.removeItem('nuvra-mpc-store').catch(() => undefined);
  });
}

/** The keys named in the registry, and the registry itself; none when it can't be read. */
async function registeredKeys(): Promise<string[]> {
  try {
    const text = await secrets.get(REGISTRY_KEY);
    const names: unknown = text ? JSON.parse(text) : [];
    const known = Array.isArray(names) ? names.filter((name) => typeof name === 'string') : [];
    return [...known.map((name) => `nuvra_mpc_${name}`), REGISTRY_KEY];
  } catch {
    return [];
  }
}
