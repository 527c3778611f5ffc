import type { WorkOwner } from '@/core/session/owner';
import { LinkedPredictionAccountApiError } from '@/core/trading/linked/linkedPredictionAccountsApi';
import { WalletImportError } from './failures';
import { WalletLinkError } from './walletLinks';

/** The backend could not be asked what has become of a change. */
export class UnknownOutcomeError extends WalletImportError {
  override name = 'UnknownOutcomeError';
}

const LOOKS_AFTER_MS = [500, 1500, 3000];

const isRefusal = (error: unknown): boolean =>
  (error instanceof WalletLinkError || error instanceof LinkedPredictionAccountApiError) &&
  error.status < 500;

/**
 * Makes a change once. When that fails, `find` looks whether it was made all the same: the answer may have been lost,
 * or a browser has sent a cut request again and got a refusal for that. `unknown` tells that nobody could say.
 */
export async function changeOnce<Result>(
  owner: WorkOwner,
  change: () => Promise<Result>,
  find: () => Promise<Result | undefined>,
  unknown: string,
): Promise<Result> {
  try {
    return await owner.settle(change());
  } catch (failure) {
    let isAnswered = false;
    for (const wait of LOOKS_AFTER_MS) {
      await owner.settle(new Promise((resolve) => setTimeout(resolve, wait)));
      try {
        const found = await owner.settle(find());
        if (found !== undefined) return found;
        isAnswered = true;
      } catch {
        owner.assertCurrent();
      }
      // A change whose answer was lost may still be under way.
      if (isAnswered && isRefusal(failure)) break;
    }
    throw isAnswered ? failure : new UnknownOutcomeError(unknown);
  }
}
