import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { secrets } from '@/platform/secrets';

const Stored = v.looseObject({ encryptedPrivateKey: v.string(), iv: v.string() });

/** An owner's agent key as the keychain holds it. */
export interface SecureAgentData {
  encryptedPrivateKey: string;
  iv: string;
}

const itemOf = (owner: string) => `hl-agent-${owner.toLowerCase()}`;

export const storeSecureAgentData = (owner: string, record: SecureAgentData): Promise<void> =>
  secrets.set(itemOf(owner), JSON.stringify(record));

/** Null without a record, and for a damaged one. */
export async function getSecureAgentData(owner: string): Promise<SecureAgentData | null> {
  const record = v.safeParse(Stored, parseJson((await secrets.get(itemOf(owner))) ?? ''));
  return record.success ? record.output : null;
}

export const removeSecureAgentData = (owner: string): Promise<void> => secrets.remove(itemOf(owner));
