/** This file brings viem with it: code that must stay light loads it with `import()`. */

import { generatePrivateKey, type PrivateKeyAccount, privateKeyToAccount } from 'viem/accounts';
import { serverNow } from '@/core/serverClock';

const HOUR_MS = 60 * 60 * 1000;
/** The exchange allows 180 days by its own clock, which may be behind. */
const APPROVAL_LIFETIME_MS = (180 * 24 - 1) * HOUR_MS;

export interface AgentWallet {
  address: string;
  privateKey: string;
}

export const getAgentSigningWallet = (privateKey: string): PrivateKeyAccount =>
  privateKeyToAccount(privateKey as `0x${string}`);

export const restoreAgentWallet = (privateKey: string): AgentWallet => ({
  address: getAgentSigningWallet(privateKey).address,
  privateKey,
});

export const generateAgentWallet = (): AgentWallet => restoreAgentWallet(generatePrivateKey());

export const isValidPrivateKey = (text: string): boolean => /^0x[\da-fA-F]{64}$/.test(text);

/** The exchange reads the end of the name as the approval's expiry, and allows 16 characters before it. */
export const getDefaultAgentName = (): string =>
  `Nuvra Agent valid_until ${serverNow() + APPROVAL_LIFETIME_MS}`;
