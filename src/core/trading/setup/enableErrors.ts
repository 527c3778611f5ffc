import { BusyWalletError } from '@/core/chains/venue/busyWallet';
import { isRecord, readText } from '@/core/records';
import { translate } from '@/core/translate';
import { NotReviewedError } from '@/core/wallet/signing/review';
import { getPlatformConfig } from '../platformConfig';

/** The wallet has too little of the chain's own coin to pay for the setup. */
export class InsufficientGasError extends Error {
  override name = 'InsufficientGasError';
  constructor(platform: string) {
    super(getPlatformConfig(platform).gasErrorMessage);
  }
}

/** Callers compare it, so it stays in English until it is shown. */
export const STILL_CONFIRMING = 'Polymarket account configuration is still confirming.';

const LONGEST_MESSAGE = 80;

/** The backend's refusals are plain records that hold their message under `error`. */
const messageOf = (error: unknown): string | undefined =>
  isRecord(error) ? (readText(error.message) ?? readText(error.reason) ?? messageOf(error.error)) : undefined;

/** Why trading could not be turned on, in words for the person. */
export function parseEnableError(error: unknown, platform: string): string {
  const isPlain = [InsufficientGasError, NotReviewedError, BusyWalletError].some(
    (kind) => error instanceof kind,
  );
  if (isPlain) return (error as Error).message;
  const text = messageOf(error) ?? '';
  if (/insufficient funds|intrinsic transaction cost/i.test(text)) {
    return getPlatformConfig(platform).gasErrorMessage;
  }
  if (/user rejected|user denied/i.test(text)) {
    return translate('tradingSetup.error.cancelled', 'Transaction was cancelled.');
  }
  if (/nonce|replacement/i.test(text)) {
    return translate('tradingSetup.error.conflict', 'Transaction conflict. Please try again.');
  }
  if (/timeout|network|failed to fetch/i.test(text)) {
    return translate('tradingSetup.error.network', 'Network error. Check your connection and try again.');
  }
  if (text === STILL_CONFIRMING) {
    return translate('accounts.setup.confirming', 'Polymarket account configuration is still confirming.');
  }
  if (text.length > LONGEST_MESSAGE) {
    return translate('common.unknownError', 'Something went wrong. Please try again.');
  }
  return text || translate('tradingSetup.error.failed', 'Failed to enable trading.');
}
