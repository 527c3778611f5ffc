import { translate } from '@/core/translate';
import type { WalletChain } from './walletChain';

/** The session that the wallet service accepted is over. Callers may end the app's session for it. */
export class MPCAuthExpiredError extends Error {
  override name = 'MPCAuthExpiredError';
  constructor() {
    super('MPC session expired. Please sign in again.');
  }
}

/** The session could not be renewed just now; the person stays signed in and may try again. */
export class MPCSessionRefreshUnavailableError extends Error {
  override name = 'MPCSessionRefreshUnavailableError';
  constructor() {
    super(translate('wallet.notReconnected', 'Unable to reconnect your secure wallet. Please try again.'));
  }
}

export class MPCWalletUnavailableError extends Error {
  override name = 'MPCWalletUnavailableError';
  constructor(missing: WalletChain) {
    super(`MPC wallet is incomplete. Missing ${missing === 'solana' ? 'Solana' : 'EVM'} wallet.`);
  }
}

export class MPCWalletNotFoundError extends Error {
  override name = 'MPCWalletNotFoundError';
  constructor(chain: WalletChain) {
    super(`No ${chain} wallet found`);
  }
}

export function isMPCAuthExpiredError(value: unknown): boolean {
  if (value instanceof MPCAuthExpiredError) return true;
  const { name, message } = fieldsOf(value);
  return (
    name === 'MPCAuthExpiredError' || (typeof message === 'string' && message.includes('MPC session expired'))
  );
}

/** An answer of the wallet service that refuses the access token. */
export function isMPCUnauthorizedError(value: unknown): boolean {
  const { status, statusCode, response, message } = fieldsOf(value);
  if (status === 401 || statusCode === 401 || fieldsOf(response).status === 401) return true;
  // A bare "401" may be part of a wallet's id.
  return typeof message === 'string' && /unauthorized|jwt|\bhttp 401\b/i.test(message);
}

const fieldsOf = (value: unknown): Partial<Record<string, unknown>> =>
  typeof value === 'object' && value !== null ? (value as Partial<Record<string, unknown>>) : {};
