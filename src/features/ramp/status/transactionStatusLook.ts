import type { Translate } from '@/core/translate';
import type { RampTransaction } from './transactionStatus';

export interface TransactionStatusLook {
  icon: string;
  /** The first is also the accent. */
  gradient: readonly [string, string];
  title: string;
  message: string;
  /** How far along, from 0 to 1. */
  progress: number;
}

const AT_START = 0.12;
const RED = ['#F6465D', '#E03344'] as const;
const TEAL = ['#4ECDC4', '#3CB3AB'] as const;

/** How a purchase or a sale at a provider is going, in words, colours and a share of the way. */
export function transactionStatusLook(
  transaction: Pick<RampTransaction, 'status' | 'type' | 'failureReason'> | null,
  primaryColor: string,
  t: Translate,
): TransactionStatusLook {
  const isSale = transaction?.type === 'sell';
  switch (transaction?.status) {
    case 'pending':
      return {
        icon: 'hourglass-outline',
        gradient: ['#FFB800', '#FF8A00'],
        title: isSale
          ? t('ramp.status.pendingSale', 'Preparing your sell order...')
          : t('ramp.status.pending', 'Preparing your purchase...'),
        message: t('ramp.status.pending.line', 'We are setting up your transaction.'),
        progress: AT_START,
      };
    case 'waitingPayment':
      return {
        icon: 'card-outline',
        gradient: ['#FF6B6B', '#FF5252'],
        title: isSale
          ? t('ramp.status.waitingPaymentSale', 'Waiting for payment details...')
          : t('ramp.status.waitingPayment', 'Complete your payment to continue'),
        message: t('ramp.status.waitingPayment.line', 'Please complete the payment step with your provider.'),
        progress: 0.24,
      };
    case 'waitingAuthorization':
      return {
        icon: 'shield-checkmark-outline',
        gradient: TEAL,
        title: t('ramp.status.waitingAuthorization', 'Authorization required'),
        message: t(
          'ramp.status.waitingAuthorization.line',
          'Additional authorization is required to proceed.',
        ),
        progress: 0.48,
      };
    case 'processing':
      return {
        icon: 'sync-outline',
        gradient: ['#A6FF2A', '#00A5B3'],
        title: isSale
          ? t('ramp.status.processingSale', 'Converting your crypto...')
          : t('ramp.status.processing', 'Processing your order...'),
        message: t('ramp.status.processing.line', 'This usually takes a few moments.'),
        progress: 0.72,
      };
    case 'completed':
      return {
        icon: 'checkmark-circle',
        gradient: ['#00D68F', '#00B074'],
        title: isSale
          ? t('ramp.status.completedSale', 'Sell order completed')
          : t('ramp.status.completed', 'Purchase completed'),
        message: t('ramp.status.completed.line', 'Funds should arrive shortly if not already delivered.'),
        progress: 1,
      };
    case 'failed':
      return {
        icon: 'alert-circle',
        gradient: RED,
        title: t('ramp.status.failed', 'Transaction failed'),
        message:
          transaction.failureReason ||
          t('ramp.status.failed.line', 'Something went wrong while processing the transaction.'),
        progress: AT_START,
      };
    case 'cancelled':
      return {
        icon: 'alert-circle',
        gradient: RED,
        title: t('ramp.status.cancelled', 'Transaction cancelled'),
        message: t('ramp.status.cancelled.line', 'The provider cancelled this transaction.'),
        progress: AT_START,
      };
    case 'expired':
      return {
        icon: 'alert-circle',
        gradient: RED,
        title: t('ramp.status.expired', 'Transaction expired'),
        message: t('ramp.status.expired.line', 'The provider session expired before completion.'),
        progress: AT_START,
      };
    case 'refunded':
      return {
        icon: 'arrow-undo-circle',
        gradient: TEAL,
        title: t('ramp.status.refunded', 'Transaction refunded'),
        message: t('ramp.status.refunded.line', 'The provider reports that this transaction was refunded.'),
        progress: AT_START,
      };
    default:
      return {
        icon: 'time-outline',
        gradient: [primaryColor, primaryColor],
        title: t('ramp.status.unknown', 'Processing transaction...'),
        message: '',
        progress: AT_START,
      };
  }
}
