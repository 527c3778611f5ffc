/*
 * Writes the text that a wallet signs to sign in to a site. Required lines fall back to defaults,
 * optional ones are left out entirely, and the order is fixed because a site compares the text as
 * a whole.
 */
import { serverNow } from '@/core/serverClock';
import { randomBytes } from '@/platform/crypto';

/** What a site asks to be signed so that somebody can sign in with their wallet. */
export interface SolanaSignInInput {
  domain?: string;
  statement?: string;
  uri: string;
  version?: string;
  chainId?: string;
  nonce?: string;
  issuedAt?: string;
  expirationTime?: string;
  notBefore?: string;
  requestId?: string;
  resources?: readonly string[];
}

/** The message in the one form that sites can check. */
export function createSignInMessage(input: SolanaSignInInput & { address: string }): string {
  const { address, statement, uri, expirationTime, notBefore, requestId, resources = [] } = input;
  // The defaults also replace empty text, not just missing fields. A statement brings its own
  // blank line, so without one a single blank line stands between address and URI.
  return [
    `${input.domain || 'Nuvra'} wants you to sign in with your Solana account:`,
    address,
    '',
    ...(statement ? [statement, ''] : []),
    `URI: ${uri}`,
    `Version: ${input.version || '1'}`,
    `Chain ID: ${input.chainId || 'mainnet'}`,
    `Nonce: ${input.nonce || createNonce()}`,
    `Issued At: ${input.issuedAt || new Date(serverNow()).toISOString()}`,
    ...(expirationTime ? [`Expiration Time: ${expirationTime}`] : []),
    ...(notBefore ? [`Not Before: ${notBefore}`] : []),
    ...(requestId ? [`Request ID: ${requestId}`] : []),
    ...(resources.length > 0 ? ['Resources:', ...resources.map((resource) => `- ${resource}`)] : []),
  ].join('\n');
}

/**
 * One character for each of 16 bytes, from 0 to z: 35 gives "z", and 255 leaves 3.
 */
const createNonce = () => Array.from(randomBytes(16), (byte) => (byte % 36).toString(36)).join('');
