import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { POLYGON_STABLECOIN_DECIMALS } from '@/core/chains/polygonTokens';
import { isWalletBusy } from '@/core/chains/venue/busyWallet';
import { groupDigits } from '@/core/figures';
import { provesNothingMoved } from '@/core/refusals';
import { serverNow } from '@/core/serverClock';
import { inEnglish, type Translate } from '@/core/translate';
import { LinkedPredictionAccountApiError } from '../linkedPredictionAccountsApi';

/** One side of a transfer. "overview" is the sum of all accounts, "nuvra" the managed one. */
export interface TransferEndpoint {
  kind: 'overview' | 'linked' | 'nuvra';
  id: string;
  canSend: boolean;
  canReceive: boolean;
}

/** Why cash cannot move between these two, or null. */
export function getTransferBlockReason(
  { source, destination }: { source: TransferEndpoint; destination: TransferEndpoint },
  t: Translate = inEnglish,
): string | null {
  if (source.kind === 'overview') {
    return t('accountTransfer.blocked.noSource', 'Choose a specific account to move funds from.');
  }
  if (destination.kind === 'overview') {
    return t('accountTransfer.blocked.noDestination', 'Choose a specific account to receive funds.');
  }
  if (source.id === destination.id)
    return t('accountTransfer.blocked.same', 'Choose two different accounts.');
  if (!source.canSend) {
    return source.kind === 'linked'
      ? t('accountTransfer.blocked.reimport', 'Re-import this account before moving funds from it.')
      : t('accountTransfer.blocked.cannotSend', 'This account cannot move funds.');
  }
  return destination.canReceive
    ? null
    : t('accountTransfer.blocked.cannotReceive', 'This account cannot receive funds.');
}

/** A time that cannot be read never counts as past. */
export const isTransferPreparationExpired = (
  { expiresAt }: { expiresAt: string },
  now = serverNow(),
): boolean => Date.parse(expiresAt) <= now;

/**
 * What the failure of a submit means. "retryable": the backend refused, which `submitMove` proves. "unconfirmed": nobody
 * knows. "ambiguous": the backend is finding out, and must not be asked again.
 */
export function getTransferSubmissionErrorDisposition(error: unknown) {
  if (!(error instanceof LinkedPredictionAccountApiError)) return 'unconfirmed';
  if (error.code === 'TRANSFER_PREPARATION_EXPIRED') return 'expired';
  if (error.code === 'TRANSFER_RECONCILIATION_REQUIRED') return 'ambiguous';
  return isWalletBusy(error) || provesNothingMoved(error) ? 'retryable' : 'unconfirmed';
}

export const shouldPollPredictionTransfer = (status: string): boolean =>
  status !== 'confirmed' && status !== 'failed';

/** Exact, with at least two digits after the point. */
export function formatPredictionTransferAmount(amountRaw: string | bigint): string {
  const [whole, fraction = ''] = formatRawAmount(amountRaw, POLYGON_STABLECOIN_DECIMALS).split('.');
  return groupDigits(`${whole}.${fraction.padEnd(2, '0')}`);
}

export interface TransferResultPresentation {
  title: string;
  body: string;
  actionLabel: string;
  tone: 'success' | 'error' | 'attention' | 'processing';
}

export function getPredictionTransferResultPresentation(
  result: { status: string; amountRaw: string | bigint; sourceLabel: string; destinationLabel: string },
  t: Translate = inEnglish,
): TransferResultPresentation {
  const { sourceLabel: source, destinationLabel: destination } = result;
  const actionLabel = t('common.close', 'Close');
  switch (result.status) {
    case 'confirmed':
      return {
        title: t('accountTransfer.confirmed.title', 'Transfer complete'),
        body: t('accountTransfer.confirmed.body', '{{amount}} pUSD moved to {{destination}}.', {
          amount: formatPredictionTransferAmount(result.amountRaw),
          destination,
        }),
        actionLabel: t('common.done', 'Done'),
        tone: 'success',
      };
    case 'failed':
      return {
        title: t('accountTransfer.failed.title', 'Transfer failed'),
        body: t(
          'accountTransfer.failed.body',
          'The transfer from {{source}} to {{destination}} did not complete. Check both balances before trying again.',
          { source, destination },
        ),
        actionLabel,
        tone: 'error',
      };
    case 'support_required':
      return {
        title: t('accountTransfer.support.title', 'Transfer needs support'),
        body: t(
          'accountTransfer.support.body',
          'Nuvra is reviewing the transfer from {{source}} to {{destination}}. Do not submit it again.',
          { source, destination },
        ),
        actionLabel,
        tone: 'attention',
      };
    default:
      return {
        title: t('accountTransfer.processing.title', 'Transfer processing'),
        body: t(
          'accountTransfer.processing.body',
          'You can close this screen. Nuvra will keep tracking this transfer.',
        ),
        actionLabel,
        tone: 'processing',
      };
  }
}
