import { AccountSetupError } from '@/core/trading/linked/linkedAccountReadiness';
import { LinkedPredictionAccountApiError } from '@/core/trading/linked/linkedPredictionAccountsApi';
import { DeviceSignerVaultError } from '@/core/trading/linked/signer/vaultErrors';
import { NotReviewedError } from '@/core/wallet/signing/review';
import { WalletLinkError } from './walletLinks';

/** What went wrong with an imported wallet, in words for the person. */
export class WalletImportError extends Error {
  override name = 'WalletImportError';
}

const WRITTEN_FOR_PEOPLE = [
  WalletImportError,
  WalletLinkError,
  LinkedPredictionAccountApiError,
  AccountSetupError,
  DeviceSignerVaultError,
  NotReviewedError,
];

/** What a person reads about a failure. The text of any other error stays unread: a library's may quote a key. */
export const failureText = (error: unknown, otherwise: string): string =>
  WRITTEN_FOR_PEOPLE.some((kind) => error instanceof kind)
    ? (error as Error).message || otherwise
    : otherwise;
