/** The secrets under which an agent's key is stored. Changing a label makes every stored key unreadable. */
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { pbkdf2Sha256, randomBytes, sha256 } from '@/platform/crypto';
import { secrets } from '@/platform/secrets';

const INSTALL_KEY_ITEM = 'ppank_ni_dfhmg_myl_n8';
const MPC_AGENT_SECRET_LABEL = 'nuvra-mpc-agent-1';
const SEED_AGENT_SECRET_LABEL = 'agent';
const PIN_AGENT_SALT_PREFIX = 'nuvra-pin-salt:';
const LEGACY_PIN_AGENT_LABEL = 'nuvra-pin-seal';

const toHex = (bytes: Uint8Array) => `0x${bytesToHex(bytes)}`;
const labelled = (secret: string, owner: string, label: string) =>
  `${secret}:${owner.toLowerCase()}:${label}`;

let installKey: Promise<string> | undefined;

/** A random key that is made once and never leaves this installation. */
export function getInstallAgentKey(): Promise<string> {
  installKey ??= readOrCreateInstallKey().catch((error) => {
    installKey = undefined;
    throw error;
  });
  return installKey;
}

async function readOrCreateInstallKey(): Promise<string> {
  const stored = await secrets.get(INSTALL_KEY_ITEM, { thisDeviceOnly: true });
  if (stored) return stored;
  const key = bytesToHex(randomBytes(32));
  await secrets.set(INSTALL_KEY_ITEM, key, { thisDeviceOnly: true });
  return key;
}

export async function getMPCAgentEncryptionSecret(owner: string): Promise<string> {
  return toHex(sha256(utf8ToBytes(labelled(await getInstallAgentKey(), owner, MPC_AGENT_SECRET_LABEL))));
}

export const deriveSecretFromMnemonic = (seedPhrase: string, owner: string): string =>
  toHex(keccak_256(utf8ToBytes(labelled(seedPhrase, owner, SEED_AGENT_SECRET_LABEL))));

export async function deriveSecretFromPin(pin: string, owner: string): Promise<string> {
  const salt = utf8ToBytes(PIN_AGENT_SALT_PREFIX + owner.toLowerCase());
  return toHex(await pbkdf2Sha256({ password: utf8ToBytes(pin), salt, iterations: 100_000, length: 32 }));
}

export const deriveAgentSecretFromPinSecure = deriveSecretFromPin;

export const deriveAgentSecretFromPin = (pin: string, owner: string): string =>
  labelled(pin, owner, LEGACY_PIN_AGENT_LABEL);

export const getAgentEncryptionMessage = (address: string): string =>
  [
    'Nuvra Hyperliquid Agent',
    '',
    'Sign this message to enable seamless trading.',
    'The signature secures your trading key locally.',
    '',
    `Address: ${address}`,
    'Version: 1',
  ].join('\n');
