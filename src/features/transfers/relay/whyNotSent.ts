import { isUnanswered, messageOf } from '@/core/errorMessage';
import { parseBlockchainError } from '@/core/trading/notices/blockchainErrors';
import { t } from '@/ui/language';

const NO_NETWORK = 'NETWORK_ERROR';

/** Why nothing has left, as a person reads it. Takes a failure, or the text of one. */
export function whyNotSent(
  error: unknown,
  otherwise = t('relay.transactionFailed', 'Transaction failed'),
): string {
  const said = messageOf(error);
  if (said) return said;
  const isOffline = isUnanswered(error) || parseBlockchainError(error).code === NO_NETWORK;
  return isOffline ? parseBlockchainError({ code: NO_NETWORK }).message : otherwise;
}
